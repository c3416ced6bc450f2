// Objects that hit monsters on the path: mines, thorns, fields, chains and the dragon. They hit by touch or in a radius.
#pragma once
#include "battle/base/object_pool.h"
#include "battle/enemies/monster.h"
#include "engine/trigger.h"

class CollisionObject : public FieldObject {
 public:
  static constexpr Order order = Order::groundObjects;

  Hit hit;  // the hit that monsters take
  bool isCollision = false, isLife = false, DestroyTweening = false;
  float fDuration = 0, fSpeed = 0, fCheckTime = 0;  // seconds; the speed is in table units
  Vec2 vArrivePosition;                             // in the monster zone
  int iTickTime = 0, rune_addCriDmg = 0;
  int index = 0;  // number on both machines of a live battle; 0: none

  struct Install {
    Hit hit;
    Vec2 from, to;  // in the monster zone
    float duration = 0, speed = 0;
    int tick = 0;          // ms between two hits
    int runeCritical = 0;  // critical bonus from the die's rune
  };
  static Ref<CollisionObject> lay(std::string_view effect, const Install& install);
  static Ref<CollisionObject> find(int index);  // the laid object with this number, or none
  static int countLaid(bool isme);              // by the dice of that side
  static void purify(bool isme);                // everything on that side's path fades out
  static void removeAll();
  void registerAs(std::string_view effect);  // adds it to `laid`
  void FireInstall(const Install& install);  // flies to its place first
  void FireStream(const Install& install);   // appears in its place, without sound or animation
  void init(const Hit& hit);                 // no time limit: its owner ends it
  Routine Destroy_at_TweenAlpha();
  inline static OrderedMap<std::string, std::vector<Node>> laid;  // by template; cleared at the battle's end

  bool isAlive() const override { return isLife; }
  void awake() override;
  void onShow() override;
  void onHide() override;
  void update() override;

 private:
  void arm(const Install& install);
  Routine fly();
  void land();  // puts it in its place, aligned with the path
  static void groupMines();
  inline static bool minesChanged_ = false;
  void hitNearby();
  void explode();
  void onTouch(Node other);
  bool hitsByTouch_ = false, landed_ = false;
};
