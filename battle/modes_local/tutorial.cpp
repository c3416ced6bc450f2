#include "battle/modes_local/tutorial.h"

#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_local/battle_single.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/preferences.h"
#include "engine/random.h"
#include "engine/state.h"
#include "net/central_manager.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace {

// The player's progress. These numbers are stored, and the lobby's lessons continue from them.
// clang-format off
enum Step {
  Start = 1, Charecter_Spwan, Charecter_Info, Charecter_DelayTime, Charecter_Combine, Charecter_GageUp, Charecter_BonusAttack,
  Charecter_BonusAttack_Shot, Charecter_PowerUp, Charecter_Battle_EndIntro, Charecter_Battle_End, Character_BattleReal_Start,
  Character_BattleReal_Delay_Time, Character_BattleReal_Intro1, Character_BattleReal_SmartCombaineInfo,
  Character_BattleReal_SmartCombaine, Character_BattleReal_Intro2, Character_BattleReal_Intro3, Character_BattleReal_Intro4,
  Character_BattleReal_End,
};
// clang-format on

// The first battle: its number of monsters, and the seconds after which a lesson continues by itself.
constexpr int monsterCount = 42, lessonTimeout = 20;
constexpr int chargedKind = 3, mergedKind = 2;  // the kind whose skill the first merge charges; the kind that it gives
constexpr float readingTime = 4;                // seconds to read a panel in the second battle

struct Lesson {
  Ref<Battle_single> battle;  // set in battles with a lesson
  Node panels;                // the steps of this battle
  bool isPaused = false;
  int monsters = 0, summons = 0;
  int runeTile = -1;      // tile for the die that explains runes
  int64_t lastEvent = 0;  // time of the last event
};
PerBattle<Lesson> lesson;

bool isFirstBattle() { return lesson->battle && lesson->battle->isTutorialBattle; }
bool isSecondBattle() { return lesson->battle && lesson->battle->isTutorialBattleReal; }

std::string key() { return "BattleTutorial" + FileManager::id; }
int step() { return preferences::getInt(key()); }
void saveStep(Step next) { preferences::set(key(), int(next)); }

int secondsSinceEvent() { return int((BattleManager::now() - lesson->lastEvent) / 1000); }
void restartTimer() { lesson->lastEvent = BattleManager::now(); }

void show(const char* panel) { lesson->panels.show(panel); }

void fadeOut(const std::string& panel, std::function<void()> then = {}) {
  ProcessButton::ReverseTweenAlphaChild(lesson->panels.find(panel + "/TutorialText"), [panel, then] {
    lesson->panels.show(panel, false);
    if (then) then();
  });
}

void pauseBattle() { lesson->isPaused = true; }

void resumeBattle() {
  lesson->isPaused = false;
  for (const auto& side : {lesson->battle->my_player_me, lesson->battle->my_player_you})
    for (const auto& die : side->dice()) die->ResetAttackSpeed();
}

void continueAfterSkill() {
  resumeBattle();
  saveStep(Charecter_PowerUp);
  fadeOut("Step4_3");
}

// First battle: shows the lessons that come with certain monsters.
void showLessonFor(int monster) {
  const auto isAt = [&](Step wantedStep, int count) { return step() == wantedStep && monster == count; };
  if (isAt(Start, 1)) {
    show("Step1");
  } else if (isAt(Start, 5)) {
    fadeOut("Step1", [] { show("Step2"); });
  } else if (isAt(Start, 10)) {
    pauseBattle();
    fadeOut("Step2", [] {
      show("Step3");
      saveStep(Charecter_Spwan);
    });
  } else if (isAt(Charecter_Info, 13)) {
    saveStep(Charecter_DelayTime);
  } else if (isAt(Charecter_DelayTime, 17)) {
    show("Step4");
    pauseBattle();
    saveStep(Charecter_Combine);
  } else if (isAt(Charecter_GageUp, 22)) {
    fadeOut("Step4_2", [] { saveStep(Charecter_BonusAttack); });
  } else if (step() == Charecter_BonusAttack && monster <= 26) {
    show("Step4_3");
    pauseBattle();
    saveStep(Charecter_BonusAttack_Shot);
  } else if (isAt(Charecter_PowerUp, 30)) {
    show("Step5");
    lesson->battle->my_player_me->GainSP(100, false);
    pauseBattle();
    ProcessButton::onClick(lesson->panels.find("Step5/TutorialEffect/BtnTutorialGet"), [] {
      lesson->battle->onbutton(true, BattleMode::Button::deck_character_levelup, 1, false, false);
      tutorial::onPoweredUp();  // continues even if the player has no SP left for it
    });
  } else if (isAt(Charecter_Battle_EndIntro, 35)) {
    show("Step6");
  } else if (isAt(Charecter_Battle_EndIntro, 40)) {
    fadeOut("Step6", [] { saveStep(Charecter_Battle_End); });
  }
}

void updateFirstBattle(Battle_single& battle) {
  if (battle.stagetype != Battle_single::stage_type::Tutorial) return;
  battle.WaveTime -= Clock::delta();
  if (battle.WaveTime > 0) BattleManager::instance->WarningSpawnTimer(battle.WaveTime);
  else BattleManager::instance->WarningSpawnTimerOff();  // the lesson may take longer
  if (secondsSinceEvent() >= 1 && lesson->monsters < monsterCount) {
    showLessonFor(++lesson->monsters);
    monstergenerate::instance->TutorialMonsterSpawn(lesson->monsters);
    restartTimer();
  }
  if (lesson->monsters >= monsterCount && !battle.hasMonstersLeft()) battle.changestage(Battle_single::stage_type::finish);
}

// Shows slowly how a killed monster moves over to the other side.
Routine moveToOpponent(Ref<Monster> monster, int serial) {
  co_await Seconds(3);
  const auto battle = BattleManager::instance;
  const auto monsters = monstergenerate::instance;
  const Vec2 to = battle->battleObj.find("Enemmy/TutorialEffectArrive").world();
  const Node trail = ProcessButton::GetPrefabs("Combat/Tutorial5");
  const OnScopeExit clean([trail] { destroy(trail); });
  trail.placeWorld(lesson->panels.find("Step2/Trigger").world());
  const Vec2 control1{0, visualRandom.range(-0.05f, 0.05f)}, control2{0.05f, 0};
  for (float t = 0; t < 1; t += Clock::delta()) {
    const Vec2 at = trail.world();
    trail.placeWorld(ProcessButton::CalculateCubicBezierPoint(t, at, at + control1, at + control2, to));
    co_await NextTick();
  }
  if (monster && monster->isfield && monster->indexid == serial) {
    monster->fall();
    monstergenerate::remove(*monster);
  }
  const int64_t hp = 10 * monsters->SpawnTotalCountEnemy + 100;
  monsters->SpawnMonster(false, 1, monsters->SpawnTotalCountEnemy, hp, 10, hp);
  restartTimer();
  saveStep(Character_BattleReal_Intro3);
}

// Shows a panel for some seconds, and then stores the next step.
void showBriefly(const char* panel, Step nextStep) {
  show(panel);
  saveStep(Character_BattleReal_Delay_Time);
  restartTimer();
  const std::string name = panel;
  lesson->battle->after("lesson " + name, readingTime, [name, nextStep] {
    fadeOut(name);
    saveStep(nextStep);
    restartTimer();
    for (int i = 0; i < 4 && nextStep == Character_BattleReal_Intro2; ++i)
      lesson->battle->onbutton(true, BattleMode::Button::attack, 0, false, false);
  });
}

void explainOpponent() {
  show("Step2");
  const Vec2 trigger = lesson->panels.find("Step2/Trigger").world();
  const auto& monsters = monstergenerate::instance->playerMonsterList;
  const auto passing = std::ranges::find_if(monsters, [&](const Ref<Monster>& monster) {
    return monster && monster->isfield && distance(monster.node().world(), trigger) <= 0.05f;
  });
  if (passing == monsters.end()) return;
  show("Step2/TutorialText");
  show("Step2/ArrowUp");
  saveStep(Character_BattleReal_Delay_Time);
  restartTimer();
  lesson->battle->start(moveToOpponent(*passing, (*passing)->indexid));
  lesson->battle->after("lesson Step2", readingTime, [] {
    fadeOut("Step2");
    lesson->panels.show("Step2/ArrowUp", false);
  });
}

void updateSecondBattle() {
  const int currentStep = step(), passed = secondsSinceEvent();
  if (currentStep == Character_BattleReal_Intro1 && passed >= 2) showBriefly("Step1", Character_BattleReal_Intro2);
  if (currentStep == Character_BattleReal_Intro2 && passed >= 3) explainOpponent();
  if (currentStep == Character_BattleReal_Intro3 && passed >= 3) showBriefly("Step3", Character_BattleReal_Intro4);
  if (currentStep == Character_BattleReal_Intro4 && passed >= 3) showBriefly("Step4", Character_BattleReal_End);
}

}  // namespace

bool tutorial::isPaused() { return lesson->isPaused; }

void tutorial::open(Battle_single& battle) {
  if (!battle.isLesson()) return;
  const Node screen = BattleManager::instance->battleObj;
  const Node all = ProcessButton::GetPrefabsBase("Tutorial/Tutorials", screen);
  all.show("CooperationTutorial", false);
  all.show("CombatTutorial");
  lesson->battle = &battle;
  lesson->panels = all.find(battle.isTutorialBattle ? "CombatTutorial/NewTutorial_Real/Battle"
                                                    : "CombatTutorial/NewTutorial_Real/Battle_Real");
  saveStep(battle.isTutorialBattle ? Start : Character_BattleReal_Start);
  for (const char* hidden : {"Auto", "Surrender"}) screen.show(hidden, false);
}

void tutorial::showIntro(Battle_single& battle) {
  lesson->monsters = lesson->summons = 0;
  show("Step0");
  const Node back = lesson->panels.find("Step0/Back");
  ProcessButton::onClick(back, [back, &battle] {
    back.get<TouchArea>()->clicks.clear();
    battle.after("lesson Step0", 0.4f, [&battle] {
      lesson->panels.show("Step0", false);
      restartTimer();
      battle.changestage(Battle_single::stage_type::Tutorial);
    });
  });
}

void tutorial::onWaveBegan(Battle_single& battle) {
  if (!isSecondBattle()) return;
  battle.my_player_you->sp_button =
      GameDataManager::number(GameDataManager::systemDataTemplateID_::TutorialBattle_Balance, 2);
  if (step() != Character_BattleReal_Start) return;
  saveStep(Character_BattleReal_Intro1);
  restartTimer();
  lesson->summons = 0;
}

void tutorial::update(Battle_single& battle) {
  if (isFirstBattle()) updateFirstBattle(battle);
  if (isSecondBattle()) updateSecondBattle();
}

void tutorial::explainRunes(Battle_single& battle) {
  static constexpr int number = 11, minStep = 9;  // players get their first runes only after the earlier steps
  const player& me = *battle.my_player_me;
  const auto counts = [](const player::RuneBonus& runes) {
    return runes.AtkBonus || runes.CriDmgBonus || runes.AtkSpdBonus;
  };
  if (!playerinfo::IsTutorialPlay(number) ||
      playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex] < minStep || GameManager::bUserAIMode ||
      battle.isAuto || !(counts(me.RedRune) || counts(me.YellowRune) || counts(me.BlueRune)))
    return;
  const Node panel = BattleManager::instance->battleObj.find("Tutorial");
  panel.show();
  panel.show("TutorialEx");
  panel.text("TutorialEx/BtnTutorialGet/needsp", std::to_string(me.sp_button));
  BattleManager::instance->isPause = true;
  ProcessButton::onClick(panel.find("TutorialEx/BtnTutorialGet"), [panel, &battle] {
    panel.hide();
    BattleManager::instance->isPause = false;
    lesson->runeTile = battle.GetEmptyRuneTileIndex(true, false);
    battle.onbutton(true, BattleMode::Button::attack, 0, true, false);
    ProcessButton::sendInBackground(wire::Totalpacket_type::processTutorial, 1, number);
  });
}

// A dragged skill follows the finger even while the battle is paused. After some seconds, the lesson continues without it.
void tutorial::updatePaused() {
  if (const Node marker = BattleManager::instance->SpecialSkillDragOnChaseObject)
    marker.placeWorld(Touch::firstFinger().value_or(Vec2()) / unitsPerWorld);
  if (isFirstBattle() && step() == Charecter_BonusAttack_Shot && secondsSinceEvent() > lessonTimeout) {
    continueAfterSkill();
    restartTimer();
  }
}

void tutorial::adjustSummon(int& tile, int& slot) {
  static constexpr std::array<std::pair<int, int>, 4> firstDice{{{6, 2}, {12, 2}, {2, 1}, {13, 1}}},
      secondDice{{{6, 2}, {12, 2}, {0, 1}, {11, 1}}};
  if (const int rune = std::exchange(lesson->runeTile, -1); rune >= 0) tile = rune;
  const bool choosesDie =
      isFirstBattle() ? step() == Charecter_Spwan : isSecondBattle() && step() <= Character_BattleReal_Intro2;
  if (!choosesDie || lesson->summons >= 4) return;
  const auto [chosen, die] = (isFirstBattle() ? firstDice : secondDice)[size_t(lesson->summons++)];
  if (!lesson->battle->my_player_me->tile_character[size_t(chosen)]) tile = chosen;
  slot = die;
  if (lesson->summons < 4) return;
  if (isSecondBattle()) return lesson->panels.show("Step1/TutorialEffect", false);
  lesson->panels.show("Step3/TutorialEffect", false);
  show("Step3_1");
  fadeOut("Step3", [] {
    lesson->battle->after("lesson Step3", readingTime, [] {
      fadeOut("Step3_1", [] {
        resumeBattle();
        saveStep(Charecter_Info);
      });
    });
  });
}

bool tutorial::canAct() {
  return isFirstBattle() ? step() >= Charecter_Spwan : !isSecondBattle() || step() >= Character_BattleReal_Delay_Time;
}

bool tutorial::canPowerUp() {
  return !isFirstBattle() || step() >= Charecter_Battle_EndIntro || (step() == Charecter_PowerUp && lesson->isPaused);
}

void tutorial::onPoweredUp() {
  if (!isFirstBattle() || step() != Charecter_PowerUp) return;
  fadeOut("Step5");
  lesson->panels.show("Step5/TutorialEffect", false);
  saveStep(Charecter_Battle_EndIntro);
  resumeBattle();
}

bool tutorial::canFireSkill() { return !isFirstBattle() || step() >= Charecter_BonusAttack_Shot; }

void tutorial::onSkillFired() {
  if (isFirstBattle() && step() == Charecter_BonusAttack_Shot) continueAfterSkill();
}

bool tutorial::canMerge() { return !isFirstBattle() || step() >= Charecter_Combine; }

bool tutorial::onMerged(Character& target, int& newKind) {
  if (!isFirstBattle() || !lesson->isPaused || step() != Charecter_Combine) return false;
  newKind = mergedKind;
  SoundManager::Play(SoundType::Voice_electric_eel);
  lesson->panels.show("Step4/TutorialEffect", false);
  resumeBattle();
  SpecialSkillManager::instance->SpecialSkillStackCountUpCoroutine(target.isme, chargedKind, target.node().world(), 5, true);
  fadeOut("Step4", [] {
    show("Step4_2");
    saveStep(Charecter_GageUp);
  });
  return true;
}

void tutorial::onLifeLost() {
  if (!isFirstBattle() || step() != Charecter_Spwan) return;
  saveStep(Charecter_Info);
  restartTimer();
}

void tutorial::onEnded(Battle_single& battle) {
  if (isFirstBattle()) {
    saveStep(Character_BattleReal_Start);
    const Node sides = battle.resultobj.find("Dummy");  // there was no real opponent
    for (const char* part : {"player", "enemy", "TotalScore/Details", "TotalScore/Arrow"}) sides.show(part, false);
    sides.show("Saved");
    if (battle.stagetype == Battle_single::stage_type::finish) {
      SoundManager::StopBGM();
      SoundManager::Play(SoundType::Battle_Win);
    }
  }
  if (isSecondBattle()) saveStep(Character_BattleReal_End);
  lesson->isPaused = false;
}
