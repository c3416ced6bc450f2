#include "battle/modes_live/battle_pvp.h"

#include "battle/boss_event.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/results/result.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "ui/requests.h"

using ProcessButton::SendServerTCP;
using enum wire::Totalpacket_type_battle;

namespace {
const Registered<Battle_pvp> registered("Battle_pvp");
}

void Battle_pvp::init(Node battleScreen) { open(battleScreen, BattleManager::battletype::pvp, wire::duel); }

void Battle_pvp::onSetUpReceived(player&) {
  updateDeckDiceinfo();
  updateUserInfo();
  updateCastleInfo();
  if (!my_player_me->nickname.empty() && !my_player_you->nickname.empty()) reportStart({Quest::Play, Quest::battlePlay});
}

// Stages

bool Battle_pvp::canEnter(stage_type type) const {
  if (type == stage_type::bossspawn && stagetype == stage_type::bosstime) return false;  // the bosses are already there
  return !isOver() || type == stage_type::finish || type == stage_type::giveUp;
}

void Battle_pvp::enterStage(stage_type type) {
  const auto monsters = monstergenerate::instance;
  switch (type) {
    case stage_type::normal: return SendServerTCP(settingtime, "1");
    case stage_type::startwave:
      reportKills();
      if (monsters->WaveCount <= 1) reportDamage("[WaveInfo - pvp]");
      monsters->disableMonsterPool(false);  // what is left here was already killed on the other machine
      start(StartWave());
      return;
    case stage_type::bossspawn_prevReaction:
      releaseSpirits();
      SoundManager::Play(SoundType::Battle_Boss_Respawn);
      start(prepareBosses());
      return;
    case stage_type::bossspawn:
      std::tie(monsterHpSum, monsterHpSum_Enemy) = monsters->ClearFieldMonster_for_BossSpawn();
      screen().show("BossSelectFX", false);
      return reportStageDone();
    default: return;
  }
}

Routine Battle_pvp::StartWave() {
  co_await prepareWave();
  bosstimecheck = true;
  reportStageDone();
}

Routine Battle_pvp::prepareBosses() {
  co_await RealSeconds(2.1f);
  if (stagetype == stage_type::bossspawn_prevReaction) reportStageDone();
}

void Battle_pvp::sendStageReport() const {
  if (stagetype == stage_type::startwave) SendServerTCP(pt_PrepareWaveStart, "");
  if (stagetype == stage_type::bossspawn_prevReaction) SendServerTCP(pt_PrepareBossSpawn, "");
  if (stagetype == stage_type::bossspawn && !monstergenerate::instance->hasBoss())
    SendServerTCP(pt_settingSeed, 0, monsterHpSum / 2, monsterHpSum_Enemy / 2);
}

void Battle_pvp::onBossEntered(bool) {
  if (stagetype == stage_type::bossspawn) changestage(stage_type::bosstime);
}

// Each machine reports when its own player's field is empty. A machine that plays on alone waits for both fields.
bool Battle_pvp::isFieldCleared() const {
  return stagetype == stage_type::bosstime && !hasMonstersLeft(true) &&
         !(BattleManager::instance->isSoloPlaying && hasMonstersLeft(false));
}

void Battle_pvp::updateRunning() {
  if (isAuto && BattleManager::instance->isRuneSpawnComplete) my_player_me->Battle_Auto();
  const bool fights = bosstimecheck && stagetype == stage_type::normal;
  helpIdlePlayer(fights);
  updateWaitingNotice(stagetype == stage_type::bosstime);
  if (fights && !advanceWave(1)) changestage(stage_type::bossspawn_prevReaction);
}

Node Battle_pvp::openResult(bool gaveUp, std::string_view quitter) {
  const bool won = gaveUp ? quitter != FileManager::id : my_player_me->hp > my_player_you->hp;
  return BattleManager::instance->isFriendMatch ? openFriendResult(*this, won) : openDuelResult(*this, won, true);
}

void Battle_pvp::giveUp() { SendServerTCP(pt_giveUpPvp, ""); }

// The server counts lives and SP for both players, and sends them back.
void Battle_pvp::onMonsterGone(Monster& monster, int lives) {
  const bool isme = monster.isme, alone = BattleManager::instance->isSoloPlaying;
  if (isme && monster.hp <= 0) ProcessButton::CheckEventMonster(monster.id());
  reportKill(monster, lives);
  monstergenerate::remove(monster);
  if (alone) ++(isme ? monstergenerate::instance->iSpawnStackCount_you : monstergenerate::instance->iSpawnStackCount_me);
  UpdateDeckDicePowerUpState();
}

void Battle_pvp::onLifeLost() {
  if (!BattleManager::instance->isSoloPlaying || (my_player_me->hp >= 1 && my_player_you->hp >= 1)) return;
  changestage(stage_type::finish);
  SendServerTCP(pt_changeRoomState, "2");
}
