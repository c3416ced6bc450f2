// A pool of effects. Hiding an effect returns it to the pool, which also happens when its animation ends. Monsters and
// projectiles have pools of their own.
#pragma once
#include "core/fields.h"
#include "engine/single.h"

// An object that stays on the field for a while: a monster, or something that a die has laid. Its effects end with it.
struct FieldObject : Component {
  virtual bool isAlive() const = 0;
  void pauseEffects(bool on);  // pauses its tweens and particles, which run in real time

 private:
  bool effectsPaused_ = false;
};

class ObjectPoolManager : public Single<ObjectPoolManager> {
 public:
  // The parents of pooled objects, below the screen's root.
  Node MissilePoolObject, PlayerMonsterPoolObject, EnemyMonsterPoolObject, PoolObject, PoolObjectBack, PoolObjectConsole;

  // Plays an effect at a world position or on another object. At most max play at once (0: no limit): then it reuses the
  // oldest one. isBackPool: the effect is drawn below the dice.
  Node GetPrefab(std::string_view name, Vec2 world, int max = 0, bool isBackPool = false);
  Node GetPrefab(std::string_view name, Node parent, int max = 0);
  Node getPrefabOverConsole(std::string_view name, Vec2 world, int max = 0);  // drawn above the battle's buttons
  void SetActiveCheck(Node object, bool check);                               // false: the pool neither hides nor reuses it
  std::vector<Node> effects() const;                                          // playing and idle ones
  void ClearPool();
  Node missileParent(std::string_view name);  // the parent of all projectiles with that template
  void ChangeParent(Node parent);  // clears the pool and moves the monsters' parents: the idle battle has its own place

  void ready() override;
  void update() override;

 private:
  struct Effect;  // a pooled effect with its particles and tweens
  Node acquire(std::string_view name, Node holder, int max);
  OrderedMap<std::string, std::vector<std::shared_ptr<Effect>>> effects_;
};
