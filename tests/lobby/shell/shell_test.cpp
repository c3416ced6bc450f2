#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/templates.h"
#include "lobby/shell/loaders.h"

using namespace ProcessButton;

namespace {

struct Shell : testing::Test {
  void SetUp() override {
    setTemplateSource([](const std::string& name) -> std::optional<TemplateFile> {
      if (name == "effect/spark") return TemplateFile{"effect/Spark", "<node><node name=\"Dot\" x=\"5\"/></node>"};
      if (name == "popup/box") return TemplateFile{"PopUp/Box", "<node/>"};
      return std::nullopt;
    });
  }
  void TearDown() override {
    setTemplateSource({});
    Loop::reset();
  }
};

TEST_F(Shell, LoadersPlaceWhatTheyMake) {
  const Node box = GetPrefabs("PopUp/Box");
  EXPECT_EQ(box.parent(), uiRoot().find("base"));
  EXPECT_NE(GetPrefabs("PopUp/Box"), box);
  EXPECT_FALSE(GetPrefabsBase("PopUp/Missing", box));
  templateNamed("effect/Spark").place({3, 4});
  EXPECT_EQ(GetExplosionEffectBase("Spark", box).position(), (Vec2{3, 4}));
  EXPECT_EQ(GetProjectileEffectBase("Spark", box).position(), (Vec2{0, 0}));
  destroy(box, 0.5f);
  for (int i = 0; i < 29; ++i) Loop::tick();
  EXPECT_TRUE(box);
  Loop::tick();
  EXPECT_FALSE(box);
}

}  // namespace
