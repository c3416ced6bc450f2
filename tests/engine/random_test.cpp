#include "engine/random.h"

#include <gtest/gtest.h>

TEST(Random, SameSeedGivesSameDraws) {
  Random random(7);
  std::vector<int> draws;
  for (int i = 0; i < 8; ++i) draws.push_back(random.range(0, 100));
  // These values must never change: both players' machines rely on the same draws.
  EXPECT_EQ(draws, (std::vector<int>{38, 1, 90, 58, 45, 24, 46, 32}));
}

TEST(Random, DrawsAreUniform) {
  std::array<int, 5> first{}, later{};
  Random random(1);
  for (int seed = 0; seed < 10000; ++seed) {
    ++first[size_t(Random(uint64_t(seed)).range(0, 5))];
    ++later[size_t(random.range(5, 0))];
    float draw = random.range(-1.f, 1.f);
    ASSERT_TRUE(draw >= -1 && draw < 1);
  }
  for (int i = 0; i < 5; ++i) {
    EXPECT_NEAR(first[size_t(i)], 2000, 200);
    EXPECT_NEAR(later[size_t(i)], 2000, 200);
  }
}

TEST(Random, AcceptsAnyBounds) {
  Random random(1);
  EXPECT_EQ(random.range(3, 3), 3);
  for (int i = 0; i < 100; ++i) {
    int draw = random.range(5, 2);
    EXPECT_TRUE(draw >= 2 && draw < 5);
    random.range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
  }
}
