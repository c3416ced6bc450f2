#include "engine/atlas.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

namespace {

// Writes a PNG of 8 x 6 pixels that contains a box of one colour.
files::Path png(const std::string& name, SDL_Rect box, uint32_t argb) {
  const files::Path path = files::Path(testing::TempDir()) / (name + ".png");
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 6, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_FillRect(surface, &box, argb);
  IMG_SavePNG(surface, path.c_str());
  SDL_FreeSurface(surface);
  return path;
}

struct AtlasTest : testing::Test {
  std::vector<std::string> errors;
  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level, std::string_view text) { errors.emplace_back(text); });
  }
  void TearDown() override {
    Atlases::remove("UIDice");
    Atlases::remove("Main");
    logs::setSink({});
  }
};

TEST_F(AtlasTest, SpritesKeepPixelsSizeAndSlices) {
  Atlases::add("UIDice", Atlases::pack({png("fire", {2, 1, 3, 4}, 0x80FF0000), png("empty", {}, 0)}, "fire 1 2 3 4\n"));
  const Picture* fire = Atlases::find("UIDice", "fire");
  ASSERT_TRUE(fire);
  EXPECT_EQ(fire->size(), (Vec2{4, 3}));
  EXPECT_EQ(fire->slices, (Slices{1, 2, 3, 4}));
  EXPECT_EQ(fire->visibleBox.x, 2);
  const Pixels pixels = fire->unpack();
  EXPECT_EQ(pixels.data, std::vector<uint32_t>(3 * 4, 0x80800000));
  EXPECT_TRUE(Atlases::find("UIDice", "empty")->unpack().data.empty());
}

TEST_F(AtlasTest, AtlasNamesIgnoreCase) {
  Atlases::add("Main", Atlases::pack({png("IconGold", {0, 0, 8, 6}, 0xFFFFFFFF)}, ""));
  const Picture* gold = Atlases::find("main", "IconGold");
  EXPECT_TRUE(gold);
  EXPECT_EQ(Atlases::find("", "IconGold"), gold);
  EXPECT_TRUE(errors.empty());
  EXPECT_FALSE(Atlases::find("Main", "icongold"));
  EXPECT_FALSE(Atlases::find("Main", "icongold"));
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(AtlasTest, RejectsInvalidAtlases) {
  const std::string good = Atlases::pack({png("fire", {0, 0, 8, 6}, 0xFF00FF00)}, "");
  EXPECT_THROW(Atlases::add("Main", "nonsense"), std::runtime_error);
  EXPECT_THROW(Atlases::add("Main", good.substr(0, good.size() - 1)), std::runtime_error);
  EXPECT_THROW(Atlases::pack({}, "ghost 1 2 3 4"), std::runtime_error);
  EXPECT_FALSE(Atlases::find("Main", "fire"));
}

}  // namespace
