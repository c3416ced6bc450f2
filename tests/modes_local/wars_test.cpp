#include "battle/base/object_pool.h"
#include "battle/modes_local/battle_idle.h"
#include "battle/modes_local/battle_punitive_war.h"
#include "battle/modes_local/battle_total_war.h"
#include "battle/weapons/guardian.h"
#include "core/guardians.h"
#include "local_battle_test.h"
#include "ui/screens.h"

using battletype = BattleManager::battletype;
using Button = BattleMode::Button;
using wire::Totalpacket_type;

namespace {

struct TotalWar : LocalBattleTest {
  Ref<Battle_RandomTotalWar> battle;
  void begin(ProcessButton::UI_STATE state, uint64_t seed) {
    visualRandom = Random(seed);
    ProcessButton::ChangeUI(state);
    battle = Battle_RandomTotalWar::instance;
  }
  std::pair<int, int> lives() const { return {battle->my_player_me->hp, battle->my_player_you->hp}; }
};

TEST_F(TotalWar, ComputerSurvivesSomeWavesAndIsRewardedOnce) {
  begin(ProcessButton::UI_STATE::battle_totalwar, 5);
  const Node pause = BattleManager::instance->battleObj.find("pause");
  ASSERT_TRUE(runUntil([&] { return battle->wave == 2; }, 300));
  pause.get<TouchArea>()->click();  // must also work while the boards are swapped
  ASSERT_TRUE(runUntil([&] { return bool(battle->resultobj); }, 3600));
  EXPECT_GT(battle->wave, 2);
  const int wave = battle->wave;
  for (int i = 0; i < 600; ++i) Loop::tick();  // no late event may continue the battle
  battle->giveUp();
  EXPECT_EQ(battle->wave, wave);
  const auto button = battle->resultobj.find("Button").get<TouchArea>();
  button->click();
  EXPECT_EQ(sent(Totalpacket_type::BattleRewardTotalWar), std::vector{"44," + std::to_string(wave) + ",0,"});
  button->click();
  EXPECT_FALSE(ProcessButton::inBattle());
}

TEST_F(TotalWar, NoLivesAreLostAfterTheResult) {
  begin(ProcessButton::UI_STATE::battle_totalwar, 1);
  GameManager::bUserAIMode = false;
  ASSERT_TRUE(runUntil([&] { return battle->hasMonstersLeft(false); }, 60));
  battle->giveUp();
  const auto left = lives();
  for (int i = 0; i < 3600; ++i) Loop::tick();
  EXPECT_EQ(lives(), left);
}

TEST_F(TotalWar, LivesMoveBetweenTheBoards) {
  begin(ProcessButton::UI_STATE::battle_totalwar, 1);
  EXPECT_EQ(lives(), std::pair(3, 3));
  battle->processHP();
  EXPECT_EQ(lives(), std::pair(3, 4));
  battle->processHP();  // the upper row is full, so one life moves to the lower one
  EXPECT_EQ(lives(), std::pair(4, 1));
  BattleManager::instance->HeartBreak(1, 0, false);
  EXPECT_EQ(lives(), std::pair(3, 5));
  BattleManager::instance->HeartBreak(2, 0, true);
  EXPECT_EQ(lives(), std::pair(1, 5));
  EXPECT_FALSE(battle->resultobj);
  BattleManager::instance->HeartBreak(5, 0, false);  // the last life must not move to the other board
  EXPECT_TRUE(battle->resultobj);
}

TEST_F(TotalWar, OnlyMatchingDiceCanMerge) {
  begin(ProcessButton::UI_STATE::battle_totalwar, 1);
  const auto& side = battle->my_player_me;
  const int kind = side->deck_character[0]->id;
  for (const auto& [tile, stars] : {std::pair{0, 1}, {1, 2}, {2, 1}}) side->place(tile, {kind, 1, 1, stars}, false);
  const auto& dice = side->tile_character;
  EXPECT_FALSE(dice[0]->isPossibleCombineCharacter(*dice[1]));
  EXPECT_TRUE(dice[0]->isPossibleCombineCharacter(*dice[2]));
}

TEST_F(TotalWar, RunesAndMasteriesCountOnBothBoards) {
  playerinfo::Data_string[ST_characterdata_string::runePlaneData] = "0#1#1#0#0#0*0*0&0*0*0&0*0*0";
  // More attack, and 30 extra SP at the start.
  playerinfo::Data_string[ST_characterdata_string::MasteryData] = "0#####1&1&1";
  begin(ProcessButton::UI_STATE::battle_totalwar, 1);
  GameManager::bUserAIMode = false;
  for (const auto& board : {battle->my_player_me, battle->my_player_you}) {
    EXPECT_EQ(board->sp_mysp, 130);
    EXPECT_EQ(board->MasteryData_Normal[0], 100);
  }
  ASSERT_TRUE(runUntil([] { return BattleManager::instance->isRuneSpawnComplete; }, 20));
  for (const bool isme : {true, false}) EXPECT_GE(battle->GetEmptyRuneTileIndex(isme, false), 0) << isme;
}

TEST_F(TotalWar, TopHatBringsDieWithFewerStars) {
  begin(ProcessButton::UI_STATE::battle_totalwar, 1);
  player& side = *battle->my_player_me;
  std::set<int> brought;
  for (int i = 0; i < 20; ++i) {
    side.resetTileCharacter();
    for (const int tile : {0, 1}) side.place(tile, {int(dicekind::summoner), 1, 1, 3}, false);
    battle->combineMonster(side.tile_character[0]->node(), side.tile_character[1]->node());
    for (const auto& die : side.dice())
      if (die->tileindex != 1) brought.insert(die->stargrade);
  }
  EXPECT_EQ(brought, (std::set{1, 2}));
}

TEST_F(TotalWar, RandomDeckHasFiveSharedKinds) {
  begin(ProcessButton::UI_STATE::battle_randomtotalwar, 1);
  std::set<int> kinds;
  for (const auto& die : battle->my_player_me->deck_character) kinds.insert(die->id);
  EXPECT_EQ(kinds.size(), 5u);
  EXPECT_EQ(battle->my_player_me->deck_character, battle->my_player_you->deck_character);
}

struct PunitiveWar : LocalBattleTest {
  Ref<Battle_PunitiveWar> battle;
  void begin(int stage, int stars) {
    playerinfo::Data_int[ST_characterdata_int::punitiveWarStage] = stage;
    std::string tiles;
    for (int tile = 0; tile < 15; ++tile)
      tiles += (tile ? "*" : "") + std::to_string(tile % 5 + 1) + "#" + std::to_string(stars);
    playerinfo::inventory_Punitive[0] =
        "2026-01-01&1#1#1*2#1#1*3#1#1*4#1#1*5#3#2&0#0" + tiles.substr(3) + "&0#0#120#50#30*14#2#80#0#25*-1#0#0#0#0";
    auto& guardian = playerinfo::inventory_Guardian[1];
    for (int field = 0; field < 17; ++field) guardian[field] = "0";
    for (const auto& [field, value] : {std::pair(0, "1"), {5, "1"}, {6, "2"}, {7, "3"}, {8, "1"}, {9, "10"}, {10, "1"}})
      guardian[field] = value;
    playerinfo::Data_string[ST_characterdata_string::punitiveGuardian] = "1#0#0#0#0#0#0#0#0#0#";
    LocalBattleTest::begin(battletype::punitiveWar, 1);
    battle = Battle_PunitiveWar::instance;
  }
};

TEST_F(PunitiveWar, StrongDeckClearsFirstStage) {
  begin(1, 5);
  const auto last = battle->my_player_me->tile_character[14];
  EXPECT_EQ(last->rune_SpriteName, blueRune);
  EXPECT_EQ(last->rune_attackBonus, 80);
  EXPECT_EQ(std::pair(last->diceClass, last->powUplevel), std::pair(3, 2));
  const auto guardian = GuardianManager::instance->playerGuardianInfo[0];
  EXPECT_TRUE(guardian->IsGuaridnaDisable);
  EXPECT_LT(guardian->AttackSpeed, GameDataManager::number(GameDataManager::GuardianTemplate_::attackSpeed, 1))
      << "its equipment must count";
  ASSERT_TRUE(runUntil([&] { return bool(battle->resultobj); }, 200));
  EXPECT_EQ(battle->stagetype, Battle_PunitiveWar::stage_type::clear);
  EXPECT_GT(guardian->MissileTime, BattleManager::now() - 2 * guardian->AttackSpeed) << "it must pause between two shots";
  EXPECT_EQ(battle->iKillCount, 21);
  EXPECT_EQ(std::ranges::count(requests, "3,1"), 1);
  battle->resultobj.find("Button").get<TouchArea>()->click();
  EXPECT_FALSE(ProcessButton::inBattle());
}

TEST_F(PunitiveWar, AWeakDeckLosesALaterStage) {
  begin(40, 1);
  GuardianManager::instance->playerGuardianInfo[0]->AttackType = int(Guardian::tagTargetType::RANDOM);
  ASSERT_TRUE(runUntil([&] { return bool(battle->resultobj); }, 200));
  EXPECT_EQ(battle->stagetype, Battle_PunitiveWar::stage_type::finish);
  EXPECT_TRUE(battle->resultobj.shown("Lose"));
  EXPECT_EQ(std::ranges::count(requests, "3,40"), 0);
}

TEST_F(PunitiveWar, EquipmentBonusesGrowWithTheirLevel) {
  auto& guardian = playerinfo::inventory_Guardian[1];
  for (int field = 0; field < 17; ++field) guardian[field] = "0";
  for (const auto& [field, value] : {std::pair(2, "1"), {5, "1"}, {8, "15"}}) guardian[field] = value;
  EXPECT_EQ(ProcessButton::GetGuardianAddAbilityStat(1, 0),
            9 * 172 + 5 * 276);                                  // nine levels of the first stage, five of the second
  EXPECT_EQ(ProcessButton::GetGuardianAddAbilityStat(2, 0), 0);  // not owned
}

TEST_F(PunitiveWar, EachGuardianIsStrongerThanTheCheaperOnes) {
  playerinfo::inventory_Guardian.clear();
  for (int guardian = 2; guardian <= 9; ++guardian)
    EXPECT_GT(ProcessButton::guardianDamagePerSecond(guardian), ProcessButton::guardianDamagePerSecond(guardian - 1));
}

TEST_F(LocalBattleTest, TheIdleBattleContinuesAndStopsCleanly) {
  begin(battletype::Idle, 1);
  const auto battle = Battle_Idle::instance;
  for (int i = 0; i < 59; ++i) Loop::tick();
  EXPECT_EQ(battle->monsterindex, 0);
  size_t most = 0;
  EXPECT_TRUE(runUntil(
      [&] { return most = std::max(most, monstergenerate::instance->playerMonsterList.size()), battle->monsterindex >= 20; },
      120));
  EXPECT_LE(most, 3u);
  const Node pile = BattleManager::instance->battleObj.find("BootyGoods/RewardPoint");
  EXPECT_GT(pile.childCount(), 0);  // coins
  ProcessButton::StopBattle_Idle();
  EXPECT_FALSE(BattleMode::current);
  EXPECT_TRUE(monstergenerate::instance->monsterPool(true).empty());
  EXPECT_EQ(pile.childCount(), 0);
  for (int i = 0; i < 300; ++i) Loop::tick();
  EXPECT_EQ(battle->monsterindex, 20);
}

}  // namespace
