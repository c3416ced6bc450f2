#include "engine/grow.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/widget.h"

namespace {

struct Board : Widget {
  void draw(Canvas&) const override {}
};

Ref<Board> put(Node window, float y, float height) {
  const Node node = create("", window);
  node.place({0, y});
  const auto board = node.add<Board>();
  board->resize({100, height});
  return board;
}

TEST(Grow, WindowGrowsWithLongText) {
  const Node window = create("window");
  const auto frame = put(window, 10, 300), title = put(window, 150, 40), button = put(window, -90, 60);
  const auto text = put(window, 30, 50);
  text.node().add<Grow>()->read({{"room", "100"}});
  Loop::tick();
  EXPECT_EQ(frame->size().y, 300) << "must not grow while the text fits";
  text->resize({100, 180});
  Loop::tick();
  EXPECT_EQ(frame->size().y, 380);
  EXPECT_EQ(frame.node().position().y, 10);
  EXPECT_EQ(title.node().position().y, 190);
  EXPECT_EQ(button.node().position().y, -130);
  text->resize({100, 50});
  Loop::tick();
  EXPECT_EQ(title.node().position().y, 150);
  Loop::reset();
}

}  // namespace
