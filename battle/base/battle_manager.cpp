#include "battle/base/battle_manager.h"

#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/touch.h"
#include "net/central_manager.h"

namespace {
const Registered<BattleManager> registered("BattleManager");
}

bool isRune(std::string_view name) { return name == redRune || name == blueRune || name == yellowRune; }

// Live battles use their own time: it is the same on both machines, and it stops while one waits for the other.
int64_t BattleManager::now() {
  return instance && instance->isLive() ? std::llround(double(instance->TotalTime) * 1000) : Clock::steady();
}

bool BattleManager::isOnHold() const { return isPause || (BattleMode::current && BattleMode::current->isPausedByLesson()); }
bool BattleManager::isLive() const { return BattleMode::current && BattleMode::current->isLive(); }

Ref<Side> BattleManager::side(bool isme) const {
  return BattleMode::current ? BattleMode::current->side(isme) : Ref<Side>();
}

Node BattleManager::getcombattileobj(bool isme, int index) const {
  return BattleMode::current && battle_type != battletype::Idle ? BattleMode::current->getcombattileobj(isme, index)
                                                                : Node();
}

void BattleManager::update() {
  updatePause();
  if (isOnHold()) return;
  TotalTime += Clock::delta();
  replay(TotalTime);
  if (SpecialSkillDragOnChaseObject)
    SpecialSkillDragOnChaseObject.placeWorld(Touch::firstFinger().value_or(Vec2()) / unitsPerWorld);
  if (battle_type == battletype::pvp || battle_type == battletype::coop) showConnections();
}

// Takes out all due messages first, because handling one may add others to the list.
void BattleManager::replay(float until) {
  std::vector<DelayPacket> due;
  std::erase_if(packetlist, [&](const DelayPacket& packet) {
    if (packet.actiontime >= until) return false;
    due.push_back(packet);
    return true;
  });
  for (const DelayPacket& packet : due) {
    messageDelay_ = packet.actiontime > 0 ? std::max(TotalTime - packet.actiontime, 0.f) : 0;
    GameManager::ReceiveDataTCP(packet.packet);
  }
  messageDelay_ = 0;
}

void BattleManager::release() {
  stopRoutines();
  packetlist.clear();
  resume();  // also ends a pause; otherwise the game's clock would stay stopped after the battle
  SoundManager::ClearAudioClipPool();
}
