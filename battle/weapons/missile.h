// Projectiles: from a die or a guardian to a monster, with the hit of their kind.
#pragma once
#include "battle/enemies/monster.h"
#include "engine/single.h"

class Missile : public Component {
 public:
  static constexpr Order order = Order::projectiles;

  Hit hit;  // for whom it meets
  bool isLife = false, isDeath = false;
  int IndexId = 1, TargetId = 0, missilespeed = 0, rune_addCriDmg = 0;
  int skill1Value = 0, skill2Value = 0, skill3Value = 0, skill4Value = 0;
  int shootCount = 0, LastAttackCount = 0, windSpiritState = 1, MakeHistory = 2;
  bool IsGrardianMissile = false;
  int GrardianMissileId = 0;
  Node targetobj;
  Ref<Monster> targetMon;
  Vec2 vStartPosition;  // world

  void launch(Vec2 from, Node target);  // world
  std::string stream() const;           // modes_live/snapshot_field.cpp
  void update() override;

 private:
  void end();

  // missile_hits.cpp
  void strike();  // by kind
  void afflict();
  void playHit() const;
  void skillHit(Node target, const Hit& hit) const;  // with the flash of its kind
  int roll() const;
  void kill();
  void reap();
  void teleport();
  void burst();
  void narserd();
  void chainLightning();
  void multiChain();
  void swordOfLight();
  void areaStrike();
};

class missilemanager : public Single<missilemanager> {
 public:
  static constexpr Order order = Order::managers;

  Node GetMissilePrefab(int diceId, int index);  // an idle one: 1 normal, 2 special
  Node GetGuardianMissilePrefab(int guardianId);
  const std::vector<Node>& MissilePoolList() const { return missiles_; }
  void disableMissilePool();
  void ClearMissilePool();
  void close();
  std::string stream() const;  // modes_live/snapshot_field.cpp
  void onDestroy() override;

 private:
  Node take(std::string_view prefab, int index, auto fits);
  std::vector<Node> missiles_;
};

// Swords of light fall on a monster, or among all of them: they strike when they have come down.
Routine SpawnLightSword(Ref<Monster> target, Hit hit);
Routine SpawnSpecialLightSword(Hit hit);

void face(Node object, Vec2 way);      // its front, drawn at the left, points where it flies
void showThrown(Node shot, int dice);  // what a die without an element throws: the thing that it shows
