// The pool of monsters, and how they leave the field.
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "core/sound_manager.h"
#include "ui/loaders.h"

Ref<Monster> monstergenerate::GetMonsterPrefab(bool isme) {
  auto& pool = isme ? myPool_ : theirPool_;
  for (const auto& monster : pool)
    if (monster && !monster->isfield && monster->hp <= 0 && !monster.node().shown()) {
      monster.node().requeueUpdates();
      return monster;
    }
  const auto pools = ObjectPoolManager::instance;
  const Node holder = isme ? pools->PlayerMonsterPoolObject : pools->EnemyMonsterPoolObject;
  const auto battle = BattleManager::instance;
  const Node zone = battle ? battle->battleObj.findOptional(isme ? "Player/MonsterZone" : "Enemmy/MonsterZone") : Node();
  if (zone) holder.placeWorld(zone.world());
  const Node object = ProcessButton::GetPrefabsBase("Dice/monster", holder);
  const auto monster = object.get<Monster>();
  if (monster) pool.push_back(monster);
  return monster;
}

void monstergenerate::AddMonsterList(bool isme, Ref<Monster> monster) {
  (isme ? playerMonsterList : enemyMonsterList).push_back(monster);
}
void monstergenerate::DeleteMonsterList(bool isme, Ref<Monster> monster) {
  std::erase(isme ? playerMonsterList : enemyMonsterList, monster);
}

void monstergenerate::disableMonsterPool(bool isme) {
  for (const auto& monster : monsterPool(isme))
    if (monster && monster.node().shown()) remove(*monster, true);
}

void monstergenerate::ClearMonsterPool() {
  for (auto* pool : {&myPool_, &theirPool_})
    for (const auto& monster : std::exchange(*pool, {})) destroy(monster.node());
  playerMonsterList.clear();
  enemyMonsterList.clear();
}

void monstergenerate::onDestroy() {
  ClearMonsterPool();  // monsters hang below the screen's root, which outlives a battle
  Single::onDestroy();
}

void monstergenerate::destroymonster(bool isme, Node object, int heartBreak) {
  const auto monster = object.get<Monster>();
  if (!monster || !BattleMode::current) return;
  if (isme) {
    const bool idle = BattleManager::instance->battle_type == BattleManager::battletype::Idle;
    if (!monster->isBoss() && !idle) SoundManager::Play(SoundType::Battle_Minion_Die);
    if (monster->isBoss()) SoundManager::Play(monster->id() + 202);
  }
  BattleMode::current->onMonsterGone(*monster, heartBreak);
}

void monstergenerate::remove(Monster& monster, bool isForced) {
  monster.DestroyMonster(isForced);
  monster.hp = 0;  // only monsters without HP can be reused
  monster.node().hide();
}

void monstergenerate::remove(bool isme, int indexid, bool killed, bool includeBosses) {
  for (const auto& monster : std::vector(monsterPool(isme))) {
    if (!monster || !monster.node().shown() || monster->indexid != indexid || (monster->isBoss() && !includeBosses))
      continue;
    if (killed) monster->fall();
    remove(*monster);
  }
}
