#include "core/game_data.h"

#include "core/playerinfo.h"
#include "wire/game_data.h"
#include "wire/mastery.h"

#include <gtest/gtest.h>

using namespace GameDataManager;

namespace {

std::string dataWith(std::map<int, std::string> sections, std::string version = "57") {
  std::string text = "5,True";
  for (int i = 1; i <= 78; ++i) text += "|" + sections[i];
  return text + "|" + version;
}

struct GameData : testing::Test {
  int errors = 0;
  void SetUp() override {
    logs::setSink([this](logs::Level level, std::string_view) { errors += level == logs::Level::error; });
  }
  void TearDown() override {
    LoadGameData(dataWith({{1, std::string(99, '&')}}));
    logs::setSink({});
  }
};

TEST_F(GameData, ParsesRowsAndCells) {
  ASSERT_TRUE(LoadGameData(dataWith({{17, "a,b&&c,d&nothing&e,"}})));
  EXPECT_EQ(dataversion, 57);
  EXPECT_EQ(cell(StoreTemplate_::tab, 0), "b");
  EXPECT_EQ(cell(StoreTemplate_::id, 1), "c");
  EXPECT_EQ(cell(StoreTemplate_::id, 2), "");
  EXPECT_EQ(cell(StoreTemplate_::id, 3), "e");
  EXPECT_THROW(cell(StoreTemplate_::id, 100), std::out_of_range);
  EXPECT_THROW(number(StoreTemplate_::id, 0), std::runtime_error);
}

TEST_F(GameData, ReloadKeepsMissingRowsOfSomeTables) {
  ASSERT_TRUE(LoadGameData(dataWith({{1, "0,a&1,b&2,c"}, {17, "0,a&1,b&2,c"}})));
  ASSERT_TRUE(LoadGameData(dataWith({{1, "0,x"}, {17, "0,x"}}, "58")));
  EXPECT_EQ(cell(diceTemplate_::use, 0), "x");
  EXPECT_EQ(cell(diceTemplate_::use, 2), "c");
  EXPECT_EQ(cell(StoreTemplate_::tab, 2), "");
}

TEST_F(GameData, DamagedTextChangesNothing) {
  ASSERT_TRUE(LoadGameData(dataWith({{17, "0,old"}})));
  std::string rows = "0,a";
  for (int i = 0; i < 100; ++i) rows += "&0,a";
  for (const std::string& text : {dataWith({{17, "0,new"}}, "soon"), std::string("5,True|0,new|0,new"),
                                  dataWith({{17, "0,new"}, {18, rows}}), dataWith({{17, "0,1,2,3,4,5,6,7,8,9,10,11"}})})
    EXPECT_FALSE(LoadGameData(text));
  EXPECT_EQ(cell(StoreTemplate_::tab, 0), "old");
  EXPECT_EQ(errors, 4);
}

TEST(Account, DerivesDisplayedValues) {
  using namespace playerinfo;
  reset();
  EXPECT_EQ(GetPlayerWinRate(), "0");
  Data_int[ST_characterdata_int::wincount] = 2;
  Data_int[ST_characterdata_int::losecount] = 1;
  EXPECT_EQ(GetPlayerWinRate(), "67");
  inventory_Dice[8][ST_Inventory_Dice::criticalDamage] = "20";
  inventory_Dice[3][ST_Inventory_Dice::criticalDamage] = "35";
  EXPECT_EQ(GetTotalCriticalDamage(), 155);
  Data_string[ST_characterdata_string::MasteryData] = "1&2&2##3";
  EXPECT_EQ(wire::masteryPointsSpent("1&2&2##3"), 4);
  EXPECT_EQ(GetMasteryPointUseCount(0, 2), 2);
  EXPECT_EQ(GetMasteryPointUseCount(5, 2), 0);
  reset();
}

}  // namespace
