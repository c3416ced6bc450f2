// Ground objects: mines, thorns, fields, chains and the dragon. They hit by touch or by a radius, each by its kind.
#pragma once
#include "battle/base/object_pool.h"
#include "battle/enemies/monster.h"
#include "engine/trigger.h"

class CollisionObject : public FieldObject {
 public:
  static constexpr Order order = Order::groundObjects;

  Hit hit;  // for whom it reaches
  bool isCollision = false, isLife = false, DestroyTweening = false;
  float fDuration = 0, fSpeed = 0, fCheckTime = 0;  // seconds
  Vec2 vArrivePosition;                             // in the monster zone
  int iTickTime = 0, rune_addCriDmg = 0;
  int index = 0;  // by which both machines of a live battle know it

  struct Install {
    Hit hit;
    Vec2 from, to;  // in the monster zone
    float duration = 0, speed = 0;
    int tick = 0;
    int runeCritical = 0;  // of the die that lays it
  };
  static Ref<CollisionObject> lay(std::string_view effect, const Install& install);
  static Ref<CollisionObject> find(int index);  // among those laid
  static int lying(bool isme);                  // how many
  static void purify(bool isme);                // what lies on that side's path fades
  static void removeAll();
  void keepAs(std::string_view effect);      // among those laid
  void FireInstall(const Install& install);  // flies there and lies down
  void FireStream(const Install& install);   // lies there already: nothing is seen or heard of its coming
  void init(const Hit& hit);                 // until its owner ends it
  Routine Destroy_at_TweenAlpha();
  inline static OrderedMap<std::string, std::vector<Node>> laid;  // by template; the battle's end empties it

  bool lives() const override { return isLife; }
  void awake() override;
  void onShow() override;
  void onHide() override;
  void update() override;

 private:
  void arm(const Install& install);
  Routine fly();
  void settle();  // where it goes, along the path
  static void heapMines();
  inline static bool minesChanged_ = false;
  void lookAround();
  void explode();
  void touch(Node other);
  bool touches_ = false, landed_ = false;
};
