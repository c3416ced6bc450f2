#include "engine/tree.h"
#include "engine/clock.h"
#include "engine/trigger.h"
#include "engine/tween.h"
#include "engine_test.h"

namespace {

std::vector<std::string> steps;

struct Lamp : Component {
  std::string label = "lamp";
  bool breaks = false;
  void awake() override { steps.push_back("awake " + label); }
  void onShow() override { steps.push_back("show " + label); }
  void ready() override { steps.push_back("ready " + label); }
  void update() override {
    if (breaks) throw std::runtime_error("the wick is wet");
    steps.push_back("update " + label);
  }
  void onDestroy() override { steps.push_back("destroy " + label); }
};

struct Smoke : Component {
  static inline Node last;
  void onDestroy() override { last = create("cloud", node().parent()); }
};

struct TreeTest : EngineTest {
  TreeTest() { steps.clear(); }
};

using Steps = std::vector<std::string>;

TEST_F(TreeTest, ComponentMethodsRunInOrder) {
  const Node original = create("Lamp", Tree::prototypes());
  original.add<Lamp>();
  EXPECT_TRUE(steps.empty()) << "components of templates must not run";

  const Node lamp = instantiate(original, root());
  EXPECT_EQ(lamp.name(), "Lamp(Clone)");
  lamp.get<Lamp>()->label = "street lamp";  // set by the creator before the first update
  run(1);
  lamp.hide();
  run(1);
  lamp.show();
  run(1);
  EXPECT_EQ(steps, (Steps{"awake lamp", "show lamp", "ready street lamp", "update street lamp", "show street lamp",
                          "update street lamp"}));
}

TEST_F(TreeTest, DestroyedObjectEmptiesAllHandles) {
  const Node row = create("row");
  const Node lamp = create("lamp", row);
  const Ref<Lamp> component = lamp.add<Lamp>();
  const Node copy = lamp;
  destroy(lamp);
  EXPECT_FALSE(copy);
  EXPECT_FALSE(component);
  EXPECT_EQ(row.childCount(), 0);
  EXPECT_FALSE(row.findOptional("lamp"));
  EXPECT_THROW(component->update(), std::runtime_error);
  copy.show();
  copy.find("flame").place({1, 2});  // has no effect
  run(2);
  const Node next = create("next", row);  // reuses the memory, but the old handle stays empty
  EXPECT_FALSE(copy);
  EXPECT_TRUE(next);
}

TEST_F(TreeTest, ObjectsCreatedDuringDestructionAreDestroyed) {
  const Node house = create("house");
  create("chimney", house).add<Smoke>();
  destroy(house);
  EXPECT_FALSE(Smoke::last);
}

TEST_F(TreeTest, FindsHiddenChildrenByExactPath) {
  const Node grid = create("Scroll View");
  const Node first = create("slot (1)", grid), second = create("slot (1)", grid);
  create("friendly ", first).hide();
  EXPECT_EQ(grid.find("slot (1)"), first);
  EXPECT_TRUE(grid.find("slot (1)/friendly "));
  EXPECT_TRUE(errors.empty());
  EXPECT_FALSE(grid.find("slot (1)/friendly"));
  EXPECT_FALSE(grid.find("slot (1)/friendly"));
  EXPECT_EQ(errors.size(), 1u);
  destroy(first);
  EXPECT_EQ(grid.find("slot (1)"), second);
  second.rename("Lamp");
  EXPECT_EQ(grid.find("Lamp"), second);
}

TEST_F(TreeTest, ComponentErrorDoesNotStopOthers) {
  create("a").add<Lamp>()->breaks = true;
  create("b").add<Lamp>()->label = "b";
  run(1);
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_EQ(steps.back(), "update b");
}

TEST_F(TreeTest, ConvertsLocalAndWorldPositions) {
  const Node board = create("board");
  board.place({100, 50});
  board.scaleTo({2, -2});
  const Node die = create("die", board);
  die.place({10, 20});
  EXPECT_EQ(die.world(), (Vec2{120 / 640.f, 10 / 640.f}));
  die.moveTo(root(), Node::Keep::pose);
  EXPECT_EQ(die.position(), (Vec2{120, 10}));
  EXPECT_EQ(die.scale(), (Vec2{2, -2}));
  die.placeWorld({0, 1});
  EXPECT_EQ(die.position(), (Vec2{0, 640}));
}

TEST_F(TreeTest, TweensDisableThemselvesAndReportEnd) {
  const Node window = create("window");
  const auto tween = window.add<TweenScale>();
  tween->from = {0, 0};
  tween->duration = 0.5f;
  int ends = 0;
  tween->onEnd([&] { ++ends; });
  Clock::setScale(0);  // windows must open even while the game is paused
  run(31);
  EXPECT_EQ(window.scale(), (Vec2{1, 1}));
  EXPECT_FALSE(tween->enabled());
  tween->reset();
  tween->reverse();  // already back at the start
  run(1);
  EXPECT_EQ(ends, 2);
  tween->onEnd([&] { destroy(window); });
  tween->restart();
  run(31);
  EXPECT_FALSE(window);
}

TEST_F(TreeTest, GrowingShakeEndsAbruptly) {
  const Node box = create("box");
  const auto shake = box.add<TweenShake>();
  shake->power = TweenShake::Power::grows;
  std::array<float, 3> hardest{};  // the largest offset in each third of the second
  for (int tick = 0; tick < 60; ++tick) {
    run(1);
    float& largest = hardest[size_t(tick / 20)];
    largest = std::max(largest, distance(box.displayPosition(), box.world()) * unitsPerWorld);
  }
  EXPECT_LT(hardest[0] * 2, hardest[1]);
  EXPECT_GT(hardest[2], shake->strength * 0.9f);
  EXPECT_EQ(box.displayPosition(), box.world());
}

TEST_F(TreeTest, TriggersReportEachEntryOnce) {
  const Node weapon = create("weapon"), monster = create("monster");
  const auto blade = weapon.add<Trigger>();
  blade->size = {100, 4};
  blade->meets = "Monster";
  int hits = 0;
  blade->onEnter = [&](Trigger&) { ++hits; };
  const auto body = monster.add<Trigger>();
  body->tag = "Monster";
  monster.place({0, 40});
  run(2);
  EXPECT_EQ(hits, 0);
  weapon.rotate(90);
  run(3);
  EXPECT_EQ(hits, 1);
  weapon.hide();
  weapon.show();  // as when the object pool reuses it
  run(1);
  EXPECT_EQ(hits, 2);
}

}  // namespace
