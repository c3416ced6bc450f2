#include "battle/modes_local/battle_coop_ai.h"

#include "battle/boss_event.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/results/coop_result.h"
#include "battle/results/fight.h"
#include "battle/results/result.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "net/central_manager.h"
#include "ui/animations.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"
#include "wire/requests.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using wire::Totalpacket_type;
using wire::Totalpacket_type_battle;

namespace {

const Registered<Battle_coop_ai> registered("Battle_coop_ai");

constexpr int coopLesson = 6, tutorialStages = 2;
constexpr const char* noRoom = "False#";

bool isTutorialDue() { return playerinfo::Data_int[ST_characterdata_int::tutorialindex] == coopLesson; }

}  // namespace

// Set-up

void Battle_coop_ai::init(Node battleScreen) {
  open(battleScreen, BattleManager::battletype::coop_ai);
  isTutorial = isTutorialDue();
  monstergenerate::instance->Init(wire::coop);
  seed();
  my_player_me->init(true);
  applyOwnBonuses();
  my_player_me->InitStartSP();
  my_player_me->FreeSpecialSkillCheck();
  bindButtons();
  updateDeckDiceinfo();
  updateUserInfo();
  if (isTutorial) {
    screen().show("Player/PlayerEmoticon", false);
    lessons_ = ProcessButton::GetPrefabsBase("Tutorial/Tutorials", screen());
    lessons_.show("CombatTutorial", false);
    lessons_ = lessons_.find("CooperationTutorial");
    lessons_.show();
  }
  fight::requestBattle(Totalpacket_type::FindAI, "2");
}

void Battle_coop_ai::onOpponentReady() {
  updateDeckDiceinfo();
  updateUserInfo();
  changestage(stage_type::readyToStart);
  if (!my_player_me->nickname.empty() && !my_player_you->nickname.empty()) reportStart({Quest::Play, Quest::cooperatePlay});
}

// Stages

void Battle_coop_ai::changestage(stage_type type) {
  if (stagetype == stage_type::finish) return;  // the battle ends only once
  stagetype = type;
  switch (type) {
    case stage_type::Tutorial:
      start(monstergenerate::instance->WaveCount == 0 ? showFirstLessons() : showLastLesson());
      break;
    case stage_type::startwave:
      reportStage();
      start(StartWave());
      break;
    case stage_type::normal: beginStage(); break;
    case stage_type::bossspawn: spawnStageBoss(); break;
    case stage_type::finish: {
      stopRoutines();
      reportKills();
      const auto result =
          CoopResult::open(*my_player_me, *my_player_you, monstergenerate::instance->WaveCount, noRoom, isTutorial);
      result->onLeave = [this] { onbutton(true, Button::finish1, 0, false, false); };
      resultobj = result.node();
      reportEnd();
      break;
    }
    default: break;
  }
}

Routine Battle_coop_ai::StartWave() {
  const int stage = ++monstergenerate::instance->WaveCount;
  if (!isTutorial) fight::saveProgress(CoopResult::makeReport(*my_player_you, stage, noRoom));
  const float pause = prepareStage();
  start(showStageName(1));
  if (isFirstRageStage(stage)) co_await startRageMode();
  co_await Seconds(pause);
  changestage(isBossStage(stage) ? stage_type::bossspawn : stage_type::normal);
}

void Battle_coop_ai::reportStage() {
  reportKills();
  const int lastStage = monstergenerate::instance->WaveCount;
  const std::string hits = largestHits(lastStage);
  if (lastStage >= 30 && lastStage % 5 == 0) ProcessButton::SendServerlog("WaveInfo - coopAI", hits);
}

void Battle_coop_ai::onBossEntered(bool isme) {
  if (!isme && stagetype == stage_type::bossspawn) changestage(stage_type::bosstime);
}

void Battle_coop_ai::onMonsterGone(Monster& monster, int lives) {
  const bool gotThrough = lives > 0 && monster.hp > 0;
  const int sp = monster.rewardsp;
  if (monster.hp <= 0) ProcessButton::CheckEventMonster(monster.id());
  monstergenerate::remove(monster);
  for (const bool isme : {true, false}) GetPlayerbyBattle(isme)->GainSP(sp, false);
  if (gotThrough) changestage(stage_type::finish);
}

void Battle_coop_ai::update() {
  const auto battle = BattleManager::instance;
  if (!battle || battle->isPause || current.get() != this || !screen() || stagetype == stage_type::none ||
      stagetype == stage_type::readyToStart || stagetype == stage_type::finish)
    return;
  if (stagetype == stage_type::normal) monstergenerate::instance->SpawnProcess_Coop();
  const bool boss = stagetype == stage_type::bosstime;
  if ((boss || stagetype == stage_type::normal) && isStageCleared(boss))
    changestage(isTutorial && monstergenerate::instance->WaveCount == tutorialStages ? stage_type::Tutorial
                                                                                     : stage_type::startwave);
  updateSummonButton(true, "Attack");
  if (stagetype == stage_type::startwave || stagetype == stage_type::Tutorial) return;
  my_player_you->Battle_Coop_AIPlayer_Update();
  if (GameManager::bUserAIMode) my_player_me->UserAIProcess();
}

// Blocks summoning during lessons.
bool Battle_coop_ai::allows(bool, Button button) const {
  return stagetype != stage_type::finish && (button != Button::attack || stagetype != stage_type::Tutorial);
}

void Battle_coop_ai::leave() {
  if (isTutorial && isTutorialDue()) return;  // the server hasn't counted the tutorial yet
  CoopResult::instance->claim();
  ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_Logout, "");
  stagetype = stage_type::none;
  endBattle();
  mainScene::closeBattle();
}

// Lessons

Routine Battle_coop_ai::showLesson(const char* lesson) {
  const Node panel = lessons_.find(lesson);
  panel.show();
  co_await Seconds(4);
  ProcessButton::ReverseTweenAlphaChild(panel.find("TutorialText"), [panel] { panel.hide(); });
  co_await Seconds(1);
}

Routine Battle_coop_ai::showFirstLessons() {
  for (const char* lesson : {"Step1", "Step2", "Step3"}) co_await showLesson(lesson);
  changestage(stage_type::startwave);
}

Routine Battle_coop_ai::showLastLesson() {
  lessons_.show("Step4");
  co_await Seconds(5);
  lessons_.show("Step4", false);
  changestage(stage_type::finish);
}
