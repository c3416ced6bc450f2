// The list of a box's possible contents, for this player and for one or more boxes.
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/sprite.h"
#include "lobby/chests/box_contents.h"
#include "server/goods.h"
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

TEST_F(Contents, AmountsGrowWithClassAndBoxCount) {
  EXPECT_EQ(show({wire::goodsType::box, 42}), (std::vector<std::string>{"1,800", "x180", "x60", "x14", "0 ~ 1", "x1"}));
  EXPECT_EQ(show({wire::goodsType::box, 42, 5}), (std::vector<std::string>{"9,000", "x900", "x300", "x70", "0 ~ 5", "x5"}));
  EXPECT_NE(window.textOf("Total").find("x1,270 ~ 1,275"), std::string::npos);
  EXPECT_EQ(show({wire::goodsType::box, 100}), (std::vector<std::string>{"3d", "3d", "3d"}))
      << "borrowed dice must show their time";
  EXPECT_EQ(window.textOf("Total"), "Borrowed 3d");
}

TEST_F(Contents, LegendaryDiceShowTheirChances) {
  show({wire::goodsType::box, 1});
  const Node legendary = window.find("CardObject/Grid").child(4);
  legendary.find("Information").get<Button>()->click();
  const Node list = uiRoot().find("base/Chestinfo_Item(Clone)/Scroll/Grid");
  ASSERT_EQ(list.childCount(), 6);
  EXPECT_EQ(list.child(0).textOf("percent"), "16%");
  EXPECT_TRUE(list.child(4).shown("Or"));
  EXPECT_FALSE(list.child(5).shown("Or"));
}

// Compares the lists with what the server's boxes contain when they are opened many times.
TEST_F(Contents, MatchWhatTheServerGives) {
  using namespace GameDataManager;
  using wire::goodsType;
  const auto now = [] { return int64_t(0); };
  server::World world{server::Content(files::shippedFolder() / "data"),
                      server::Accounts(std::filesystem::temp_directory_path() / "contents_test.db"), now, now, ""};
  world.random.seed(1);
  server::Account account{"me"};
  account[server::Number::grade] = 4;
  account[server::Text::summonHiddenHero] = "0#1";
  server::Request request{world, account, 0};

  const Node grid = window.find("CardObject/Grid");
  const auto tileOf = [&](const wire::Goods& goods) {  // the tile of these goods, or of their kind
    std::string sprite(cell(GoodsInfoTemplate_::icon, int(goods.type)));
    if (goods.type == goodsType::dice)
      sprite = "Card" + std::to_string(std::min(number(diceTemplate_::grade, goods.which), 4) + 1);
    if (goods.type == goodsType::SkinDice)
      sprite = "Card" + std::to_string(number(SkinDiceTemplate_::SkinGrade, goods.which) + 1) + "Skin";
    const auto showsGoods = [&](Node tile) {
      return tile.textOf("CardRankName") == getGoodsName(goods) || tile.spriteOf("CardRank") == sprite;
    };
    const auto tiles = grid.children();
    return size_t(std::ranges::find_if(tiles, showsGoods) - tiles.begin());
  };
  for (int box = 1; box < rows(Table::boxTemplate); ++box) {
    if (cell(boxTemplate_::id, box).empty()) continue;
    const auto shown = show({goodsType::box, box});
    std::vector<Amount> received(shown.size(), {std::numeric_limits<int64_t>::max(), 0});
    for (int i = 0; i < 300; ++i) {
      std::vector<int64_t> counts(shown.size());
      for (const wire::Goods& goods : wire::readGoods(server::give(request, {goodsType::box, box})))
        counts.at(tileOf(goods)) += goods.count;
      for (size_t tile = 0; tile < counts.size(); ++tile)
        received[tile] = {std::min(received[tile].min, counts[tile]), std::max(received[tile].max, counts[tile])};
    }
    constexpr int lent = 100;  // this box lends dice, whose tiles show a time instead of a number
    const auto number = [](std::string text) { return text.substr(text.starts_with('x')); };
    for (size_t tile = 0; tile < shown.size() && box != lent; ++tile)
      EXPECT_EQ(number(received[tile].text()), number(shown[tile])) << "box " << box;
  }
}

// Checks all kinds of goods, and every die, box, rune and skin.
TEST_F(Contents, AllGoodsHavePictureAndName) {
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
