// Battle objects that are used again: effects, projectiles, monsters and ground objects. They are borrowed: whoever took
// one ends its use by hiding it or marking it dead. An effect also ends by itself when its animation has.
#pragma once
#include "core/fields.h"
#include "engine/single.h"

class Monster;

class ObjectPoolManager : public Single<ObjectPoolManager> {
 public:
  // Where pooled objects hang, below the screen's root.
  Node MissilePoolObject, PlayerMonsterPoolObject, EnemyMonsterPoolObject, PoolObject, PoolObjectBack, PoolObjectConsole;
  std::vector<Ref<Monster>> playerMonsterList, enemyMonsterList;  // those that live, in order of spawning
  OrderedMap<std::string, std::vector<Node>> SubMissilePoolDict;  // ground objects by template

  // An effect at a place of the world, or upon another object. With max above 0, the oldest serves once so many live.
  Node GetPrefab(std::string_view name, Vec2 world, int max = 0, bool isBackPool = false);
  Node GetPrefab(std::string_view name, Node parent, int max = 0);
  Node GetPrefabOverConsole(std::string_view name, Vec2 world, int max = 0);  // and its buttons
  void SetActiveCheck(Node object, bool check);                               // false: it is neither swept nor used again
  void ClearPool();
  void ChangeParent(Node parent);  // the monsters' pools, for the idle battle

  Node GetMissilePrefab(int diceId, int index);  // 1 normal, 2 special
  Node GetGuardianMissilePrefab(int guardianId);
  void ClearMissilePool(bool isAbsolute);
  void disableMissilePool();
  const std::vector<Node>& MissilePoolList() const { return missiles_; }

  Ref<Monster> GetMonsterPrefab(bool isMe);
  const std::vector<Ref<Monster>>& monsterPool(bool isMe) const { return isMe ? myMonsters_ : theirMonsters_; }
  void AddMonsterList(bool isMe, Ref<Monster> monster);
  void DeleteMonsterList(bool isMe, Ref<Monster> monster);
  void disableMonsterPool(bool isMe);
  void ClearMonsterPool();

  void keepLaid(std::string_view name, Node object);  // among the ground objects
  Node findSubMissile(int index) const;
  std::string SubMissileStream() const;
  void SetPauseMonsterTween(bool pause);
  void SetPauseSubMissileTween(bool pause);

  void ready() override;
  void update() override;

 private:
  struct Effect;  // one pooled effect and what is watched of it
  Node take(std::string_view name, Node holder, int max);
  Node takeMissile(std::string_view prefab, int index, auto fits);
  std::vector<Node> missiles_;
  std::vector<Ref<Monster>> myMonsters_, theirMonsters_;
  OrderedMap<std::string, std::vector<std::shared_ptr<Effect>>> effects_;
};
