// Projectiles fly from a die or a guardian to a monster and hit it.
#pragma once
#include "battle/enemies/monster.h"
#include "engine/single.h"

class Missile : public Component {
 public:
  static constexpr Order order = Order::projectiles;

  Hit hit;  // the hit that the target takes
  bool isLife = false, isDeath = false;
  int IndexId = 1, TargetId = 0, missilespeed = 0;
  int rune_addCriDmg = 0;  // critical chance from the rune; only passed on in snapshots
  int skill1Value = 0, skill2Value = 0, skill3Value = 0, skill4Value = 0;
  int shootCount = 0, LastAttackCount = 0, windSpiritState = 1;
  int MakeHistory = 2;  // 1: a special projectile, 2: a normal one; only passed on in snapshots
  bool IsGrardianMissile = false;
  int GrardianMissileId = 0;
  Node targetobj;
  Ref<Monster> targetMon;
  Vec2 vStartPosition;  // in world units

  void launch(Vec2 from, Node target);  // from a world position
  std::string stream() const;           // modes_live/snapshot_field.cpp
  void update() override;

 private:
  void end();

  // missile_hits.cpp
  void strike();  // the effect depends on the die's kind
  void applySideEffect();
  void playHitSound() const;
  void hitWithEffect(Node target, const Hit& hit) const;  // also plays the hit effect of the die's kind
  int roll() const;
  void kill();
  void reap();
  void teleport();
  void burst();
  void narserd();
  void hitWithLightning();
  void hitWithChainLightning();
  void hitWithSword();
  void hitArea();
};

class missilemanager : public Single<missilemanager> {
 public:
  static constexpr Order order = Order::managers;

  Node GetMissilePrefab(int diceId, int index);  // an idle one; index 1: normal, 2: special
  Node GetGuardianMissilePrefab(int guardianId);
  const std::vector<Node>& MissilePoolList() const { return missiles_; }
  void disableMissilePool();
  void ClearMissilePool();
  void close();
  std::string stream() const;  // modes_live/snapshot_field.cpp
  void onDestroy() override;

 private:
  Node acquire(std::string_view prefab, int index, auto matches);
  std::vector<Node> missiles_;
};

// A sword of light falls on a given monster, or on a random one and all around it. It does its damage when it lands.
Routine SpawnLightSword(Ref<Monster> target, Hit hit);
Routine SpawnSpecialLightSword(Hit hit);

void face(Node object, Vec2 direction);  // turns a projectile in its flight direction; its front is drawn on the left
void showEmblem(Node shot, int dice);    // some dice throw their emblem: shows it as the projectile
