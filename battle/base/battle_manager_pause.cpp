// The battle stands still: while players wait for each other, or while the game is away.
#include "battle/base/battle_manager.h"
#include "engine/clock.h"
#include "wire/battle_messages.h"

void BattleManager::pause(bool on, std::string_view textKey) {
  isPause = on;
  Clock::setScale(on ? 0 : 1);
  SetIndicator(!textKey.empty(), textKey);
}

void BattleManager::AutoPause(float seconds, std::string_view textKey) {
  pause(true, textKey);
  ticksToWait_ = std::max(int(std::lround(seconds * Clock::ticksPerSecond)), 1);
}

// A pause ends before anything has moved: else some things would be a tick ahead of the others.
void BattleManager::waitOn() {
  if (ticksToWait_ > 0 && --ticksToWait_ == 0) pause(false);
}

void BattleManager::stand(std::string_view textKey) {
  ticksToWait_ = 0;  // their end would end this as well
  pause(true, textKey);
}

void BattleManager::goOn() {
  ticksToWait_ = 0;
  const std::string pauses = std::to_string(int(wire::BT_battle::pause)) + ",";  // it ends those to come, too
  std::erase_if(packetlist, [&](const DelayPacket& packet) { return packet.packet.starts_with(pauses); });
  pause(false);
}

// There are some seconds to get ready again.
void BattleManager::onAway(bool away) {
  const bool over = BattleMode::current && BattleMode::current->resultobj;
  if (!away && battle_type == battletype::single && !isPause && !over) AutoPause(3, "BM_TEXT_WAITENEMY");
}
