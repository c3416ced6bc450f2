// Effects that are used again. They are borrowed: whoever took one ends its use by hiding it, and each also ends by itself
// when its animation has. Monsters, projectiles and what dice lay have pools of their own, with those who bring them.
#pragma once
#include "core/fields.h"
#include "engine/single.h"

// What stands on the field for a while: monsters, and what dice lay. Effects upon it play until its end.
struct FieldObject : Component {
  virtual bool lives() const = 0;
  void keepStill(bool on);  // tweens and particles below it, which go by real time

 private:
  bool still_ = false;
};

class ObjectPoolManager : public Single<ObjectPoolManager> {
 public:
  // Where pooled objects hang, below the screen's root.
  Node MissilePoolObject, PlayerMonsterPoolObject, EnemyMonsterPoolObject, PoolObject, PoolObjectBack, PoolObjectConsole;

  // An effect at a place of the world, or upon another object. With max above 0, the oldest serves once so many live.
  Node GetPrefab(std::string_view name, Vec2 world, int max = 0, bool isBackPool = false);
  Node GetPrefab(std::string_view name, Node parent, int max = 0);
  Node GetPrefabOverConsole(std::string_view name, Vec2 world, int max = 0);  // and its buttons
  void SetActiveCheck(Node object, bool check);                               // false: it is neither swept nor used again
  std::vector<Node> effects() const;                                          // those that play, and those that rest
  void ClearPool();
  Node shotsNamed(std::string_view name);  // where projectiles of one template hang
  void ChangeParent(Node parent);          // the monsters' pools, for the idle battle

  void ready() override;
  void update() override;

 private:
  struct Effect;  // one pooled effect and what is watched of it
  Node take(std::string_view name, Node holder, int max);
  OrderedMap<std::string, std::vector<std::shared_ptr<Effect>>> effects_;
};
