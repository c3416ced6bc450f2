// What a box can hold, for this player and for several boxes at once.
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/sprite.h"
#include "lobby/chests/box_contents.h"
#include "tests/lobby/lobby_test.h"
#include "ui/rewards.h"

using namespace ProcessButton;

namespace {

struct Contents : LobbyTest {
  Node window;
  void SetUp() override {
    LobbyTest::SetUp();
    playerinfo::Data_int[playerinfo::ST_characterdata_int::grade] = 4;
    window = GetPrefabs("MenuTap/DiceStoreBox");
  }
  std::vector<std::string> show(const wire::Goods& boxes) {
    const Node grid = window.find("CardObject/Grid");
    clear(grid);
    showBoxContents(window, boxes);
    std::vector<std::string> counts;
    for (const Node tile : grid.children()) counts.push_back(tile.textOf("CardNumber"));
    return counts;
  }
};

TEST_F(Contents, AmountsGrowWithThePlayersClassAndTheNumberOfBoxes) {
  EXPECT_EQ(show({wire::goodsType::box, 42}), (std::vector<std::string>{"x1,800", "x180", "x60", "x14", "0 ~ 1", "x1"}));
  EXPECT_EQ(show({wire::goodsType::box, 42, 5}), (std::vector<std::string>{"x9,000", "x900", "x300", "x70", "0 ~ 5", "x5"}));
  EXPECT_NE(window.textOf("Total").find("1,270 ~ 1,275"), std::string::npos);
  EXPECT_EQ(show({wire::goodsType::box, 100}), (std::vector<std::string>{"for 3 days", "for 3 days", "for 3 days"}))
      << "borrowed dice";
  EXPECT_EQ(window.textOf("Total"), "Borrowed for 3 days");
}

TEST_F(Contents, LegendaryDiceOfAFewKindsAreNamedWithTheirChances) {
  show({wire::goodsType::box, 1});
  const Node legendary = window.find("CardObject/Grid").child(4);
  legendary.find("Information").get<Button>()->click();
  const Node list = uiRoot().find("base/Chestinfo_Item(Clone)/Scroll/Grid");
  ASSERT_EQ(list.childCount(), 6);
  EXPECT_EQ(list.child(0).textOf("percent"), "16%");
}

// Whatever any table gives: all kinds of goods, and every die, box, rune and skin there is.
TEST_F(Contents, AllGoodsHaveAPictureAndAName) {
  using namespace GameDataManager;
  using wire::goodsType;
  const Node card = GetPrefabs("DiceChest/DiceAllOpen_Item"), icon = card.find("Icon");
  const auto check = [&](const wire::Goods& goods) {
    GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = icon, .ObjName = card.find("DiceName")});
    EXPECT_TRUE(icon.get<Sprite>()->picture()) << goods.text();
    EXPECT_FALSE(card.textOf("DiceName").empty()) << goods.text();
  };
  const auto checkAll = [&](auto id, wire::goodsType type) {
    for (int row = 1; row < rows(*tableOf<decltype(id)>); ++row)
      if (!cell(id, row).empty()) check({type, row});
  };
  checkAll(diceTemplate_::id, goodsType::dice);
  checkAll(boxTemplate_::id, goodsType::box);
  checkAll(RuneTemplate_::Index, goodsType::rune);
  checkAll(BigRuneTemplate_::Index, goodsType::bigRune);
  checkAll(SkinDiceTemplate_::Index, goodsType::SkinDice);
  for (int row = 1; row < rows(Table::GoodsInfoTemplate); ++row) {
    const wire::Goods goods(wire::goodsType(row), 1);
    if (!cell(GoodsInfoTemplate_::goodsid, row).empty() && goods.isPlain()) check(goods);
  }
}

}  // namespace
