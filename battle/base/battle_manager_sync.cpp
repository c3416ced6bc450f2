// Synchronises the battle clocks of both machines: the server lets the one that is ahead pause, or the other one run faster.
#include "battle/base/battle_manager.h"
#include "core/game_data.h"
#include "core/signed_in.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "net/messages.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using namespace GameDataManager;
using wire::Totalpacket_type_battle;

namespace {

// Returns how many times faster a machine runs while it catches up. The tables have this number beside the maximum damage.
float catchUpFactor() {
  const int factor = readInt(cell(systemDataTemplateID_::MaxDamage, 2)).value_or(2);
  return float(factor < 1 ? 2 : factor);
}

void onAhead(const GameManager::Message& message) { BattleManager::instance->SetTImeSync(message.data); }
void onBehind(const GameManager::Message& message) {
  const auto battle = BattleManager::instance;
  message.user == FileManager::id ? battle->SetTImeSync_speed(message.data) : battle->noticeEnemyspeed(message.data);
}

using GameManager::BT_battle;
const GameManager::MessagesOnlyAtOnce messages{{BT_battle::streamdataTotalTime, onAhead},
                                               {BT_battle::streamdataTotalTime_Speed, onBehind}};

}  // namespace

void BattleManager::Sync(bool isBoss) {
  ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_sync,
                               formatText("{0}*{1}*{2}", initwaveCount, WaveTime, int(isBoss)));
  WaveCheckTime1 = Clock::steady();
}

void BattleManager::InitWaveData() {
  ResetSpeed();
  WaveTime = messageDelay_;
  ++initwaveCount;
  WaveCheckTime1 = WaveCheckTime2 = Clock::steady();
}

void BattleManager::SetTImeSync(std::string_view seconds) {
  if (const float time = parseFloat(seconds); time > 0 && !isPause) AutoPause(time, "BM_TEXT_WAITENEMY");
}

void BattleManager::SetTImeSync_speed(std::string_view seconds) {
  const float time = parseFloat(seconds);
  if (time == 0 || isPause) return;
  ResetSpeed();
  catchUp_ = start(MakeSpeed(time));
}

void BattleManager::noticeEnemyspeed(std::string_view seconds) {
  if (const float time = parseFloat(seconds); time != 0 && !isPause) enemyCatchUp_ = start(EnemyMultiSpeed(time));
}

void BattleManager::ResetSpeed() {
  catchUp_.stop();
  if (!isPause) Clock::setScale(1);
}

Routine BattleManager::MakeSpeed(float seconds) {
  if (seconds <= 0) co_return;
  const float factor = catchUpFactor();
  if (cell(systemDataTemplateID_::MaxDamage, 3) == "1") ProcessButton::SimpleMessageBox("동기화 중...");
  Clock::setScale(factor);
  co_await RealSeconds(seconds / (factor * 0.5f));
  Clock::setScale(1);
}

Routine BattleManager::EnemyMultiSpeed(float seconds) {
  if (seconds > 0) co_await RealSeconds(seconds / (catchUpFactor() * 0.5f));
}

// Colours the lamp beside each name: red for at least a second when that side's connection is bad.
void BattleManager::showConnections() {
  const auto lamp = [this](const char* path, bool bad, float& redSince) {
    if (TotalTime <= redSince + 1) return;
    if (bad) redSince = TotalTime;
    battleObj.color(path, bad ? Color{255, 0, 20} : Color{0, 255, 10});
  };
  lamp("Player/NickName/Connect", pingCount >= 2 || catchUp_.running(), myRedTime_);
  lamp("Enemmy/NickName/Connect", isSoloPlaying || enemyServerPing >= 4 || enemyCatchUp_.running(), enemyRedTime_);
}
