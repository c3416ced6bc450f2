#include <gtest/gtest.h>

#include "engine/button.h"
#include "engine/loop.h"
#include "engine/scroll_view.h"
#include "engine/templates.h"
#include "ui/swipe_page.h"
#include "ui/tabs.h"

namespace {

struct Pages : testing::Test {
  void TearDown() override {
    setTemplateSource({});
    Loop::reset();
  }
  static Node make(const std::string& text) {
    setTemplateSource([text](const std::string& name) {
      return name == "t/page" ? std::optional(TemplateFile{"t/Page", text}) : std::nullopt;
    });
    return instantiate("t/Page");
  }
};

TEST_F(Pages, TabShowsOnlyItsPage) {
  const Node strip = make(
      "<node with=\"UITaps\" tabs=\"A/1 B/2\" start=\"1\"><button name=\"A\" size=\"9 9\"/><button name=\"B\" size=\"9 9\"/>"
      "<node name=\"1\"/><node name=\"2\"/></node>");
  Loop::tick();
  EXPECT_FALSE(strip.shown("1"));
  EXPECT_TRUE(strip.shown("2"));
  strip.find("A").get<Button>()->click();
  EXPECT_TRUE(strip.shown("1"));
  EXPECT_FALSE(strip.shown("2"));
}

TEST_F(Pages, SwipeTurnsOnePage) {
  const Node node =
      make("<scrollView scroll=\"across\" with=\"Panel UISwipePage\" clip=\"100 100\" pages=\"3\" page-width=\"100\"/>");
  Loop::tick();
  const auto view = node.get<ScrollView>();
  const auto pages = node.get<UISwipePage>();
  int last = 0;
  pages->lastPage = [&] { ++last; };
  const auto swipe = [&](float by, int ticks = 90) {
    view->dragBegin();
    view->dragBy({by, 0});
    view->dragEnd();
    for (int i = 0; i < ticks; ++i) Loop::tick();
  };
  swipe(30);
  EXPECT_EQ(pages->curPage, 1);
  for (const int page : {2, 3, 3}) {
    swipe(-30);
    EXPECT_EQ(pages->curPage, page);
    EXPECT_NEAR(view->offset().x, -100.f * float(page - 1), 1);
  }
  EXPECT_EQ(last, 2);
  for (const int page : {2, 1}) {
    swipe(30, 1);
    EXPECT_EQ(pages->curPage, page) << "a swipe must count even while the previous page is still moving";
  }
}

}  // namespace
