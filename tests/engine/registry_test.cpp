#include "engine/registry.h"

#include <gtest/gtest.h>

TEST(Registry, AllowsOneHandlerPerNumber) {
  Registry<int> numbers("request");
  EXPECT_TRUE(numbers.add(5, 50));
  EXPECT_THROW(numbers.add(5, 51), std::runtime_error);
  EXPECT_EQ(*numbers.find(5), 50);
  EXPECT_EQ(numbers.find(6), nullptr);
}
