#include "engine/geometry.h"

#include <gtest/gtest.h>

namespace {

TEST(Geometry, DirectionsAreExactOnEveryMachine) {
  for (int turns = -8; turns <= 8; turns += 4) {
    EXPECT_EQ(directionOf(float(90 * turns)), (Vec2{1, 0}));
    EXPECT_EQ(directionOf(float(90 * turns + 90)), (Vec2{0, 1}));
    EXPECT_EQ(directionOf(float(90 * turns - 180)), (Vec2{-1, 0}));
    EXPECT_EQ(directionOf(float(90 * turns - 90)), (Vec2{0, -1}));
  }
  for (float degrees = -720; degrees < 720; degrees += 0.37f) {
    const double angle = double(degrees) * M_PI / 180;
    EXPECT_NEAR(directionOf(degrees).x, std::cos(angle), 1e-7);
    EXPECT_NEAR(directionOf(degrees).y, std::sin(angle), 1e-7);
  }
}

}  // namespace
