// Monsters that fall, and those that get through.
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "core/sound_manager.h"

void monstergenerate::destroymonster(bool isme, Node object, int heartBreak) {
  const auto monster = object.get<Monster>();
  if (!monster || !BattleMode::current) return;
  if (isme) {
    const bool idle = BattleManager::instance->battle_type == BattleManager::battletype::Idle;
    if (!monster->isBoss() && !idle) SoundManager::Play(SoundType::Battle_Minion_Die);
    if (monster->isBoss()) SoundManager::Play(monster->id() + 202);
  }
  BattleMode::current->monsterGone(*monster, heartBreak);
}

void monstergenerate::remove(Monster& monster) {
  monster.DestroyMonster(false);
  monster.hp = 0;  // one that got through is free for the next spawn as well
  monster.node().hide();
}

void monstergenerate::remove(bool isme, int indexid, bool killed, bool bossesToo) {
  for (const auto& monster : std::vector(ObjectPoolManager::instance->monsterPool(isme))) {
    if (!monster || !monster.node().shown() || monster->indexid != indexid || (monster->isBoss() && !bossesToo)) continue;
    if (killed) monster->fall();
    remove(*monster);
  }
}
