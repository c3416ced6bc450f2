#include "engine/log.h"

#include <gtest/gtest.h>

TEST(Log, ReportsRepeatedErrorOnce) {
  int lines = 0;
  auto before = logs::setSink([&](logs::Level, std::string_view) { ++lines; });
  logs::errorOnce("lamp is missing");
  logs::errorOnce("lamp is missing");
  logs::setSink(before);
  EXPECT_EQ(lines, 1);
}
