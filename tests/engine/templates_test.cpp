#include "engine/templates.h"

#include "engine/tween.h"
#include "engine/widget.h"
#include "engine_test.h"

namespace {

struct Poster : Widget {
  std::string file, caption;
  void draw(Canvas&) const override {}
  void read(const Attributes& attributes) override {
    Widget::read(attributes);
    file = attributes.text("file");
    caption = attributes.text("caption");
  }
};
const Registered<Poster> registered("Poster");

struct TemplatesTest : QuietEngineTest {
  std::map<std::string, std::string> files;  // by lower-case name

  void SetUp() override {
    QuietEngineTest::SetUp();
    setTemplateSource([this](const std::string& name) -> std::optional<TemplateFile> {
      if (!files.contains(name)) return std::nullopt;
      return TemplateFile{name == "quest/row" ? "Quest/Row" : name, files[name]};
    });
  }
  void TearDown() override {
    setTemplateSource({});
    QuietEngineTest::TearDown();
  }
  Node make(std::string_view text) {
    files["quest/row"] = text;
    return instantiate("quest/ROW");
  }
};

TEST_F(TemplatesTest, ElementsBecomeObjectsAndComponents) {
  constexpr std::string_view names[] = {"land", "hints"};
  const auto known = std::exchange(layerNames, names);
  const Node row = make(R"xml(
    <node TweenScale="from: 0.5; to: 1 2; duration: 0.25; enabled: no">
      <poster name="friendly " x="10" y="-20" size="40 30" file="coin" hidden="yes" layer="hints"/>
      <node name="slot (1)" scale="2" with="TweenAlpha" from="0" duration="3">
        <TweenShake strength="7"/>
      </node>
    </node>)xml");
  EXPECT_EQ(row.name(), "Row(Clone)");
  EXPECT_EQ(row.get<TweenScale>()->to, (Vec2{1, 2}));
  EXPECT_FALSE(row.get<TweenScale>()->enabled());
  const Node picture = row.find("friendly ");
  EXPECT_EQ(picture.position(), (Vec2{10, -20}));
  EXPECT_EQ(picture.get<Poster>()->size(), (Vec2{40, 30}));
  EXPECT_EQ(picture.get<Poster>()->file, "coin");
  EXPECT_FALSE(picture.shown());
  EXPECT_EQ(picture.layer(), 2);
  layerNames = known;
  const Node slot = row.find("slot (1)");
  EXPECT_EQ(slot.scale(), (Vec2{2, 2}));
  EXPECT_EQ(slot.get<TweenAlpha>()->duration, 3);
  EXPECT_EQ(slot.get<TweenShake>()->strength, 7);
}

TEST_F(TemplatesTest, PartsAlignToParentEdges) {
  const Node row = make(R"(
    <poster size="600 100">
      <poster name="icon" left="10" size="80 80"/>
      <poster name="bar" left="100" right="50" bottom="5" height="20"/>
      <group x="200" size="100 100"><poster name="corner" right="0" top="0" size="20 20"/></group>
      <node name="inner" x="50"><poster name="end" right="0" size="20 20"/></node>
    </poster>)");
  EXPECT_EQ(row.find("icon").position(), (Vec2{-250, 0}));
  EXPECT_EQ(row.find("bar").position(), (Vec2{25, -35}));
  EXPECT_EQ(row.find("bar").get<Poster>()->size(), (Vec2{450, 20}));
  EXPECT_EQ(row.find("corner").position(), (Vec2{240, 40}));
  EXPECT_EQ(row.find("inner/end").position(), (Vec2{240, 0}));
}

TEST_F(TemplatesTest, NumbersCopiesAndNamesNestedTemplates) {
  files["dice/dice"] = R"(<node><node name="star#" count="2"/></node>)";
  const Node board = make(R"xml(
    <node>
      <node name="slot" count="15" columns="5" step="100 -90" x="-200"/>
      <template name="slot (15)" from="Dice/Dice" x="7"/>
    </node>)xml");
  EXPECT_EQ(board.childCount(), 16);
  EXPECT_EQ(board.find("slot").position(), (Vec2{-200, 0}));
  EXPECT_EQ(board.find("slot (14)").position(), (Vec2{200, -180}));
  EXPECT_TRUE(board.find("slot (15)/star2"));
  EXPECT_EQ(board.find("slot (15)").position(), (Vec2{7, 0}));
}

TEST_F(TemplatesTest, KitElementsHaveLooks) {
  files["kit/press"] = R"(
    <poster size="160 80">
      <poster caption="{caption}" file="letters" top="{gap|4}" size="10 10"/>
      <look name="green" file="green"/>
      <look name="wide" file="grey" size="300 80"><poster file="shine"/></look>
    </poster>)";
  files["kit/yes"] = R"(<press look="green" caption="Yes {0}"/>)";
  const Node row = make(R"(
    <node>
      <yes name="BtnYes" width="200"><node name="own"/></yes>
      <press name="BtnWide" look="wide"/>
    </node>)");
  const Node yes = row.find("BtnYes"), wide = row.find("BtnWide");
  EXPECT_EQ(yes.get<Poster>()->file, "green");
  EXPECT_EQ(yes.get<Poster>()->size(), (Vec2{200, 80}));
  EXPECT_EQ(yes.child(0).get<Poster>()->caption, "Yes {0}");
  EXPECT_EQ(yes.child(0).position(), (Vec2{0, 31}));
  EXPECT_EQ(yes.child(1).name(), "own");
  ASSERT_EQ(wide.childCount(), 1) << "must have no label without a caption";
  EXPECT_EQ(wide.child(0).get<Poster>()->file, "shine");
}

TEST_F(TemplatesTest, ErrorsNameFileAndLine) {
  files["kit/press"] = "<poster/>";
  const Node row = make(
      "<node>\n<poster colour='red'/>\n<posters/>\n<poster x='left'/>\n<press look='green'/>\n"
      "<template from='Quest/Row'/>\n<node name='last'/></node>");
  EXPECT_TRUE(row.find("last"));
  const auto messages = std::exchange(errors, {});
  ASSERT_EQ(messages.size(), 5u);
  EXPECT_EQ(messages[0], "Quest/Row.xml:2: <poster> has no use for \"colour\"");
  EXPECT_EQ(messages[1], "Quest/Row.xml:3: <posters> asks for the unknown component Posters");
  EXPECT_EQ(messages[2], "Quest/Row.xml:4: <poster> x=\"left\" is not a number");
  EXPECT_EQ(messages[3], "Quest/Row.xml:5: <press> has no look \"green\"");
  EXPECT_EQ(messages[4], "Quest/Row.xml:6: <template> is part of itself");

  files["broken"] = "<node>\n<poster>\n</node>";
  EXPECT_FALSE(instantiate("Broken"));
  EXPECT_FALSE(instantiate("Nobody"));
  EXPECT_FALSE(instantiate("Nobody"));
  EXPECT_EQ(std::exchange(errors, {}).size(), 3u)
      << "two errors for the broken template, which is also missing, and one for the unknown one";
}

}  // namespace
