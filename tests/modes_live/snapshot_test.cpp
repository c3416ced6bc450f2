// Snapshots let a player return to a running battle. A restored snapshot must lead to the same battle, and to the same
// snapshot.
#include "battle/modes_live/snapshot.h"
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/board/merge_abilities.h"
#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "engine/format.h"
#include "tests/modes_live/duel_test.h"

namespace {

bool isNear(std::optional<float> x, std::optional<float> y) {
  return x && y && std::abs(*x - *y) <= 0.01f + std::abs(*x) * 1e-5f;
}

// True if both texts are equal, apart from rounding errors in numbers.
testing::AssertionResult isSimilar(std::string_view one, std::string_view other) {
  const auto field = [](std::string_view& rest) {
    const size_t end = std::min(rest.find_first_of("@#^|~&`_"), rest.size());
    const std::string_view found = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return found;
  };
  for (std::string_view a = one, b = other; !a.empty() || !b.empty();) {
    const size_t at = one.size() - a.size();
    const auto left = field(a), right = field(b);
    if (left == right) continue;
    const auto x = readLong(left), y = readLong(right);  // each machine rounds milliseconds
    if (x && y ? std::abs(*x - *y) <= 1 : isNear(readFloat(left), readFloat(right))) continue;
    return testing::AssertionFailure() << left << " is not " << right << " after "
                                       << one.substr(at > 200 ? at - 200 : 0, std::min<size_t>(at, 200));
  }
  return testing::AssertionSuccess();
}

struct Snapshot : DuelTest {
  // Restores a snapshot from the same messages that the battle server sends.
  static void restore(const std::string& snapshot, const std::string& writer) {
    const auto pieces = split(snapshot, '@');
    std::string stage(pieces[3]);
    std::ranges::replace(stage, '^', '|');
    const auto draws = BattleManager::instance->randCountList();
    GameManager::ParsePacket(formatText("0*16,1,{5}$30,,1$26,{0},{1}$27,{0},{2},1$28,{0},{3}$58,{0},{4}$57,{0},$55,{0},",
                                        writer, pieces[0], pieces[1], pieces[2], pieces[4], split(stage, '#')[18]) +
                             stage + "$");
    EXPECT_EQ(BattleManager::instance->randCountList(), draws) << "restoring must not draw from the shared random streams";
  }
  void returnAs(const std::string& user, const std::string& snapshot, const std::string& writer) {
    startAs(user);
    receive("4,,12|1$");
    restore(snapshot, writer);
  }
  static void run(float seconds) {
    for (int i = 0; i < int(std::lround(seconds * 60)); ++i) Loop::tick();
  }

  // Puts thirty kinds of dice with runes on both boards, and sends monsters and a boss. They have so much HP that
  // none dies, because a dying monster could leave a cloud.
  void fillBoards(int firstKind) {
    startAs("ann");
    receive("4,,1|1$");
    int serial = 0;
    for (const auto& owner : {Battle_pvp::instance->my_player_me, Battle_pvp::instance->my_player_you}) {
      for (int colour = 1; colour <= 3; ++colour) {
        owner->TileRuneInfoArray[size_t(colour * 4)] = {true, colour, 3, colour * 2};
        owner->layRune(colour * 4);
      }
      for (int tile = 0; tile < board::tiles; ++tile) {
        const int kind = (firstKind + (owner->isme ? tile : tile + board::tiles)) % (int(dicekind::max) - 1) + 1;
        owner->place(tile, {kind, 1 + tile, 1, 1 + tile % 7}, false);
      }
      owner->specialSkill_StackCount = {3, 12, 5, 0, 7};
      owner->hp = owner->isme ? 3 : 2;
      owner->spawnCount = 20 + owner->hp;
      for (int i = 0; i < 7; ++i) {
        const int kind = i < 6 ? 1 + i % 3 : 4 + firstKind / 30;
        monstergenerate::instance->SpawnMonster(owner->isme, kind, ++serial, 10'000'000'000, 10, 10'000'000'000);
        run(0.3f);
      }
    }
    run(4);
    monstergenerate::instance->spreaders = {2, 5};
    for (const bool isme : {true, false})
      monstergenerate::instance->targets(isme).at(0)->addbuff(
          {.id = BattleManager::bufftype::gasmaker, .tick = 500, .duration = 9000});
    Battle_pvp::instance->my_player_me->dice()[3]->Stun(9500);
    Battle_pvp::instance->my_player_you->dice()[5]->stone(9000);
    EXPECT_GT(missilemanager::instance->stream().size() + snapshot::groundObjects().size(), 100u);
  }
};

TEST_F(Snapshot, IsTheSameAfterRestoring) {
  for (const int firstKind : {0, 30, 60}) {
    fillBoards(firstKind);
    const std::string before = snapshot::battle(true);
    returnAs("ann", before, "ann");
    EXPECT_TRUE(isSimilar(before, snapshot::battle(true)));
    returnAs("ben", before, "ann");  // swaps and mirrors the two sides
    const std::string there = snapshot::battle(true);
    EXPECT_FALSE(isSimilar(before, there));
    returnAs("ann", there, "ben");
    EXPECT_TRUE(isSimilar(before, snapshot::battle(true)));
  }
}

// Quests, contracts and free skills must count only once for each battle.
TEST_F(Snapshot, ReturningDoesNotCountTheBattleTwice) {
  using wire::Totalpacket_type;
  const auto isFree = [] { return Battle_pvp::instance->my_player_me->isSpecialSkill_FireReady[0]; };
  const auto giveFreeSkill = [] {  // as a mastery does at the start of a battle
    player& me = *Battle_pvp::instance->my_player_me;
    me.MasteryData_Special[size_t(GameDataManager::MasterySpecialType_::FirstActiveSkillFree)][0] = 1;
    me.FreeSpecialSkillCheck();
  };
  const auto reported = [this](bool isResumed) {
    constexpr int hired = 73;  // a die that is hired for a number of battles
    requests.clear();
    GameManager::isReturning = isResumed;
    Battle_pvp::instance->closeForReturn();
    begin(BattleManager::battletype::pvp, 1);
    receive(setUp("ann", {hired, 2, 3, 4, 5}) + setUp("ben", {6, 7, 8, 9, 10}));
    return std::pair(sent(Totalpacket_type::questClear).size(), sent(Totalpacket_type::UseHiddenHero).size());
  };
  EXPECT_EQ(reported(false), std::pair(size_t(1), size_t(1)));
  giveFreeSkill();
  EXPECT_TRUE(isFree());
  const std::string before = snapshot::battle(true);
  SpecialSkillManager::instance->OnFreeSpecialSkillReady(true, false);
  const std::string after = snapshot::battle(true);

  EXPECT_EQ(reported(true), std::pair(size_t(0), size_t(0)));
  giveFreeSkill();
  receive("4,,12|1$");
  restore(after, "ann");
  EXPECT_FALSE(isFree());
  restore(before, "ann");
  EXPECT_TRUE(isFree());
}

// Both machines restore the same snapshot, get new seeds and must then see the same battle.
TEST_F(Snapshot, BothMachinesContinueIdentically) {
  const auto continueBattle = [] {
    GameManager::ParsePacket("0*51,," + BattleManager::newSeed() + "|ann|1|ben|2|0$23,,$");
    run(5);
    return snapshot::battle(true);
  };
  for (const int firstKind : {0, 30, 60}) {
    fillBoards(firstKind);
    const std::string saved = snapshot::battle(true);
    restore(saved, "ann");
    visualRandom = Random(1);
    const std::string anns = continueBattle();
    returnAs("ben", saved, "ann");
    visualRandom = Random(1);
    const std::string bens = continueBattle();
    returnAs("ann", bens, "ben");
    EXPECT_TRUE(isSimilar(anns, snapshot::battle(true)));
  }
}

TEST_F(Snapshot, KeepsTheCountdownOfANewWave) {
  startAs("ann");
  receive(formatText("4,,{0}|1$", LiveBattle::stage_type::startwave));
  returnAs("ann", snapshot::battle(true), "ann");
  EXPECT_TRUE(Battle_pvp::instance->bosstimecheck) << "the wave's countdown must run";
  EXPECT_TRUE(BattleManager::instance->isRuneSpawnComplete) << "the player must be able to summon dice";
}

TEST_F(Snapshot, IncludesBossesThatAreStillEntering) {
  startAs("ann");
  receive("4,,1|1$");
  const auto monsters = monstergenerate::instance;
  const auto bosses = [&] {
    return std::ranges::count_if(monsters->targets(true), [](const auto& each) { return each->isBoss(); });
  };
  monsters->isRageMode = true;
  std::tie(BattleManager::instance->nextBosskind, BattleManager::instance->nextBosskind2) = std::pair(1, 2);
  monsters->SpawnBossForce(0, 0);
  snapshot::battle(true);
  run(0.1f);
  EXPECT_EQ(bosses(), 2);
  run(2);
  EXPECT_EQ(bosses(), 2);
  monsters->SpawnBossForce(0, 0);
  run(4);
  snapshot::battle(true);
  run(0.1f);
  EXPECT_EQ(bosses(), 4) << "those who have arrived must not come again";
}

// A boss stands still while it casts, and may dash. After a restore it must walk on, and its next minion must get a new
// number.
TEST_F(Snapshot, BossesKeepWalkingAfterRestoring) {
  startAs("ann");
  receive("4,,1|1$");
  BattleManager::instance->isFirstBoss = false;
  for (const float seconds : {0.5f, 2.5f}) {
    const auto boss = [] { return monstergenerate::instance->FindMonsterByID(true, 7); };
    monstergenerate::instance->SpawnMonster(true, 5, 7, 1000, 10, 1000);
    boss()->kind.skill.startDelay = 0;
    boss()->SummonMonsterIndex = -4;
    boss()->hp = 900;
    run(seconds);
    restore(snapshot::battle(true), "ann");
    receive("23,,$");
    const float walked = boss()->totalwork;
    run(1);
    EXPECT_NEAR(boss()->totalwork - walked, float(boss()->kind.speed) / 10, 1) << seconds;
    EXPECT_EQ(std::pair(boss()->hp, boss()->SummonMonsterIndex), std::pair(int64_t(900), -4));
    monstergenerate::remove(*boss());
  }
}

TEST_F(Snapshot, KeepsFiresAndTheNextSpawnTime) {
  constexpr float moment = 18.999998f;  // a float that must not be rounded to the next second
  startAs("ann");
  receive("4,,1|1$");
  monstergenerate::instance->SpawnMonsterTime[0] = moment;
  missilemanager::instance->start(FireDragonSkill(true, 1, false));
  run(1.5f);
  const std::string fires = snapshot::groundObjects();
  EXPECT_NE(fires, "");
  returnAs("ann", snapshot::battle(true), "ann");
  EXPECT_TRUE(isSimilar(fires, snapshot::groundObjects()));
  EXPECT_EQ(monstergenerate::instance->SpawnMonsterTime[0], moment);
}

// Writing a snapshot first completes pending skills. Otherwise they would strike only on the machine that writes it.
TEST_F(Snapshot, PendingSkillsStrikeBeforeWriting) {
  fillBoards(0);
  const auto target = monstergenerate::instance->findTopObject(true).get<Monster>();
  const int64_t health = target->hp;
  SpecialSkillManager::instance->FireSpecialSkillCoroutine(true, 0);
  EXPECT_EQ(target->hp, health);
  const std::string saved = snapshot::battle(true);
  EXPECT_LT(target->hp, health);
  EXPECT_TRUE(isSimilar(saved, snapshot::battle(true))) << "the skill must strike only once";
}

TEST_F(Snapshot, TimedSkillsContinueAfterRestoring) {
  startAs("ann");
  receive("4,,1|1$");
  player& ann = *Battle_pvp::instance->my_player_me;
  for (const auto& [slot, kind] : {std::pair(0, dicekind::awake_narserd), {1, dicekind::awake_gods_tears}}) {
    ann.setDeck(slot, int(kind), 1, {});
    ann.place(slot, {int(kind), 1, 1, 1}, false);
  }
  monstergenerate::instance->SpawnMonster(true, 1, 1, 10'000'000'000, 10, 10'000'000'000);
  run(0.1f);
  const std::string before = snapshot::battle(true);
  for (const int slot : {0, 1}) EXPECT_TRUE(SpecialSkillManager::instance->FireSpecialSkillCoroutine(true, slot));
  run(2);
  const std::string saved = snapshot::battle(true);
  for (const std::string user : {"ann", "ben"}) {
    if (user == "ann") restore(saved, user);
    else returnAs(user, saved, "ann");
    receive("23,,$");
    const player& side = *GetPlayerbyBattle(user == "ann");
    const auto activeEffects = [&] {
      return std::pair(side.isAwakeNarserdActiveSkillOn, side.tile_character[1]->BuffCheckBayCount == 8);
    };
    run(5.8f);
    EXPECT_EQ(activeEffects(), std::pair(true, true)) << user;
    run(0.4f);
    EXPECT_EQ(activeEffects(), std::pair(false, false)) << user;
  }

  returnAs("ann", saved, "ann");
  receive("23,,$");
  run(0.1f);
  restore(before, "ann");
  receive("23,,$");
  run(0.1f);
  const player& side = *GetPlayerbyBattle(true);
  EXPECT_FALSE(side.isAwakeNarserdActiveSkillOn) << "the older snapshot must end the skill";
  EXPECT_NE(side.tile_character[1]->BuffCheckBayCount, 8);
  EXPECT_EQ(side.skillSecondsLeft, (std::array<float, 5>{}));
}

TEST_F(Snapshot, PendingChargesCountBeforeWriting) {
  startAs("ann");
  receive("4,,1|1$");
  const auto& charge = Battle_pvp::instance->my_player_me->specialSkill_StackCount[1];
  const int kind = Battle_pvp::instance->my_player_me->deck_character[1]->id;
  SpecialSkillManager::instance->SpecialSkillStackCountUpCoroutine(true, kind, {}, 1);
  EXPECT_EQ(charge, 0);
  snapshot::battle(true);
  const int charged = charge;
  EXPECT_GT(charged, 0);
  run(2);
  EXPECT_EQ(charge, charged) << "the charge must count only once";
}

// A snapshot must not leave a pending attack of an assassin behind.
TEST_F(Snapshot, RestoringCancelsPendingAssassins) {
  constexpr int assassin = int(dicekind::assassin);
  for (const int tile : {3, 7}) side("ann").place(tile, {assassin}, false);
  side("ben").place(0, {1, 1, 1, 2}, false);
  receive(formatText("6,ann,7|{0}|2|3|1|1$", assassin));
  restore(snapshot::battle(true), "ann");
  GameManager::ParsePacket("0*23,,$");
  run(3);
  EXPECT_EQ(side("ben").dice()[0]->stargrade, 2);
}

// Assassins that only the opponent's machine has reported must not strike. Otherwise a modified game could report any dice
// and empty the other board. A snapshot must keep this distinction.
TEST_F(Snapshot, UnconfirmedAssassinsDoNotStrike) {
  constexpr int assassin = int(dicekind::assassin);
  for (const bool isUnconfirmed : {false, true}) {
    startAs("ann");
    side("ann").place(0, {1, 1, 1, 2}, false);
    for (const int tile : {3, 7}) side("ben").place(tile, {assassin}, false);
    const std::string board = side("ben").stream();
    if (isUnconfirmed) side("ben").dice()[0]->DieCharacter(false);
    GameManager::ParsePacket("0*26,ben," + board + "#$");
    restore(snapshot::battle(true), "ann");
    GameManager::ParsePacket("0*23,,$");
    receive(formatText("6,ben,7|{0}|2|3|1|1$", assassin));
    run(3);
    EXPECT_EQ(side("ann").dice()[0]->stargrade, isUnconfirmed ? 2 : 1);
  }
}

// A damaged message must be rejected before it changes anything.
TEST_F(Snapshot, ThatIsDamagedChangesNothing) {
  fillBoards(0);
  const std::string before = snapshot::battle(true);
  const auto pieces = split(before, '@');
  const struct {
    std::string_view type, from, to;
    size_t piece;
  } cases[] = {{"26", "~~^3|12", "~~|7&1&1&15&1~~^3|12", 0},  // a sixteenth tile
               {"26", "^1&1&1", "^99&1&1", 0},                // an unknown kind of die
               {"26", "&Medusa", "True&Medusa", 0},           // neither True nor False
               {"27", "#", "^True&False&1#", 1},              // an incomplete monster
               {"27", "#", "^x#", 1},
               {"28", "True&", "perhaps&", 2},
               {"55", "", "1|3|10|100|x", 3},
               {"55", "", "77|3|10|100|0#True", 3}};
  for (const auto& [type, from, to, piece] : cases) {
    std::string text(pieces[piece]);
    if (from.empty()) text = to;
    else text.replace(text.rfind(from), from.size(), to);
    EXPECT_THROW(GameManager::ParsePacket(formatText("0*{0},ben,{1},1$", type, text)), std::runtime_error)
        << type << " with " << to;
    EXPECT_TRUE(isSimilar(before, snapshot::battle(true))) << type << " with " << to;
  }
}

}  // namespace
