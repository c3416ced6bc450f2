// Projectiles: from a die or a guardian to a monster, with the hit of their kind.
#pragma once
#include "battle/board/character.h"
#include "battle/enemies/monster.h"
#include "engine/single.h"

class Guardian;

class Missile : public Component {
 public:
  static constexpr Order order = Order::projectiles;

  bool isme = false, isLife = false, isCri = false, isDeath = false;
  int diceId = 0, IndexId = 1, tileindex = 0, TargetId = 0;
  int64_t damage = 0;
  Color DamageColor;
  int RateDamage = 0, TotalRateDamage = 0, missilespeed = 0;
  std::string rune_SpriteName = "None";
  int rune_addCriDmg = 0;
  int skill1Value = 0, skill2Value = 0, skill3Value = 0, skill4Value = 0;
  int shootCount = 0, LastAttackCount = 0, windSpiritState = 1, MakeHistory = 2;
  bool IsGrardianMissile = false;
  int GrardianMissileId = 0;
  Node targetobj;
  Ref<Monster> targetMon;
  Vec2 vStartPosition;  // world

  std::vector<Ref<Monster>> FindMonsterInRange(float range) const;
  void launch(Vec2 from, Node target);  // world
  std::string stream() const;           // modes_live/snapshot_field.cpp
  void update() override;

 private:
  void end();

  // missile_hits.cpp
  void hit();  // by kind
  void afflict();
  void playHit() const;
  void skillHit(Node target, int64_t value, Color color);
  void plainHit(Node target, int64_t value, Color color);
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

  struct Shot {
    int64_t damage = 0;
    bool isCri = false, isDeath = false;
    std::array<int, 4> skills{};
    int addCriDmg = 0;
    std::string_view rune = "None";
    int spread = 0;  // of several shots at once: each starts elsewhere around the die
  };
  void fireMissile(Character& from, Node target, const Shot& shot);
  void GuardianFireMissile(Guardian& from, Node target, int64_t damage, bool isCri);
  void close();
  std::string stream() const;
};

void face(Node object, Vec2 way);      // its front, drawn at the left, points where it flies
void showThrown(Node shot, int dice);  // what a die without an element throws: the thing that it shows
