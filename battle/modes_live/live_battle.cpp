#include "battle/modes_live/live_battle.h"

#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_live/reconnect.h"
#include "core/game_data.h"
#include "core/signed_in.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/enum_names.h"
#include "engine/format.h"
#include "net/central_manager.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

using namespace GameDataManager;
using ProcessButton::SendServerTCP;
using enum wire::Totalpacket_type_battle;

namespace {

// The server compares these checksums of the dice, to see whether both machines show the same board.
int checksum(const player& side) {
  int sum = 0;
  for (const auto& die : side.dice())
    for (const int value : {die->tileindex, die->id, die->stargrade}) sum = (sum * 97 + value) % 1'000'003;
  return sum;
}

int pingSetting(int column, int fallback) {  // values below 1 count as missing
  const int value = readInt(cell(systemDataTemplateID_::pingpong, column)).value_or(0);
  return value < 1 ? fallback : value;
}

}  // namespace

LiveBattle* LiveBattle::running() { return dynamic_cast<LiveBattle*>(BattleMode::current.get()); }

Ref<player> LiveBattle::GetPlayer(std::string_view id) const {
  return my_player_me && my_player_me->userid == id ? my_player_me : my_player_you;
}

bool LiveBattle::isOver() const {
  return stagetype == stage_type::finish || stagetype == stage_type::giveUp || stagetype == stage_type::tolobby;
}

void LiveBattle::open(Node battleScreen, BattleManager::battletype type, int monsterMode) {
  BattleFrame::open(battleScreen, type);
  monstergenerate::instance->Init(monsterMode);
  my_player_me->init(true);
  my_player_you->init(false);
  for (const char* lamp : {"Player/NickName/Connect", "Enemmy/NickName/Connect"}) screen().findOptional(lamp).show();
  bindButtons();
  updateDeckDiceinfo();
}

// Stages

void LiveBattle::begin() {
  const bool first = stagetype == stage_type::readyToStart;
  if (!first || isResumed()) SendServerTCP(pt_gameRestart, "");
  if (first) reportStageDone();
}

void LiveBattle::changestage(stage_type type, std::string_view userid) {
  if (type == stagetype)
    return ProcessButton::sendInBackground(
        wire::PACKETTYPE::PT_ServerLog,
        formatText("[SameType - {0}] {1} | {2}", mode() == Fight::duel ? "pvp" : "Coop", my_player_me->userid,
                   enumNames<stage_type, int(stage_type::reconnect) + 1>[size_t(type)]));
  if (!canEnter(type)) return;
  stagetype = type;
  hasReported = false;
  switch (type) {
    case stage_type::finish:
    case stage_type::giveUp: BattleManager::instance->InitWaveData(); return finish(userid);
    case stage_type::reconnect: StartPowUpNoUse = false; return SendServerTCP(pt_pause, "0");
    case stage_type::normal:
    case stage_type::bosstime:
    case stage_type::startwave:
    case stage_type::bossspawn_prevReaction:
    case stage_type::bossspawn: BattleManager::instance->InitWaveData(); return enterStage(type);
    default: return;
  }
}

void LiveBattle::reportStageDone() {
  hasReported = true;
  sendPendingReport();
}

void LiveBattle::sendPendingReport() {
  if (isFighting() && !isFieldCleared()) hasReported = false;  // after the other player has left, both fields must be clear
  if (!hasReported) return;
  if (stagetype == stage_type::readyToStart) SendServerTCP(readyReport(), "");
  else if (isFighting()) SendServerTCP(pt_checkPartnerAllKill, "");
  else sendStageReport();
}

void LiveBattle::finish(std::string_view quitter) {
  resume();
  reportKills();
  if (screen() && !resultobj) {
    const bool gaveUp = stagetype == stage_type::giveUp;
    if (gaveUp) SoundManager::Play(SoundType::SE_ButtonClick);
    resultobj = openResult(gaveUp, quitter);
    reportDamageMeter();
  }
  reportEnd();
}

// Both players see the same damage meter: the server uses the figures of the machine that reports first.
void LiveBattle::reportDamageMeter() {
  std::string damages;
  for (size_t slot = 0; slot < 5; ++slot)
    for (const bool isme : {true, false}) {
      const auto die = GetPlayerbyBattle(isme)->deck_character[slot];
      if (!die) return;
      for (const int64_t damage : die->totalDamage) damages += std::to_string(damage) + "|";
    }
  SendServerTCP(pt_DamageMeterInfo_Req, damages);
}

void LiveBattle::reportKill(const Monster& monster, int lives) {
  SendServerTCP(mode() == Fight::duel ? killmonster : killmonsterMulti, 0, monster.indexid, monster.rewardsp, lives,
                monster.isBoss() ? 2 : 1, int(monster.isme));
}

void LiveBattle::leave() {
  SendServerTCP(pt_Logout, "");
  abandon();
}

void LiveBattle::closeForReturn() {
  stagetype = stage_type::none;
  endBattle();
  mainScene::closeBattle(ProcessButton::UI_STATE::none);
}

void LiveBattle::abandon() {
  if (!isOver()) GameManager::setUserState(0);
  stagetype = stage_type::none;
  BattleFrame::abandon();
}

// Each tick

void LiveBattle::update() {
  const auto battle = BattleManager::instance;
  if (!battle || current.get() != this || !screen()) return;
  syncClock();
  if (stagetype == stage_type::none || isOver()) return;
  watchConnection();
  if (battle->isPause || stagetype == stage_type::readyToStart) return;
  if (battle->TotalTime > 2 && !std::exchange(settingtimeflag, true)) SendServerTCP(settingtime, std::to_string(mode()));
  if (isFighting() && !hasReported && isFieldCleared()) reportStageDone();
  updateSummonButton(true, "Attack");
  if (isFighting()) battle->WaveTime += Clock::delta();
  updateRunning();
}

void LiveBattle::syncClock() {
  constexpr int interval = 500;  // milliseconds
  const auto battle = BattleManager::instance;
  const bool boss = stagetype == stage_type::bosstime;
  if (isFighting() && battle->WaveCheckTime1 + interval < Clock::steady()) {
    battle->Sync(boss);
    SendServerTCP(pt_MonsterHPCheckSum, 0, checksum(*my_player_me), checksum(*my_player_you));
  }
  if (boss && battle->WaveCheckTime2 + readInt(cell(systemDataTemplateID_::MonsterHPSync, 2)).value_or(0) < Clock::steady())
    SendSyncMonsterHPPacket();
}

// Pings the server. If it stops answering, the battle pauses until the player is connected again. This also runs during
// other pauses; otherwise nobody would notice a lost connection.
void LiveBattle::watchConnection() {
  const auto battle = BattleManager::instance;
  if (GameManager::isReconnecting()) return;
  timeSincePing_ += Clock::tickSeconds;
  if (timeSincePing_ <= float(pingSetting(1, 3))) return;
  timeSincePing_ = 0;
  if (battle->pingCount <= pingSetting(2, 3)) return SendServerTCP(pt_PingCheck, std::to_string(battle->pingCount++));
  reportKills();
  ProcessButton::sendInBackground(
      wire::PACKETTYPE::PT_ServerLog,
      std::string("PingCheck Over ") + (mode() == Fight::duel ? "PvP :" : "Coop :") + FileManager::id);
  ProcessButton::ShowReconnectMessageBox("TCP_TEXT_NETWORKERROR2", false, false);
}

// Tells the server when the game goes to the background and returns. The other player waits a moment, then plays on alone.
// After a long absence the connection may be dead without a sign of it, so a single unanswered ping is enough to reconnect.
void LiveBattle::onBackground(bool away) {
  if (stagetype == stage_type::none || isOver()) return;
  if (!ProcessButton::isConnected(KzNetworkHelper::battle)) {
    if (!away) ProcessButton::ShowReconnectMessageBox("", false, false);
    return;
  }
  if (away) BattleManager::instance->pause();
  SendServerTCP(away ? pt_MakeBackGround : pt_ReturnBackground, away ? "2" : "");
  if (away) return;
  GameManager::isReturning = true;  // the server may need to send a snapshot
  timeSincePing_ = float(pingSetting(1, 3));
  BattleManager::instance->pingCount = pingSetting(2, 3);
}

// Buttons: each one sends a request, and both boards change with the answer

bool LiveBattle::allows(bool, Button button) const {
  return !isOver() && (button != Button::deck_character_levelup || !StartPowUpNoUse);  // no power-ups before a summon
}

bool LiveBattle::isPossiblePowerUp(bool isme, int slot) const {
  return !isTCPReceivePowerUpDataWaiting && BattleFrame::isPossiblePowerUp(isme, slot);
}

bool LiveBattle::summon(player& owner) {
  const bool isPending = std::ranges::find(owner.TileIndexSendTCP, true) != owner.TileIndexSendTCP.end();
  if (!owner.isme || isPending || owner.sp_mysp < owner.sp_button || GetEmptyTileCharacterCount(true) == 0) return false;
  const int tile = chooseTile(owner);
  if (tile < 0) return false;
  StartPowUpNoUse = false;
  payForSummon(owner);
  ObjectPoolManager::instance->getPrefabOverConsole("CombatButton_lv01", screen().find("Attack").world(), 1);
  owner.TileIndexSendTCP[size_t(tile)] = true;
  SendServerTCP(ActionButton, std::to_string(tile));
  start(showPendingSummon(tile));
  return true;
}

// Marks the tile of a new die at once, until the server has answered.
Routine LiveBattle::showPendingSummon(int tile) {
  const Node mark = ProcessButton::GetPrefabsBase("Combat/Coming", getcombattileobj(true, tile));
  co_await Until{[owner = my_player_me, tile] { return !owner || !owner->TileIndexSendTCP[size_t(tile)]; }};
  destroy(mark);
}

bool LiveBattle::powerUp(player& owner, int slot) {
  if (!owner.isme || !isPossiblePowerUp(true, slot)) return false;
  payForPowerUp(owner, slot);
  isTCPReceivePowerUpDataWaiting = true;
  SendServerTCP(PowerUp, 0, slot, owner.deck_character[size_t(slot)]->powUplevel);
  return true;
}

bool LiveBattle::fireSkill(player& owner, int slot) {
  if (!owner.isme || isTCPReceivePowerUpDataWaiting || !owner.isSpecialSkill_FireReady[size_t(slot)]) return false;
  SoundManager::Play(SoundType::Battle_SpecialSkill_KeyDown);
  isTCPReceivePowerUpDataWaiting = true;
  SendServerTCP(FireSpecialSkill, std::to_string(slot));
  return true;
}
