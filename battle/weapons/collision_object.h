// Ground objects: mines, thorns, fields, chains and the dragon. They hit by touch or by a radius, each by its kind.
#pragma once
#include "battle/enemies/monster.h"
#include "engine/trigger.h"

class CollisionObject : public Component {
 public:
  static constexpr Order order = Order::groundObjects;

  bool isme = false, isCri = false, isCollision = false, isLife = false, DestroyTweening = false;
  int iDiceID = 0;
  float fDuration = 0, fSpeed = 0, fCheckTime = 0;  // seconds
  Vec2 vStartPosition, vArrivePosition;             // in the monster zone
  int64_t iDamage = 0;
  int iTickTime = 0, RateDamage = 0, TotalRateDamage = 0;
  Color DamageColor;
  int rune_addCriDmg = 0;
  std::string rune_SpriteName = "None";
  int index = 0;  // by which both machines of a live battle know it

  struct Install {
    bool isme = false;
    int diceID = 0;
    Vec2 from, to;  // in the monster zone
    float duration = 0, speed = 0;
    int tick = 0;
    int64_t damage = 0;
    bool isCri = false;
  };
  struct Rune {  // of the die that laid it
    int attack, critical;
    std::string_view sprite;
  };
  static Ref<CollisionObject> lay(std::string_view effect, const Install& install, int rateDamage, const Rune& rune);
  void FireInstall(const Install& install);  // flies there and lies down
  void FireStream(const Install& install);   // lies there already: nothing is seen or heard of its coming
  void init(bool isme, int diceID, int64_t damage, bool isCri, int rateDamage, int totalRateDamage);
  Routine Destroy_at_TweenAlpha();

  void awake() override;
  void onShow() override;
  void update() override;

 private:
  void arm(const Install& install);
  Routine fly();
  void settle();  // where it goes, along the path
  void hit(Monster& monster, Color color);
  void lookAround();
  void explode();
  void touch(Node other);
  bool touches_ = false;
};
