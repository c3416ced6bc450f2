// Whole battles without a screen, many times faster than real time. The computer plays both sides.
#include <malloc.h>

#include "battle/base/object_pool.h"
#include "battle/board/battle_dice_card.h"
#include "battle/board/special_skill.h"
#include "battle/modes_local/battle_coop_ai.h"
#include "battle/modes_local/battle_single.h"
#include "battle/results/damage_meter.h"
#include "battle/weapons/collision_object.h"
#include "engine/clock.h"
#include "engine/preferences.h"
#include "local_battle_test.h"
#include "net/answers.h"

using stage = Battle_single::stage_type;

namespace {

struct Duel : LocalBattleTest {
  std::vector<std::string> rewards() const { return sent(wire::Totalpacket_type::BattleReward); }
  static void begin(uint64_t seed) { LocalBattleTest::begin(BattleManager::battletype::single, seed); }
};

TEST_F(Duel, ComputerPlaysAgainstItselfToOneResult) {
  begin(7);
  const auto battle = Battle_single::instance;
  ASSERT_TRUE(runUntil([&] { return bool(battle->resultobj); }, 1800));
  EXPECT_EQ(battle->stagetype, stage::finish);
  EXPECT_GT(monstergenerate::instance->WaveCount, 1);
  for (int i = 0; i < 600; ++i) Loop::tick();  // late events must not end the battle a second time
  battle->changestage(stage::giveUp);
  ASSERT_EQ(rewards().size(), 1u);
  EXPECT_EQ(rewards()[0].substr(0, 4), battle->my_player_me->hp < 1 ? "5,1#" : "5,0#");
  EXPECT_TRUE(battle->onbutton(true, BattleMode::Button::finish1, 0, false, false));
  EXPECT_FALSE(ProcessButton::inBattle());
}

TEST_F(Duel, CardsOfTheOpponentCloseOnTouch) {
  const auto duel = beginEmpty();
  duel->my_player_you->RedRune.AtkBonus = 100;
  duel->giveUp();
  const Node info = duel->resultobj.find("ResultEnermyPopUp(Clone)");
  const Node runes = info.find("ResultEnermyRuneInfo(Clone)");
  EXPECT_EQ(info.textOf("DetailInfo/UserInfo/id"), "Me");
  duel->resultobj.find("Enermyinformation").get<TouchArea>()->click();
  const auto show = [&](const char* place) {
    info.find(place).get<TouchArea>()->click();
    runUntil([] { return false; }, 1);
  };
  const auto touch = [] {
    Touch::down(0, {});
    Loop::tick();
    Touch::up(0);
    runUntil([] { return false; }, 1);
  };
  for (const auto& [place, isVeiled] : {std::pair("grid/Sprite", false), {"grid/Sprite (1)", true}}) {
    show(place);
    ASSERT_TRUE(GameManager::DetialPopup);
    EXPECT_EQ(GameManager::DetialPopup.shown("Back"), isVeiled);
    touch();
    EXPECT_FALSE(GameManager::DetialPopup);
  }
  for (int time = 0; time < 2; ++time) {
    show("enemy/Runeinfo/rune01");
    EXPECT_TRUE(runes.shown());
    touch();
    EXPECT_FALSE(runes.shown());
  }
  EXPECT_TRUE(info.shown());
}

TEST_F(Duel, DamageBarPartsCanBeTapped) {
  const auto duel = beginEmpty();
  duel->giveUp();
  auto& damage = duel->my_player_me->deck_character[0]->totalDamage;
  damage[Character::normalHits] = 1000;
  damage[Character::redRunes] = 3000;
  ProcessButton::CreateDamageMeterPopup();
  runUntil([] { return false; }, 1);
  const Node gauge = ProcessButton::DamageMeterPopUp.find("Player/DetailInfo/UserInfo/Guage").child(0);
  for (const auto& [x, bar] : {std::pair(-120.f, "Normal"), {0.f, "Runes"}, {160.f, "Runes"}})
    EXPECT_EQ(Touch::areaAt(gauge.transform()({x, 0})).node(), gauge.find(bar)) << x;
}

TEST_F(Duel, EndsOnceForSeveralReasonsInTheSameTick) {
  const std::array<std::function<void()>, 4> ends{
      [] { BattleMode::current->giveUp(); }, [] { BattleManager::instance->HeartBreak(9, 0, true); },
      [] { Battle_single::instance->changestage(stage::bossspawn_prevReaction); },  // the wave's time is over
      [] {
        monstergenerate::instance->destroymonster(true, monstergenerate::instance->playerMonsterList.front().node(), 0);
      }};
  std::array order{0, 1, 2, 3};
  do {
    requests.clear();
    const auto duel = beginEmpty();
    duel->changestage(stage::bosstime);
    monstergenerate::instance->SpawnMonster(true, 4, 1, 100, 10, 100);
    for (const int end : order) ends[size_t(end)]();
    const std::string result = rewards().empty() ? "" : rewards()[0];
    EXPECT_TRUE(result.starts_with("5,1")) << result;
    runUntil([] { return false; }, 10);
    EXPECT_EQ(rewards().size(), 1u) << testing::PrintToString(order);
    EXPECT_TRUE(duel->areDiceStopped());
    duel->onbutton(true, BattleMode::Button::finish1, 0, false, false);
  } while (std::ranges::next_permutation(order).found);
}

TEST_F(Duel, EachSideHasItsOwnSp) {
  using Button = BattleMode::Button;
  const auto duel = beginEmpty();
  ASSERT_TRUE(runUntil([] { return BattleManager::instance->isRuneSpawnComplete; }, 20));
  const auto monsters = monstergenerate::instance;
  const std::array boards{duel->my_player_me, duel->my_player_you};
  std::array<int, 2> before{};
  const auto change = [&] {  // of this player's and the opponent's SP since the last call
    std::array<int, 2> more{};
    for (size_t i = 0; i < 2; ++i) more[i] = boards[i]->sp_mysp - std::exchange(before[i], boards[i]->sp_mysp);
    return more;
  };
  using SpChange = std::array<int, 2>;
  for (const auto& board : boards) board->sp_mysp = 1000;
  change();
  for (const int price : {10, 20}) {
    duel->onbutton(true, Button::attack, 0, false, false);
    EXPECT_EQ(change(), (SpChange{-price, 0}));
  }
  for (const int price : {100, 200, 400}) {
    duel->onbutton(false, Button::deck_character_levelup, 0, false, false);
    EXPECT_EQ(change(), (SpChange{0, -price}));
  }
  for (const bool isme : {true, false}) {
    const Node monster = monsters->SpawnMonster(isme, 1, 1, 100, 30, 100);
    monsters->destroymonster(isme, monster, 0);
    EXPECT_EQ(change(), (isme ? SpChange{30, 0} : SpChange{0, 30})) << "only the side that the monster was on must be paid";
  }
  SpecialSkillManager::instance->SpecialSkillStackCountUpCoroutine(true, boards[0]->deck_character[0]->id, {}, 1, true);
  EXPECT_TRUE(runUntil([&] { return boards[0]->isSpecialSkill_FireReady[0]; }, 10)) << "the skill must be fully charged";
  change();
  const size_t mine = monsters->playerMonsterList.size();
  monsters->SpawnSpreader(true, 2);
  EXPECT_EQ(monsters->playerMonsterList.size(), mine) << "a spreader's monsters must go to the opponent";
  monsters->disableMonsterPool(true), monsters->disableMonsterPool(false);
  monsters->SpawnMonster(true, 1, 2, 100, 30, 100);
  monsters->SpawnMonster(false, 1, 3, 700, 30, 700);
  duel->changestage(stage::bossspawn);
  const auto boss = [&](bool isme) {
    for (const auto& monster : monsters->monsterPool(isme))
      if (monster && monster->isBoss()) return monster->hp_max;
    return int64_t(-1);
  };
  EXPECT_EQ(boss(false) - boss(true), 300) << "a boss must gain half of the life of the monsters that are left";
  EXPECT_EQ(change(), SpChange{});
}

TEST_F(Duel, IsWonWithTheLastLifeAndLostByClosingTheGame) {
  const auto duel = beginEmpty();
  const std::string kept = preferences::getText("Unsent" + FileManager::id);
  EXPECT_NE(kept.find("|5,1#0,"), std::string::npos) << "the next start must report a defeat: " << kept;
  duel->my_player_me->hp = 1;
  BattleManager::instance->HeartBreak(9, 0, false);
  ASSERT_EQ(rewards().size(), 1u);
  EXPECT_TRUE(rewards()[0].starts_with("5,0#1")) << rewards()[0];
  EXPECT_EQ(preferences::getText("Unsent" + FileManager::id).find("|5,1#0,"), std::string::npos)
      << "the defeat must be gone";
}

TEST_F(Duel, IsWonWhenBothCastlesFallAtOnce) {
  for (const int lives : {1, 2, 3, 4}) {  // lost to monsters of the wave, or to those that come back
    const auto duel = beginEmpty();
    for (const auto& side : {duel->my_player_me, duel->my_player_you}) side->hp = lives;
    duel->WaveTime = 60;
    requests.clear();
    ASSERT_TRUE(runUntil([&] { return bool(duel->resultobj); }, 60));
    EXPECT_TRUE(rewards().at(0).starts_with("5,0#")) << rewards()[0] << " with " << lives << " lives";
    duel->onbutton(true, BattleMode::Button::finish1, 0, false, false);
  }
}

TEST_F(Duel, LateOpponentsAreIgnored) {
  const auto battle = beginEmpty();
  battle->my_player_you->userid = "the first";
  GameManager::ReceiveDataST("201,," + opponent(you) + "$");
  EXPECT_EQ(battle->stagetype, stage::normal);
  EXPECT_EQ(battle->my_player_you->userid, "the first");
}

TEST_F(Duel, GivingUpDuringAPauseResumesTheClock) {
  begin(1);
  BattleManager::instance->onBackground(false);
  ASSERT_EQ(Clock::scale(), 0);
  BattleMode::current->giveUp();
  EXPECT_EQ(Clock::scale(), 1);
}

TEST_F(Duel, PowerUpsAlsoStrengthenActiveEffects) {
  const auto effectsOf = [](const Character& die) {
    std::vector<int> values{die.buff_siroAtk};
    for (const auto* chains : {&die.ChainObjlist, &die.HigherChainObjlist})
      for (const Node chain : *chains)
        if (chain.shown()) values.push_back(chain.get<CollisionObject>()->hit.RateDamage);
    for (const auto& buff : die.buff_list) values.insert(values.end(), {buff.value1, buff.tick});
    return values;
  };
  using enum dicekind;
  const auto battle = beginEmpty();
  for (const dicekind kind : {chain_sicker, awake_chain_sicker, hella, ice_queen, awake_ice_queen, siro, awake_siro,
                              space_matter, awake_space_matter}) {
    const auto die = battle->my_player_me->place(0, {int(kind), 1, 1, 3}, false);
    die->rune_SpriteName = redRune;
    die->PassiveInit();
    const auto before = effectsOf(*die);
    die->RefreshPowerUpLevel(4);
    const auto grown = effectsOf(*die);
    EXPECT_NE(grown, before) << int(kind);
    die->PassiveInit();  // sets up the die as if it had just been placed
    EXPECT_EQ(grown, effectsOf(*die)) << int(kind);
    battle->my_player_me->resetTileCharacter();
  }
}

TEST_F(Duel, StarQuestsAndTheDailyDieQuestBothCount) {
  playerinfo::Data_string[playerinfo::ST_characterdata_string::dailyQuestInfo] = "0*7*0*1#0*10*0*0#0*11*0*0";
  begin(1);
  EXPECT_EQ(BattleManager::instance->makeStarQuest, (std::vector{4, 5}));
  const auto counted = sent(wire::Totalpacket_type::questClear);
  ASSERT_FALSE(counted.empty());
  EXPECT_NE(counted[0].find("#7#"), std::string::npos) << counted[0];
}

size_t objectsBelow(Node node) {
  size_t count = 1;
  for (const Node child : node.children()) count += objectsBelow(child);
  return count;
}

// Alternates between the lobby and battles, each of which is left at a random time.
TEST_F(LocalBattleTest, LeavingABattleAtAnyTimeLeaksNothing) {
  using enum BattleManager::battletype;
  constexpr std::array modes{single, coop_ai, randomtotalwar};
  constexpr int battles = 100, settled = 20;  // all caches are filled after this number of battles
  std::array<size_t, modes.size()> objects{};
  size_t memory = 0;
  Random moments(5);
  for (int i = 0; i < battles; ++i) {
    const size_t mode = size_t(i) % modes.size();
    runUntil([] { return false; }, moments.range(0, 3));  // in the lobby
    begin(modes[mode], uint64_t(i % settled));
    runUntil([] { return false; }, moments.range(1, 25));
    const auto battle = BattleMode::current;
    if (modes[mode] == coop_ai) Battle_coop_ai::instance->changestage(Battle_coop_ai::stage_type::finish);
    else battle->giveUp();
    Loop::tick();
    battle->onbutton(true, BattleMode::Button::finish1, 0, false, false);
    ProcessButton::ChangeUI(ProcessButton::UI_STATE::lobby);
    Loop::tick();
    if (i < settled) objects[mode] = objectsBelow(root());
    EXPECT_EQ(objectsBelow(root()), objects[mode]) << "after battle " << i;
    requests.clear();
    if (i == settled) memory = mallinfo2().uordblks;
  }
  EXPECT_LT(mallinfo2().uordblks, memory + 1'500'000);  // some memory is kept for reuse, but less than one screen needs
}

// Does what the tutorial asks for, but not always with the die that its finger points at.
void followTutorial(Battle_single& battle) {
  const Node lessons =
      battle.node() ? BattleManager::instance->battleObj.find("Tutorials(Clone)/CombatTutorial/NewTutorial_Real/Battle")
                    : Node();
  const auto shown = [&](const char* step) { return lessons.shown(step); };
  const auto click = [&](const char* button) { lessons.find(button).get<TouchArea>()->click(); };
  if (shown("Step0")) click("Step0/Back");
  if (shown("Step3/TutorialEffect") && shown("Step3")) battle.onbutton(true, BattleMode::Button::attack, 0, false, false);
  if (shown("Step4") && shown("Step4/TutorialEffect")) {
    const auto dice = battle.my_player_me->dice();
    const auto lightning = std::ranges::find(dice, 2, [](const auto& die) { return die->id; });
    (*lightning)->CombineTargetDice = (*lightning)->FindNearCharacter(2, true, false);
    (*lightning)->start((*lightning)->MoveToTargetCombine());
  }
  if (shown("Step4_3")) battle.onbutton(true, BattleMode::Button::deck_character_levelup, 2, true, true);
  if (shown("Step5/TutorialEffect") && shown("Step5"))
    battle.onbutton(true, BattleMode::Button::deck_character_levelup, 0, false, false);
}

TEST_F(Duel, TheFirstTutorialEndsInAWin) {
  GameManager::bUserAIMode = false;
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 0;
  begin(1);
  const auto battle = Battle_single::instance;
  int ticks = 0;
  ASSERT_TRUE(runUntil(
      [&] {
        if (++ticks % 60 == 0) followTutorial(*battle);
        return bool(battle->resultobj);
      },
      300))
      << preferences::getInt("BattleTutorialme");
  EXPECT_EQ(battle->my_player_me->hp, 4);
  EXPECT_EQ(preferences::getInt("BattleTutorialme"), 12);
  EXPECT_LT(ticks, 90 * 60) << "must react to the player's actions, not wait until a lesson times out";
}

TEST_F(Duel, AbandonedLessonsDoNotPauseOtherBattles) {
  GameManager::bUserAIMode = false;
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 0;
  begin(1);
  ASSERT_TRUE(runUntil(
      [] {
        followTutorial(*Battle_single::instance);
        return BattleManager::instance->isOnHold();
      },
      60));
  Battle_single::instance->abandon();  // as when the connection is lost or another device signs in
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 20;
  LocalBattleTest::begin(BattleManager::battletype::coop_ai, 1);
  EXPECT_FALSE(BattleManager::instance->isOnHold());
}

TEST_F(Duel, TutorialExplainsFirstRunes) {
  GameManager::bUserAIMode = false;
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 9;
  playerinfo::Data_string[playerinfo::ST_characterdata_string::TutorialProcessData] = "1#1#1#1#1#1#1#1#1#1#1#0#1#1";
  playerinfo::Data_string[playerinfo::ST_characterdata_string::runePlaneData] = "0#1#1#0#0#0*0*0&0*0*0&0*0*0";
  begin(1);
  ASSERT_TRUE(runUntil([] { return BattleManager::instance->isPause; }, 20));
  BattleManager::instance->battleObj.find("Tutorial/TutorialEx/BtnTutorialGet").get<TouchArea>()->click();
  EXPECT_FALSE(BattleManager::instance->isPause);
  const auto dice = Battle_single::instance->my_player_me->dice();
  ASSERT_EQ(dice.size(), 1u);
  EXPECT_TRUE(runUntil([&] { return dice[0]->rune_SpriteName != "None"; }, 1))
      << "the tutorial must show the effect of a rune";
  EXPECT_EQ(sent(wire::Totalpacket_type::processTutorial), (std::vector<std::string>{"57,1,11,"}))
      << "must be reported once";
}

TEST_F(Duel, SecondTutorialExplainsOpponent) {
  GameManager::bUserAIMode = false;
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 1;
  begin(1);
  EXPECT_TRUE(runUntil([] { return preferences::getInt("BattleTutorialme") == 20; }, 32))
      << "must end before the first boss; step " << preferences::getInt("BattleTutorialme");
  EXPECT_EQ(Battle_single::instance->my_player_me->dice().size(), 4u);
}

}  // namespace
