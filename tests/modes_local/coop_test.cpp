#include "battle/modes_local/battle_coop_ai.h"
#include "battle/modes_local/battle_punitive_war.h"
#include "battle/results/coop_result.h"
#include "engine/touch.h"
#include "lobby/battle_entry/punitive_deck.h"
#include "local_battle_test.h"
#include "net/answers.h"
#include "wire/battle_pay.h"

using stage = Battle_coop_ai::stage_type;
using Button = BattleMode::Button;
using wire::Totalpacket_type;

namespace {

struct Coop : LocalBattleTest {
  Ref<Battle_coop_ai> battle;
  void begin(uint64_t seed) {
    LocalBattleTest::begin(BattleManager::battletype::coop_ai, seed);
    battle = Battle_coop_ai::instance;
  }
  bool press(Button button, int value = 0) { return battle->onbutton(true, button, value, false, false); }
  static int wave() { return monstergenerate::instance->WaveCount; }
};

TEST_F(Coop, BeginnersPassStageTenAndAreRewardedOnce) {
  begin(3);
  ASSERT_TRUE(runUntil([&] { return bool(battle->resultobj); }, 3600));
  EXPECT_EQ(battle->stagetype, stage::finish);
  EXPECT_GT(wave(), 10);
  for (int i = 0; i < 600; ++i) Loop::tick();  // late events must not end the battle a second time
  const auto rewards = sent(Totalpacket_type::BattleRewardCard);
  ASSERT_EQ(rewards.size(), 1u);
  EXPECT_TRUE(rewards[0].starts_with("35," + std::to_string(wave()) + ",False##ai1,Ember#100#")) << rewards[0];
  EXPECT_FALSE(press(Button::attack));
  GameManager::ReceiveSereverData("13,True,35,12,0", rewards[0]);
  EXPECT_TRUE(press(Button::finish1));
  EXPECT_EQ(sent(Totalpacket_type::BattleRewardCardAddReward).size(), 1u);
  EXPECT_FALSE(ProcessButton::inBattle());
}

TEST_F(Coop, SpinnersHitThePartnersMonstersOnTheSharedPath) {
  GameManager::bUserAIMode = false;
  begin(1);
  ASSERT_TRUE(runUntil([&] { return battle->stagetype == stage::normal; }, 20));
  battle->my_player_you->fAI_DelayTime = 1e9f;
  const auto spinner = battle->my_player_me->place(0, {int(dicekind::chain_sicker), 1, 1, 7}, false);
  constexpr int64_t health = 1000000;
  const auto monster = monstergenerate::instance->SpawnMonster(false, 1, 999, health, 0, health).get<Monster>();
  ASSERT_TRUE(runUntil([&] { return monster->isme_coop; }, 60));
  spinner->missiletiime = BattleManager::now() + 1000000;  // doesn't shoot
  EXPECT_EQ(monster->hp, health) << "on their own road, monsters can only be hit by the partner's dice";
  EXPECT_TRUE(runUntil([&] { return monster->hp < health; }, 20));
  EXPECT_TRUE(monster->isfield) << "must be hit before it reaches the end";
}

TEST_F(Coop, BothPlayersEarnSpForEachMonster) {
  begin(1);
  ASSERT_TRUE(runUntil([&] { return battle->stagetype == stage::normal; }, 20));
  const auto monster = monstergenerate::instance->SpawnMonster(true, 1, 999, 100, 30, 100);
  const int mine = battle->my_player_me->sp_mysp, theirs = battle->my_player_you->sp_mysp;
  monstergenerate::instance->destroymonster(true, monster, 0);
  EXPECT_EQ(std::pair(battle->my_player_me->sp_mysp - mine, battle->my_player_you->sp_mysp - theirs), std::pair(30, 30));
  monstergenerate::instance->SpawnSpreader(true, 2);
  EXPECT_EQ(monstergenerate::instance->playerMonsterList.back()->damage, 0)
      << "monsters from a spreader must not take lives";
}

// The partner sees this board mirrored. Without mirrored angles, the spinners would hit at different times on the two
// machines.
TEST_F(Coop, SpinnersOfThePartnerAreMirrored) {
  GameManager::bUserAIMode = false;
  begin(1);
  ASSERT_TRUE(runUntil([&] { return battle->stagetype == stage::normal; }, 20));
  const auto put = [](player& side) { return side.place(0, {int(dicekind::chain_sicker), 1, 1, 3}, false); };
  const auto mine = put(*battle->my_player_me), theirs = put(*battle->my_player_you);
  for (int i = 0; i < 10; ++i) Loop::tick();
  for (size_t k = 0; k < 3; ++k)
    EXPECT_NEAR(std::remainder(mine->ChainObjlist[k].rotation() + theirs->ChainObjlist[k].rotation(), 360.f), 0, 0.01f) << k;
}

TEST_F(Coop, TutorialHasTwoStagesBetweenLessons) {
  auto& lesson = playerinfo::Data_int[ST_characterdata_int::tutorialindex];
  lesson = 6;
  begin(1);
  const Node panels =
      battle->node() ? BattleManager::instance->battleObj.find("Tutorials(Clone)/CooperationTutorial") : Node();
  ASSERT_TRUE(runUntil([&] { return panels.shown("Step3"); }, 15));
  EXPECT_FALSE(press(Button::attack));
  ASSERT_TRUE(runUntil([&] { return wave() == 2; }, 60));
  ASSERT_TRUE(runUntil([&] { return panels.shown("Step4"); }, 60));
  EXPECT_FALSE(press(Button::attack));
  ASSERT_TRUE(runUntil([&] { return bool(battle->resultobj); }, 10));
  EXPECT_EQ(wave(), 2);
  press(Button::finish1);
  EXPECT_TRUE(battle->resultobj);  // the server hasn't answered yet
  lesson = 7;
  press(Button::finish1);
  EXPECT_FALSE(battle);
}

TEST_F(Coop, ExtraTicketsMultiplyTheKeys) {
  begin(1);
  battle->changestage(stage::finish);
  const auto result = CoopResult::instance;
  const auto total = [&] { return result->node().textOf("GetKey/TotalGetKey/TotalKeyNumber"); };
  const auto set = [](ST_characterdata_int field, int value) { playerinfo::Data_int[field] = value; };
  set(ST_characterdata_int::vip, 10);
  set(ST_characterdata_int::coop_enter, 1);
  result->BtnPlus();
  EXPECT_EQ(result->checkCount, 0) << "must offer no extra use, as the battle itself uses the last ticket";
  result->UpdateGetKey();
  EXPECT_FALSE(result->node().shown("VIPCover")) << "the VIP offer must be hidden from VIP players";
  result->onPaid(10, 5);
  set(ST_characterdata_int::vip, 0);
  result->BtnPlus();
  EXPECT_EQ(total(), "15");  // without VIP, no extra uses
  set(ST_characterdata_int::vip, 10);
  set(ST_characterdata_int::coop_enter, 2);
  for (int i = 0; i < 5; ++i) result->BtnPlus();
  EXPECT_EQ(result->checkCount, 2);
  EXPECT_EQ(total(), "45");
  set(ST_characterdata_int::premiumPlus, 1);
  result->UpdateGetKey();
  EXPECT_EQ(total(), "37.5");
  for (int i = 0; i < 5; ++i) result->BtnMinus();
  EXPECT_EQ(total(), "15");
  result->BtnPlus();
  result->onPaid(0, 0);
  EXPECT_EQ(result->checkCount, 0) << "without keys there is nothing to multiply";
}

TEST_F(Coop, BoardsCanBeSavedForThePunitiveWar) {
  playerinfo::Data_string[ST_characterdata_string::punitiveDeck] = "2020-01-01";
  GameManager::InitPunitiveDeck();
  playerinfo::Data_int[ST_characterdata_int::grade] = 10;
  begin(1);
  battle->changestage(stage::finish);
  EXPECT_FALSE(CoopResult::instance->node().shown("BtnDeckSave")) << "must not offer to save an empty board";
  this->press(Button::finish1);
  begin(1);
  ASSERT_TRUE(runUntil([&] { return wave() == 3; }, 600));
  battle->changestage(stage::finish);
  const auto& dice = battle->my_player_me->tile_character;
  std::array<int, board::tiles> kinds{};
  for (size_t i = 0; i < dice.size(); ++i) kinds[i] = dice[i] ? dice[i]->id : 0;
  ASSERT_GT(std::ranges::max(kinds), 0);

  const auto press = [](Node window, const char* button) {
    EXPECT_TRUE(window.find(button).visible()) << button;
    window.find(button).get<TouchArea>()->click();
  };
  press(CoopResult::instance->node(), "BtnDeckSave");
  press(ProcessButton::punitiveDeckSetting, "DiceDeck1/BtnChange");
  ASSERT_TRUE(requests.back().starts_with("0,0,"));
  const std::string deck = requests.back().substr(4);
  GameManager::ReceiveDataST("214,," + ("0@" + deck + "@" + deck.substr(deck.rfind('&') + 1)) + ",,$213,0,0,,$");
  EXPECT_TRUE(ProcessButton::punitiveDeckSetting.shown("DiceDeck1/BtnSelect"));
  press(ProcessButton::punitiveDeckSetting, "DiceDeck1/BtnChange");
  EXPECT_TRUE(ProcessButton::punitiveDeckChangePopup) << "a saved deck may be replaced only after a question";

  this->press(Button::finish1);
  playerinfo::Data_int[ST_characterdata_int::punitiveWarStage] = 1;
  LocalBattleTest::begin(BattleManager::battletype::punitiveWar, 1);
  for (int i = 0; i < board::tiles; ++i) {
    const auto die = Battle_PunitiveWar::instance->my_player_me->tile_character[size_t(i)];
    EXPECT_EQ(die ? die->id : 0, kinds[size_t(i)]) << i;
  }
}

TEST(CoopKeys, GrowWithTheStage) {
  for (const auto& [stages, keys] : std::map<int, int>{{0, 0}, {10, 10}, {15, 20}, {20, 30}, {25, 40}})
    EXPECT_EQ(wire::coopKeys(stages, "10#20", "1#2"), keys) << stages;
  EXPECT_EQ(wire::coopKeys(7, "", ""), 7);
}

}  // namespace
