#include "battle/modes_local/battle_single.h"

#include "battle/base/explain.h"
#include "battle/base/object_pool.h"
#include "battle/boss_event.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_local/tutorial.h"
#include "battle/results/fight.h"
#include "battle/results/result.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;

namespace {

const Registered<Battle_single> registered("Battle_single");

const NetworkManager::MustArrive opponent{wire::Totalpacket_type::FindAI};

// Returns the result for the server. `lost` is also what counts if the player closes the game.
fight::Result resultOf(const Battle_single& battle, bool lost) {
  return {wire::Totalpacket_type::BattleReward, formatText("{0}#{1}", lost ? 1 : 0, monstergenerate::instance->WaveCount),
          "", summaryOf(*battle.my_player_you)};
}

}  // namespace

bool Battle_single::isOver() const {
  return stagetype == stage_type::finish || stagetype == stage_type::giveUp || stagetype == stage_type::tolobby;
}

// Set-up

void Battle_single::init(Node battleScreen) {
  open(battleScreen, BattleManager::battletype::single);
  const auto lessons = playerinfo::Data_int[ST_characterdata_int::tutorialindex];
  isTutorialBattle = lessons == 0;
  isTutorialBattleReal = lessons == 1;
  monstergenerate::instance->Init(isTutorialBattleReal ? wire::lesson : wire::duel);
  if (isLesson()) screen().show("Player/PlayerEmoticon", false);
  seed();

  player& me = *my_player_me;
  me.castle = std::to_string(playerinfo::Data_int[ST_characterdata_int::selectedCastleType]);  // init() sets the lives by it
  me.init(true);
  applyOwnBonuses();
  me.InitStartSP();
  me.FreeSpecialSkillCheck();
  bindButtons();

  tutorial::open(*this);
  if (isTutorialBattle) {
    setUpDummy();
    changestage(stage_type::readyToStart);
    updateDeckDiceinfo();
  } else {
    fight::requestBattle(wire::Totalpacket_type::FindAI, "1");
  }
}

// Sets up the opponent of the first tutorial battle, who does nothing.
void Battle_single::setUpDummy() {
  player& you = *my_player_you;
  you.nickname = "Tutorial";
  you.castle = "1";
  you.init(false);
  you.hp = 3;
  you.totalCriticalDamage = "100";
  you.grade = 1;
  screen().sprite("EnemmyLife/Castle", "GreatHall");
  screen().show("EnemmyLife/BgLife2");
  for (const char* hidden :
       {"Enemmy/life", "Enemmy/life2/Sprite (3)", "Enemmy/NickName", "Enemmy/LvGrid", "Player/NickName"})
    screen().show(hidden, false);
  screen().show("Enemmy/life2");
}

void Battle_single::onOpponentReady() {
  updateDeckDiceinfo();
  updateUserInfo();
  updateCastleInfo();
  changestage(stage_type::readyToStart);
  if (!my_player_me->userid.empty() && !my_player_you->userid.empty()) reportStart({Quest::Play, Quest::battlePlay});
}

// Stages

Routine Battle_single::delayedChangeState(stage_type state, float delayTime) {
  co_await Seconds(delayTime);
  changestage(state);
}

void Battle_single::changestage(stage_type type) {
  if (isOver() && type != stage_type::tolobby) return;  // the battle ends only once
  if (type == stage_type::tolobby && !current) return;
  const auto monsters = monstergenerate::instance;
  const stage_type before = std::exchange(stagetype, type);
  switch (type) {
    case stage_type::normal: tutorial::onWaveBegan(*this); break;
    case stage_type::startwave:
      reportKills();
      if (monsters->WaveCount <= 1 && !isTutorialBattle) reportDamage("[WaveInfo - pvpAI]");
      if (!isLesson()) fight::saveProgress(resultOf(*this, true));
      start(StartWave());
      break;
    case stage_type::bossspawn_prevReaction:
      releaseSpirits();
      start(delayedChangeState(stage_type::bossspawn, 2));
      SoundManager::Play(SoundType::Battle_Boss_Respawn);
      break;
    case stage_type::bossspawn: {
      const auto [mine, theirs] = monsters->ClearFieldMonster_for_BossSpawn();
      monsters->SpawnBossForce(mine / 2, theirs / 2);
      screen().show("BossSelectFX", false);
      break;
    }
    case stage_type::Tutorial_ReadyToStart: tutorial::showIntro(*this); break;
    case stage_type::finish:
    case stage_type::giveUp: finish(before); break;
    case stage_type::tolobby: leave(); break;
    default: break;
  }
}

void Battle_single::finish(stage_type before) {
  const bool gaveUp = stagetype == stage_type::giveUp;
  if (gaveUp) SoundManager::Play(SoundType::SE_ButtonClick);
  stopRoutines();
  BattleManager::instance->resume();
  reportKills();
  const bool lost = gaveUp ? !isLesson() : my_player_me->hp < 1;
  resultobj = openDuelResult(*this, !lost, !gaveUp);
  for (const char* extra : {"Enermyinformation", "DamageMeter"}) resultobj.show(extra, !isLesson());
  if (before != stage_type::none) tutorial::onEnded(*this);
  reportEnd();
}

Routine Battle_single::StartWave() {
  ++monstergenerate::instance->WaveCount;
  co_await prepareWave();
  bosstimecheck = true;
  changestage(isTutorialBattle ? stage_type::Tutorial_ReadyToStart : stage_type::normal);
}

void Battle_single::onBossEntered(bool) {
  if (stagetype == stage_type::bossspawn) changestage(stage_type::bosstime);
}

void Battle_single::onMonsterGone(Monster& monster, int lives) {
  const bool isme = monster.isme;
  const auto owner = GetPlayerbyBattle(isme);
  const int sp = monster.rewardsp;
  if (isme && monster.hp <= 0) ProcessButton::CheckEventMonster(monster.id());
  monstergenerate::remove(monster);
  ++(isme ? monstergenerate::instance->iSpawnStackCount_you : monstergenerate::instance->iSpawnStackCount_me);
  owner->GainSP(sp, false);
  BattleManager::instance->HeartBreak(lives, parseInt(owner->castle), isme);  // may end the battle
  if (stagetype == stage_type::bosstime && !hasMonstersLeft()) changestage(stage_type::startwave);
}

void Battle_single::giveUp() { changestage(stage_type::giveUp); }

void Battle_single::onLifeLost() {
  tutorial::onLifeLost();
  if (my_player_me->hp < 1 || my_player_you->hp < 1) changestage(stage_type::finish);
}

// Each tick

void Battle_single::update() {
  const auto battle = BattleManager::instance;
  if (!battle || battle->isPause || current.get() != this || !screen() || isOver() || stagetype == stage_type::none ||
      stagetype == stage_type::readyToStart || stagetype == stage_type::Tutorial_ReadyToStart)
    return;
  updateSummonButton(true, "Attack");
  if (tutorial::isPaused()) return tutorial::updatePaused();
  helpIdlePlayer(stagetype == stage_type::normal && !isLesson());
  updateWaitingNotice(stagetype == stage_type::bosstime);
  if (battle->isRuneSpawnComplete && !std::exchange(runesExplained_, true)) tutorial::explainRunes(*this);
  tutorial::update(*this);
  if (bosstimecheck && stagetype == stage_type::normal && !advanceWave(-1))
    return changestage(stage_type::bossspawn_prevReaction);
  updateComputer();
}

void Battle_single::updateComputer() {
  if (stagetype == stage_type::startwave || isTutorialBattle || monstergenerate::instance->WaveCount == 0 ||
      !BattleManager::instance->isRuneSpawnComplete)
    return;
  if (!GameManager::IsLogDebuggingMode) my_player_you->Battle_single_AIPlayer_Update();
  if (isAuto && !isOver()) my_player_me->Battle_Auto();
  if (GameManager::bUserAIMode && !isOver()) my_player_me->UserAIProcess();
}

// Buttons

bool Battle_single::allows(bool isme, Button button) const {
  if (isOver() || (isme && !tutorial::canAct())) return false;
  return button != Button::deck_character_levelup || !StartPowUpNoUse;  // no power-ups before the player's first summon
}

void Battle_single::adjustSummon(const player& owner, int& tile, int& slot) {
  if (owner.isme) tutorial::adjustSummon(tile, slot);
}

bool Battle_single::summon(player& owner) {
  const bool done = BattleFrame::summon(owner);
  if (done && owner.isme) StartPowUpNoUse = false;
  return done;
}

bool Battle_single::powerUp(player& owner, int slot) {
  if ((owner.isme && !tutorial::canPowerUp()) || !BattleFrame::powerUp(owner, slot)) return false;
  if (owner.isme) tutorial::onPoweredUp();
  return true;
}

bool Battle_single::fireSkill(player& owner, int slot) {
  if ((owner.isme && !tutorial::canFireSkill()) || !BattleFrame::fireSkill(owner, slot)) return false;
  if (owner.isme) tutorial::onSkillFired();
  return true;
}

bool Battle_single::isPausedByLesson() const { return tutorial::isPaused(); }
bool Battle_single::lessonChoosesKind(Character& target, int& newKind) { return tutorial::onMerged(target, newKind); }
bool Battle_single::canMerge(const Character&, const Character&) const { return tutorial::canMerge(); }

void Battle_single::leave() {
  stagetype = stage_type::none;
  endBattle();
  mainScene::closeBattle();
}
