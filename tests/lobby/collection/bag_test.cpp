// The bag: its list, and the requests that using an item sends.
#include "lobby/collection/bag.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;

namespace {

struct Bag : LobbyTest {
  static Node window() { return uiRoot().find("base/DiceInventroy(Clone)"); }
  static Node item(int place) { return window().find("ScrollView/Grid").child(place); }
  static std::string name(int goods) { return TextManager::GetString("GOODS_NAME" + std::to_string(goods)); }

  void SetUp() override {
    LobbyTest::SetUp();
    uiRoot();
    auto& numbers = playerinfo::Data_int;
    numbers[ST_characterdata_int::AddCoopEnter] = 3;
    numbers[ST_characterdata_int::selecttest] = 1;
    numbers[ST_characterdata_int::ChoiceBoxPiece] = 25;
    OpenInventory();
  }
};

TEST_F(Bag, ListsItemsByTabAndOrder) {
  ASSERT_EQ(window().find("ScrollView/Grid").childCount(), 3);
  EXPECT_EQ(item(0).textOf("Name"), name(51));
  EXPECT_EQ(item(2).textOf("Name"), name(50));
  tap(window(), "Inventroy/UpDown");
  EXPECT_EQ(item(0).textOf("Name"), name(50));
  tap(window(), "Tab/Box/TabOff");
  EXPECT_EQ(window().find("ScrollView/Grid").childCount(), 2);
  EXPECT_EQ(item(0).textOf("Name"), name(51)) << "another tab must start in ascending order";
}

TEST_F(Bag, NewItemsAppearInAnEmptyList) {
  tap(window(), "Tab/Other/TabOff");
  playerinfo::Data_int[ST_characterdata_int::AddCoopEnter] = 0;
  tap(window(), "Inventroy/UpDown");
  EXPECT_TRUE(window().shown("Empty"));
  playerinfo::Data_int[ST_characterdata_int::AddCoopEnter] = 1;
  GameManager::ReceiveDataST("10,,$");
  EXPECT_FALSE(window().shown("Empty"));
  EXPECT_EQ(item(0).textOf("Name"), name(50));
}

TEST_F(Bag, UsesOneOrAllItems) {
  item(2).get<TouchArea>()->click();
  tap(window(), "Chosen/BtnUse");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"30:50,1"});
  item(1).get<TouchArea>()->click();
  tap(window(), "Chosen/BtnUseAll");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"30:55,2"}) << "must use 20 of 25 pieces, ten for each box";
  GameManager::ReceiveSereverData("30,True|0,159,5$10,,$");
  EXPECT_EQ(item(1).textOf("Count"), "5");
  tap(window(), "Chosen/BtnUse");
  EXPECT_TRUE(newlySent().empty()) << "must not use the item, as there are too few pieces left";
}

TEST_F(Bag, RequiresChoiceBeforeSending) {
  item(0).get<TouchArea>()->click();
  tap(window(), "Chosen/BtnUse");
  const Node choice = uiRoot().find("base/SelectPopup(Clone)");
  tap(choice, "Yes");
  EXPECT_TRUE(newlySent().empty());
  const Node grid = choice.find("ScrollView/Grid");
  ASSERT_EQ(grid.childCount(), 6);
  for (const int place : {4, 2}) grid.child(place).get<TouchArea>()->click();
  EXPECT_FALSE(grid.child(4).shown("Select"));
  tap(choice, "Yes");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"30:51,3"});
}

TEST_F(Bag, NewItemsAreMarkedUntilSelected) {
  GameManager::ReceiveSereverData("13,True,0|0,159,40$");
  tap(window(), "Tab/Box/TabOff");
  EXPECT_TRUE(item(1).shown("New"));
  item(1).get<TouchArea>()->click();
  EXPECT_FALSE(item(1).shown("New"));
}

}  // namespace
