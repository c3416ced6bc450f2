// Random streams that both machines share, neighbouring tiles, and the debug log.
#include "battle/base/explain.h"
#include "engine/label.h"
#include "tests/modes_local/field_test.h"

namespace {

struct Streams : FieldTest {
  static std::vector<int> draws(BattleManager& battle, int slot) {
    std::vector<int> values;
    for (int i = 0; i < 5; ++i) values.push_back(battle.getrandomnumber(slot, 0, 1000000));
    return values;
  }
};

TEST_F(Streams, BothMachinesDrawTheSameNumbersForEachSide) {
  BattleManager& manager = *BattleManager::instance;
  const std::string seed = BattleManager::newSeed();
  const int mine = int(eRandomSeed::myDice3), theirs = int(eRandomSeed::enemyDice3), both = int(eRandomSeed::globalSeed);
  manager.settingseed(seed, "1");
  const auto first = draws(manager, mine), second = draws(manager, theirs), shared = draws(manager, both);
  manager.settingseed(seed, "2");
  EXPECT_EQ(manager.randCountList(), std::vector<int>(size_t(eRandomSeed::max), 0));
  EXPECT_EQ(draws(manager, theirs), first);
  EXPECT_EQ(draws(manager, mine), second);
  EXPECT_EQ(draws(manager, both), shared);
  EXPECT_NE(first, second);
}

TEST_F(Streams, DrawsAreCountedAndInRange) {
  BattleManager& manager = *BattleManager::instance;
  const int slot = int(eRandomSeed::SpecialSkill), before = manager.randCountList()[size_t(slot)];
  for (int i = 0; i < 50; ++i) EXPECT_TRUE(std::set({2, 3, 4}).contains(manager.getrandomnumber(slot, 5, 2)));
  EXPECT_EQ(manager.getrandomnumber(slot, 3, 3), 3);
  manager.getrandomnumber_bydeck(slot);
  EXPECT_EQ(manager.randCountList()[size_t(slot)], before + 51);
  put(0, dicekind::firelizard, 1, false);
  side(false).changeDice();
  EXPECT_EQ(manager.randCountList()[size_t(eRandomSeed::bossSelectEnemy)], 1)
      << "skills against the opponent's side must draw from bossSelectEnemy";
  auto all = manager.GetRandomInt(slot, 15, 0, 15);
  std::ranges::sort(all);
  for (int i = 0; i < 15; ++i) EXPECT_EQ(all[size_t(i)], i);
}

TEST_F(Streams, DebugModeShowsRandomDraws) {
  GameManager::IsLogDebuggingMode = true;
  const OnScopeExit off([] { GameManager::IsLogDebuggingMode = false; });
  const auto& log = BattleManager::instance->log_Packet;
  put(4, dicekind::straight);
  const auto monster = send(1, 1'000'000);
  run(2);
  EXPECT_EQ(monster->node().find("HP").get<Label>()->text(), std::to_string(monster->hp));
  EXPECT_NE(log.back().find("Random ID : myDice5 - "), std::string::npos) << log.back();
  draws(*BattleManager::instance, int(eRandomSeed::bossSelectEnemy));
  EXPECT_NE(log.back().find("Random ID : bossSelectEnemy - 5 "), std::string::npos) << log.back();
  for (int i = 0; i < 300; ++i) draws(*BattleManager::instance, 0);
  EXPECT_EQ(log.size(), 1000u);
}

TEST_F(Streams, TilesKnowTheirNeighbours) {
  const auto around = [](int tile, int count) {
    std::set<int> tiles;
    for (const auto& neighbour : board::neighbours(tile, count, true)) tiles.insert(neighbour.tile);
    return tiles;
  };
  EXPECT_EQ(around(4, 4), (std::set{1, 3, 5, 7}));
  EXPECT_EQ(around(4, 8), (std::set{0, 1, 2, 3, 5, 6, 7, 8}));
  EXPECT_EQ(around(0, 8), (std::set{1, 3, 4}));
  EXPECT_EQ(around(2, 4), (std::set{1, 5}));
  EXPECT_EQ(around(14, 8), (std::set{10, 11, 13}));
  // On both boards, each neighbour's arrow points to where the player sees that neighbour.
  const std::map<std::string, Vec2> ways{{"left", {-1, 0}},  {"right", {1, 0}}, {"up", {0, 1}},        {"down", {0, -1}},
                                         {"le_up", {-1, 1}}, {"ri_up", {1, 1}}, {"le_down", {-1, -1}}, {"ri_down", {1, -1}}};
  const auto sign = [](float value) { return std::abs(value) < 0.01f ? 0.f : value > 0 ? 1.f : -1.f; };
  for (const bool isme : {true, false})
    for (const auto& neighbour : board::neighbours(4, 8, isme)) {
      const auto place = [&](int tile) { return BattleManager::instance->getcombattileobj(isme, tile).world(); };
      const Vec2 direction = place(neighbour.tile) - place(4);
      EXPECT_EQ((Vec2{sign(direction.x), sign(direction.y)}), ways.at(neighbour.arrow))
          << neighbour.arrow << (isme ? " here" : " there");
    }
}

// Invalid input throws, leaves the board unchanged and doesn't end the battle.
TEST_F(Streams, InvalidInputChangesNothing) {
  BattleManager& manager = *BattleManager::instance;
  const auto die = put(4, dicekind::firelizard, 2);
  const auto seeds = manager.randCountList();
  const int sp = side().sp_mysp = 1000;
  const std::function<void()> actions[] = {[&] { side().place(15, {1, 1, 1, 1}, false); },
                                           [&] { side().place(-1, {1, 1, 1, 1}, false); },
                                           [&] { side().place(0, {99, 1, 1, 1}, false); },
                                           [&] { side().place(0, {1, 99, 1, 1}, false); },
                                           [&] { side().place(0, {1, 1, 1, 8}, false); },
                                           [&] { side().setDeck(5, 1, 1, {}); },
                                           [&] { side().setDeck(0, -1, 1, {}); },
                                           [&] { die->CharacterChange(4711, 2); },
                                           [&] { die->CharacterChange(1, 9); },
                                           [&] { manager.settingseed("1#2#3", "1"); },
                                           [&] { manager.settingseed(BattleManager::newSeed() + "x", "1"); },
                                           [&] { manager.getrandomnumber(74, 0, 2); },
                                           [&] { battle->receiveOpponent("nobody^at all"); }};
  for (size_t i = 0; i < std::size(actions); ++i) EXPECT_THROW(actions[i](), std::exception) << "action " << i;
  for (const int slot : {-1, 5, 1000})
    EXPECT_FALSE(battle->onbutton(true, BattleMode::Button::deck_character_levelup, slot, true, true));
  side().GainTileRuneExp(99, 1);
  EXPECT_FALSE(manager.getcombattileobj(true, 15));
  EXPECT_EQ(side().dice(), std::vector{die});
  EXPECT_EQ(std::pair(die->id, die->stargrade), std::pair(1, 2));
  EXPECT_EQ(side().deck_character[0]->id, 1);
  EXPECT_EQ(manager.randCountList(), seeds);
  EXPECT_EQ(side().sp_mysp, sp);
  run(2);
}

// At less than 20 frames per second, the game reports its number of objects every half second.
TEST_F(Streams, SlowBattlesReportTheirNumberOfObjects) {
  GameManager::IsLogDebuggingMode = true;
  const OnScopeExit off([] { GameManager::IsLogDebuggingMode = false; });
  const auto reportedObjects = [this] {
    requests.clear();
    while (sent(wire::Totalpacket_type::BattleDebugLog).empty()) ++Loop::frames, run(0.1f), usleep(100'000);
    const std::string title = "Current Object Info : ", report = requests.back();
    return parseInt(split(std::string_view(report).substr(report.find(title) + title.size()), ' ').at(4));  // "5 / 2 / 7"
  };
  const int before = reportedObjects();
  for (int i = 0; i < 3; ++i) ObjectPoolManager::instance->GetPrefab("ButtonSolo_Fx_a01", Vec2{});
  EXPECT_EQ(reportedObjects(), before + 3);
}

}  // namespace
