#include "engine/button.h"
#include "engine/grid.h"
#include "engine/loop.h"
#include "engine/scroll_view.h"
#include "engine/sprite.h"
#include "engine/text_input.h"
#include "engine/widget.h"

#include <gtest/gtest.h>

namespace {

struct TouchTest : testing::Test {
  std::vector<std::string> events;
  void TearDown() override { Loop::reset(); }

  Ref<Button> button(std::string name, Node parent = root(), Vec2 at = {}, Vec2 size = {100, 60}) {
    const Node node = create(name, parent);
    node.place(at);
    const auto button = node.add<Button>();
    button->size = size;
    button->onPress = [this, name](bool down) { events.push_back(name + (down ? " down" : " up")); };
    button->clicks.add([this, name] { events.push_back(name); });
    return button;
  }
  void tick(int count = 1) {
    while (count--) Loop::tick();
  }
  void tap(Vec2 at, int pause = 20) {
    Touch::down(1, at);
    tick();
    Touch::up(1);
    tick(1 + pause);
  }
  void swipe(Vec2 from, Vec2 to, int steps = 10) {
    Touch::down(1, from);
    for (int i = 1; i <= steps; ++i) {
      Touch::move(1, mix(from, to, float(i) / float(steps)));
      tick();
    }
    Touch::up(1);
    tick();
  }
};

using Events = std::vector<std::string>;

TEST_F(TouchTest, TouchesUseVisiblePosition) {
  const Node board = create("board");
  board.place({0, 100});
  const auto die = button("die", board, {50, 0}, {20, 20});
  die->moves = true;
  board.showUpsideDown(Vec2{0, 0});
  EXPECT_EQ(die.node().displayPosition() * unitsPerWorld, (Vec2{-50, -100}));
  swipe({-50, -100}, {-90, -130});  // the finger drags the die
  EXPECT_EQ(die.node().displayPosition() * unitsPerWorld, (Vec2{-90, -130}));
  EXPECT_EQ(die.node().position(), (Vec2{90, 30}));
  const Node star = create("star", die.node());
  star.place({0, 10});
  die.node().keepUpright();
  EXPECT_EQ(star.displayPosition() * unitsPerWorld, (Vec2{-90, -120}));  // still above the die on the screen
}

TEST_F(TouchTest, TopmostAreaReceivesTouches) {
  button("below");
  const auto above = button("above");
  tap({10, 10});
  EXPECT_EQ(events, (Events{"above down", "above up", "above"}));
  above->passes = true;  // lets touches through to the button below
  events.clear();
  tap({10, 10});
  EXPECT_EQ(events, (Events{"above down", "below down", "above up", "below up", "above", "below"}));
  above.node().parent().find("below").setLayer(5);
  events.clear();
  tap({10, 10});
  EXPECT_EQ(events, (Events{"below down", "below up", "below"}));
}

TEST_F(TouchTest, TouchBesideSmallButtonCounts) {
  create("page").add<TouchArea>()->size = {700, 700};  // does nothing
  const auto small = button("small", root(), {}, {40, 40});
  button("large", root(), {100, 0}, {100, 100});
  const auto expectClick = [&](Vec2 at, Events clicked, const char* why) {
    events.clear();
    tap(at);
    std::erase_if(events, [](const std::string& event) { return event.find(' ') != event.npos; });
    EXPECT_EQ(events, clicked) << why;
  };
  expectClick({-30, 30}, {"small"}, "a fingertip is larger than the button");
  expectClick({-45, 0}, {}, "too far away");
  expectClick({52, 0}, {"large"}, "a button must not take a touch away from its neighbour");
  expectClick({100, 55}, {}, "a large button must be hit");

  const auto window = button("window", root(), {}, {300, 300});
  window->clicks.add([&] { window.node().hide(); });
  tap({-30, 30}, 5);
  expectClick({-30, 30}, {}, "the second tap of a double tap was meant for the window that has closed");

  const auto other = button("other", root(), {-60, 0}, {40, 40});
  expectClick({-33, 0}, {"other"}, "the nearest button was meant");
  other->guard = TouchArea::TapGuard::anywhere;
  tick(40);
  expectClick({-33, 0}, {"small"}, "a button that spends something must be hit");
  tick(40);
  expectClick({-60, 0}, {"other"}, "the button was hit");
  expectClick({-33, 0}, {"small"}, "a button that spends something must be hit, also after its first click");
  button("cover", root(), {}, {45, 45})->clicks.clear();
  expectClick({0, 30}, {}, "the button is covered");
  small.node().toFront();
  const auto card = button("card", root(), {}, {300, 300});
  small.node().toFront();
  expectClick({0, 30}, {"card"}, "only the card must react, not the small button on it");
  card.node().hide();
  small.node().hide();
  expectClick({0, 30}, {}, "the button is hidden");
}

TEST_F(TouchTest, SwipeBesideSmallButtonScrolls) {
  const Node list = create("list");
  list.add<Panel>()->size = {400, 300};
  list.add<TouchArea>()->size = {400, 1000};
  const auto view = list.add<ScrollView>();
  view->extent = {-200, -500, 400, 1000};
  view->jumpTo(0.5f);
  const float start = view->offset().y;
  button("small", root(), {}, {40, 40});
  swipe({30, 0}, {30, 100}, 2);
  EXPECT_GT(view->offset().y, start + 90);
  tap({30, 0});
  EXPECT_EQ(std::ranges::count(events, "small"), 0) << "the tap was meant to stop the list";
}

TEST_F(TouchTest, ClickCanDestroyItsButton) {
  const auto close = button("close");
  close->clicks.add([&] {
    destroy(close.node());
    events.push_back("closed");
  });
  close->clicks.add([&] { events.push_back("and the rest of the list"); });
  tap({});
  EXPECT_EQ(events.back(), "and the rest of the list");
  events.clear();
  tap({});
  EXPECT_TRUE(events.empty());
}

TEST_F(TouchTest, ButtonCanIgnoreDoubleTaps) {
  button("counts");
  const auto asks = button("asks", root(), {200, 0});
  asks->clicks.add(Touch::ignoreDoubleTap);
  const auto taps = [&](Vec2 at) {
    events.clear();
    tap(at, 5);
    tap(at);
    return std::ranges::count_if(events, [](const std::string& one) { return one.find(' ') == one.npos; });
  };
  EXPECT_EQ(taps({}), 2);
  EXPECT_EQ(taps({200, 0}), 1);
  tap({});
  EXPECT_EQ(events.back(), "counts") << "other buttons react at once";
  EXPECT_EQ(taps({200, 0}), 1) << "later taps count again";

  const auto covers = button("covers");
  covers->clicks.add([&] { covers.node().hide(); });
  EXPECT_EQ(taps({}), 1) << "the second tap must not reach the button below";
}

TEST_F(TouchTest, GuardedButtonIgnoresAccidentalTaps) {
  const auto buy = button("buy");
  buy->guard = TouchArea::TapGuard::samePlace;
  const auto opens = button("opens");
  opens->clicks.add([&] { opens.node().hide(); });
  const auto bought = [&] { return std::ranges::count(events, "buy"); };
  for (int i = 0; i < 5; ++i) tap({}, 20);  // three taps a second
  EXPECT_EQ(bought(), 0);
  tick(20);
  tap({}, 0);
  EXPECT_EQ(bought(), 1);
  for (int i = 0; i < 5; ++i) tap({}, 5);
  EXPECT_EQ(bought(), 6) << "after the first accepted tap, fast taps count";

  tick(40);
  for (const auto& [guard, first] : {std::pair(TouchArea::TapGuard::samePlace, 1), {TouchArea::TapGuard::anywhere, 0}}) {
    events.clear();
    buy->guard = guard;
    tap({300, 0}, 20);
    tap({}, 20);
    EXPECT_EQ(bought(), first) << "with TapGuard::anywhere, a tap must not count shortly after a tap elsewhere";
    tap({}, 40);
    EXPECT_EQ(bought(), first + 1) << "a tap must count after more than half a second";
  }
}

TEST_F(TouchTest, DragDoesNotClick) {
  const auto die = button("die");
  die->moves = true;
  die->onDragEnd = [&] { events.push_back("dropped"); };
  swipe({}, {200, 50});
  EXPECT_EQ(events, (Events{"die down", "die up", "dropped"}));
  EXPECT_EQ(die.node().position(), (Vec2{200, 50}));
  events.clear();
  Touch::down(1, {200, 50});
  Touch::move(1, {300, 50});
  tick();
  Touch::cancelAll();
  EXPECT_EQ(events, (Events{"die down", "die up", "dropped"}));
  Touch::up(1);
  tick();
  EXPECT_EQ(events.size(), 3u);
}

// Some lists are cleared and refilled with fewer rows while they are scrolled to their end.
TEST_F(TouchTest, ShorterListScrollsBackIntoView) {
  struct Box : Widget {
    void draw(Canvas&) const override {}
  };
  const Node list = create("list"), rows = create("rows", list);
  list.add<Panel>()->size = {400, 300};
  rows.place({-200, 150});
  const auto view = list.add<ScrollView>();
  const auto grid = rows.add<Grid>();
  grid->perLine = 1;
  grid->cell = {400, 100};
  const auto offsetWith = [&](int count) {
    clear(rows);
    for (int i = 0; i < count; ++i) create("row", rows).add<Box>()->resize({400, 100});
    grid->reposition();
    tick(2);
    return view->offset().y;
  };
  offsetWith(10);
  view->jumpTo(1);
  EXPECT_EQ(offsetWith(8), 500);
  EXPECT_EQ(offsetWith(0), 0);
  EXPECT_EQ(offsetWith(2), 0);
}

TEST_F(TouchTest, ScrollViewSwipesGlidesAndSpringsBack) {
  const Node list = create("list");
  list.add<Panel>()->size = {400, 300};
  const Node rows = create("rows", list);
  rows.place({-200, 150});
  for (int i = 0; i < 10; ++i) create("row", rows);
  for (const Node row : rows.children()) row.add<Button>()->size = {400, 100};
  struct Box : Widget {
    void draw(Canvas&) const override {}
  };
  for (const Node row : rows.children()) row.add<Box>()->resize({400, 100});
  const auto grid = rows.add<Grid>();
  grid->perLine = 1;
  grid->cell = {400, 100};
  grid->reposition();
  const auto view = list.add<ScrollView>();
  const auto glow = create("glow", rows.child(0)).add<Sprite>();
  glow->setAdditive(true);
  glow->resize({600, 600});
  EXPECT_EQ(view->scrollRange(), (Vec2{0, 700})) << "light effects must not enlarge the scroll range";

  rows.child(0).get<Button>()->clicks.add([&] { events.push_back("clicked"); });
  swipe({0, 100}, {0, 140}, 4);
  EXPECT_GE(view->offset().y, 40);
  tick(200);
  EXPECT_TRUE(events.empty());
  for (const auto& [row, offset] : {std::pair(5, 400), {0, 0}, {9, 700}}) {
    view->showInMiddle(rows.child(row), true);
    EXPECT_EQ(view->offset(), (Vec2{0, float(offset)})) << "must stop at the ends of the list";
  }
  EXPECT_EQ(Touch::areaAt({0, 100}).node(), rows.child(7));
  EXPECT_FALSE(Touch::areaAt({0, 180})) << "clipped parts must not receive touches";
  swipe({0, 0}, {0, 100}, 2);
  tick(300);
  EXPECT_LE(view->offset().y, 700);
  swipe({0, 0}, {0, 140}, 2);
  tick(300);
  EXPECT_NEAR(view->offset().y, 700, 1) << "must spring back to the end of the content";

  view->springTo({0, 100});
  tick(5);
  tap({0, 0}, 300);
  EXPECT_EQ(view->offset().y, 100) << "a tap must not stop the movement early";
  int clicks = 0;
  for (const Node row : rows.children()) row.get<Button>()->clicks.add([&] { ++clicks; });
  swipe({0, 0}, {0, 100}, 2);
  const float thrown = view->offset().y;
  tap({0, 0});
  EXPECT_LT(view->offset().y, thrown + 40);
  EXPECT_EQ(clicks, 0) << "a tap that stops a moving list must not click";
  tap({0, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(TouchTest, ToggleReportsInitialValueAndChanges) {
  const auto toggle = create("toggle").add<Toggle>();
  toggle->size = {50, 50};
  std::vector<bool> values;
  toggle->onChange = [&](bool on) { values.push_back(on); };
  tick();
  tap({});
  toggle->set(false);
  toggle->set(false);
  EXPECT_EQ(values, (std::vector{false, true, false}));
}

}  // namespace
