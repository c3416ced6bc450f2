#include "wire/game_data.h"

#include <gtest/gtest.h>

#include "engine/format.h"

TEST(GameData, KeepsRowNumbersAndEscapesTexts) {
  std::array<wire::Rows, wire::tableShapes.size()> tables;
  tables[0] = {{}, {"1", "1", "dice"}, {}, {"3", "0"}};
  tables[10] = {{"KEY", "가, 나", "this & that", "a|b"}};
  const std::string text = wire::writeGameData(tables, 57);
  const auto parts = split(text, '|');
  ASSERT_EQ(parts.size(), 80u);
  EXPECT_EQ(parts[1], "-&1,1,dice&-&3,0");
  EXPECT_EQ(parts[11], "KEY,가[c] 나,this [s_7] that,ab");
  EXPECT_EQ(parts[79], "57");
}
