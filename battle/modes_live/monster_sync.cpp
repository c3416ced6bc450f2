// During a boss fight, both machines report the HP of all monsters. The server sends corrections if they differ.
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "core/game_data.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "ui/requests.h"

using namespace GameDataManager;

namespace {

// The sender's own monsters are the opponent's here. The message is slightly old, so it must never raise a monster's HP.
Routine DelayMonsterHPSync(std::string text) {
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

void SetMonsterHPSync(const GameManager::Message& message) {
  if (message.data.empty()) return;
  const auto parts = split(message.data, '%');
  if (parts.size() < 4)
    throw std::runtime_error("a message with the monsters' HP lacks a part: " + std::string(message.data));
  BattleManager::instance->start(DelayMonsterHPSync(std::string(parts[3])));
}

const GameManager::MessagesOnlyAtOnce messages{{GameManager::BT_battle::streamMonstersHPData, SetMonsterHPSync}};

}  // namespace

void LiveBattle::SendSyncMonsterHPPacket() {
  const auto battle = BattleManager::instance;
  const std::string monsters = monstergenerate::instance->streams_Hp();
  if (monsters.empty()) return;
  ProcessButton::SendServerTCP(Report::pt_StreamMonstersHPData, 0, toText(battle->WaveTime) + "%" + monsters,
                               std::string(cell(systemDataTemplateID_::MonsterHPSync, 1)));
  battle->WaveCheckTime2 = Clock::steady();
}
