// Two machines play one battle: who is ahead waits, who is behind hurries, and the monsters' lives are compared.
#include "battle/board/player.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "core/util.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "net/messages.h"
#include "ui/message_box.h"
#include "ui/requests.h"

using namespace GameDataManager;
using wire::Totalpacket_type_battle;

namespace {

// How many times faster than the clock a side catches up.
float hurry() {
  const int factor = readInt(cell(systemDataTemplateID_::MaxDamage, 2)).value_or(2);
  return float(factor < 1 ? 2 : factor);
}

void ahead(const GameManager::Message& message) { BattleManager::instance->SetTImeSync(message.data); }
void monsters(const GameManager::Message& message) { BattleManager::instance->SetMonsterHPSync(message.data); }
void behind(const GameManager::Message& message) {
  const auto battle = BattleManager::instance;
  message.user == FileManager::id ? battle->SetTImeSync_speed(message.data) : battle->noticeEnemyspeed(message.data);
}

using GameManager::BT_battle;
const GameManager::Messages messages{{BT_battle::streamdataTotalTime, ahead},
                                     {BT_battle::streamdataTotalTime_Speed, behind},
                                     {BT_battle::streamMonstersHPData, monsters}};

}  // namespace

void BattleManager::Sync(bool isBoss) {
  ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_sync,
                               formatText("{0}*{1}*{2}", initwaveCount, WaveTime, int(isBoss)));
  WaveCheckTime1 = Clock::steady();
}

void BattleManager::InitWaveData() {
  ResetSpeed();
  WaveTime = 0;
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
  makespeed_ = start(MakeSpeed(time));
}

void BattleManager::noticeEnemyspeed(std::string_view seconds) {
  if (const float time = parseFloat(seconds); time != 0 && !isPause) enemyspeed_ = start(EnemyMultiSpeed(time));
}

void BattleManager::ResetSpeed() {
  makespeed_.stop();
  Clock::setScale(1);
}

Routine BattleManager::MakeSpeed(float seconds) {
  if (seconds <= 0) co_return;
  const float factor = hurry();
  if (cell(systemDataTemplateID_::MaxDamage, 3) == "1")
    ProcessButton::SimpleMessageBox("Catching up...", "", "", false, true);
  Clock::setScale(factor);
  co_await RealSeconds(seconds / (factor * 0.5f));
  Clock::setScale(1);
}

Routine BattleManager::EnemyMultiSpeed(float seconds) {
  if (seconds > 0) co_await RealSeconds(seconds / (hurry() * 0.5f));
}

// A lamp beside each name: red for at least a second when that side's connection is bad.
void BattleManager::showConnections() {
  const auto lamp = [this](const char* path, bool bad, float& redSince) {
    if (TotalTime <= redSince + 1) return;
    if (bad) redSince = TotalTime;
    battleObj.color(path, bad ? Color{255, 0, 20} : Color{0, 255, 10});
  };
  lamp("Player/NickName/Connect", pingCount >= 2 || makespeed_.running(), myRedTime_);
  lamp("Enemmy/NickName/Connect", isSoloPlaying || enemyServerPing >= 4 || enemyspeed_.running(), enemyRedTime_);
}

void BattleManager::SendSyncMonsterHPPacket() {
  const std::string text = StreamMonstersHP();
  if (text.ends_with('%')) return;  // there is no monster
  ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_StreamMonstersHPData, 0, text,
                               std::string(cell(systemDataTemplateID_::MonsterHPSync, 1)));
  WaveCheckTime2 = Clock::steady();
}

void BattleManager::SetMonsterHPSync(std::string_view text) {
  if (text.empty()) return;
  const auto parts = split(text, '%');
  if (parts.size() < 4) throw std::runtime_error("the monsters' lives lack a part: " + std::string(text));
  start(DelayMonsterHPSync(std::string(parts[3])));
}

// What is mine here is the opponent's there. The message is a little old: it never gives a monster its life back.
Routine BattleManager::DelayMonsterHPSync(std::string text) {
  co_await NextTick();
  for (const auto entry : split(text, '^')) {
    const auto fields = split(entry, '&');
    if (fields.size() < 3 || fields[0].empty()) continue;
    const int64_t hp = parseLong(fields[2]);
    const auto monster = monstergenerate::instance->FindMonsterByID(!parseBool(fields[1]), parseInt(fields[0]));
    if (!monster) continue;
    if (hp < 1) monster->DestroyMonster(true);
    else monster->hp = std::min(hp, monster->hp);
  }
}

std::string BattleManager::StreamMonstersHP() const {
  return toText(WaveTime) + "%" + monstergenerate::instance->streams_Hp();
}
