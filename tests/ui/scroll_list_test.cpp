#include "ui/scroll_list.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/templates.h"

namespace {

struct ScrollList : testing::Test {
  Ref<ScrollWrapper> list;
  Ref<ScrollView> view;
  int refreshed = 0;

  void SetUp() override {
    setTemplateSource([](const std::string& name) -> std::optional<TemplateFile> {
      if (name == "t/row") return TemplateFile{"t/Row", "<node><sprite name=\"Back\" size=\"190 90\"/></node>"};
      if (name == "t/list")
        return TemplateFile{"t/List",
                            "<scrollView with=\"Panel\" clip=\"400 800\"><scrollWrapper name=\"Grid\" cell=\"200 -100\" "
                            "per-line=\"2\" x=\"-100\" "
                            "y=\"355\"/></scrollView>"};
      return std::nullopt;
    });
    const Node node = instantiate("t/List");
    view = node.get<ScrollView>();
    list = node.find("Grid").get<ScrollWrapper>();
    list->onItemRefresh = [this](Node item, int data) {
      ++refreshed;
      item.rename(std::to_string(data));
    };
  }
  void TearDown() override {
    setTemplateSource({});
    Loop::reset();
  }
  std::string shown(float progress) {  // the data of the item in the middle of the window
    list->SetProgress(progress);
    Loop::tick();
    std::string names;
    for (const Node item : list->node().children())
      if (const Vec2 at = item.world() * unitsPerWorld; item.shown() && at.x < 0 && std::abs(at.y) <= 50)
        names += item.name() + " ";
    return names;
  }
};

TEST_F(ScrollList, ItemsAreReusedWithNewData) {
  list->SpawnNewList("t/Row", 1001);
  EXPECT_EQ(list->node().childCount(), 26);
  EXPECT_EQ(shown(0), "8 ");
  EXPECT_EQ(shown(1), "992 ");
  EXPECT_TRUE(list->GetItem(1000));
  EXPECT_FALSE(list->GetItem(500));
  EXPECT_TRUE(list->GetItem(0)) << "the first line must always exist";
  refreshed = 0;
  view->moveTo(view->offset() + Vec2{0, -5});
  Loop::tick();
  EXPECT_LE(refreshed, 2) << "must refill only lines whose data has changed";
}

TEST_F(ScrollList, ShortListsHideUnusedItems) {
  list->SpawnNewList("t/Row", 3);
  int seen = 0;
  for (const Node item : list->node().children()) seen += item.shown();
  EXPECT_EQ(seen, 3);
  int clicked = -1;
  list->onItemClick = [&](Node, int data) { clicked = data; };
  list->ClickSpecifiedItem(2);
  EXPECT_EQ(clicked, 2);
  list->ClickSpecifiedItem(3);
  EXPECT_EQ(clicked, 2);
  list->Resize(0);
  EXPECT_FALSE(list->GetItem(0));
}

}  // namespace
