// Pauses the battle while players wait for each other, and after the game was in the background.
#include "battle/base/battle_manager.h"
#include "engine/clock.h"
#include "wire/battle_messages.h"

void BattleManager::setPaused(bool on, std::string_view textKey) {
  isPause = on;
  Clock::setScale(on ? 0 : 1);
  SetIndicator(!textKey.empty(), textKey);
}

void BattleManager::AutoPause(float seconds, std::string_view textKey) {
  setPaused(true, textKey);
  pauseTicksLeft_ = std::max(int(std::lround(seconds * Clock::ticksPerSecond)), 1);
}

// Runs before dice and monsters in each tick. If a pause ended later in a tick, some objects would be a tick ahead.
void BattleManager::updatePause() {
  if (pauseTicksLeft_ > 0 && --pauseTicksLeft_ == 0) setPaused(false);
}

void BattleManager::pause(std::string_view textKey) {
  pauseTicksLeft_ = 0;  // otherwise a timed pause would end this one too early
  setPaused(true, textKey);
}

void BattleManager::resume() {
  pauseTicksLeft_ = 0;
  const std::string pauses = std::to_string(int(wire::BT_battle::pause)) + ",";  // also drops pauses that are still queued
  std::erase_if(packetlist, [&](const DelayPacket& packet) { return packet.packet.starts_with(pauses); });
  setPaused(false);
}

// Gives the player three seconds to get ready after returning to the game.
void BattleManager::onBackground(bool away) {
  const bool over = BattleMode::current && BattleMode::current->resultobj;
  if (!away && battle_type == battletype::single && !isPause && !over) AutoPause(3, "BM_TEXT_WAITENEMY");
}
