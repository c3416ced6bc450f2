// Everything that a table can award or charge has a picture, a name and an amount.
#include <fstream>
#include <regex>

#include "core/game_data.h"
#include "core/text_manager.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "tests/game_test.h"
#include "ui/rewards.h"
#include "wire/game_data.h"

using namespace GameDataManager;
using wire::Goods, wire::goodsType;

namespace {

struct GoodsOfTables : GameTest {
  Node picture, name, count;
  std::set<std::string> seen;

  void SetUp() override {
    GameTest::SetUp();
    picture = create("picture");
    name = create("name");
    count = create("count");
    picture.add<Sprite>();
    name.add<Label>();
    count.add<Label>();
  }

  void check(const Goods& goods, const std::string& where) {
    if (!seen.insert(goods.text()).second) return;
    GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = picture, .ObjName = name, .Count = count});
    for (const auto& sprite : picture.all<Sprite>()) EXPECT_TRUE(sprite->picture()) << where << ": " << goods.text();
    EXPECT_FALSE(name.textOf().empty()) << where << ": " << goods.text();
    EXPECT_GT(count.textOf().size(), 1u) << where << ": " << goods.text();
  }
};

TEST_F(GoodsOfTables, HaveIconNameAndCount) {
  const std::regex types(
      "(free)?rt\\d+|(vip|unique)?reward_?type\\d*|rewardgoods|price_?type|materialtype\\d?|costtype.*|specialtype",
      std::regex::icase);
  size_t columns = 0;
  for (size_t t = 0; t < wire::tableShapes.size(); ++t) {
    const Table table{int(t)};
    const std::string title(wire::tableShapes[t].name);
    std::string head;
    std::getline(std::ifstream(files::shippedFolder() / "data/tables" / (title + ".csv")), head);
    const auto names = split(std::string_view(head), ',');
    for (int column = 0; column + 1 < int(names.size()); ++column) {
      if (!std::regex_match(std::string(names[size_t(column)]), types)) continue;
      ++columns;
      for (int row = 1; row < rows(table); ++row)
        for (const Goods& goods : goodsIn({table, column}, row, 1)) check(goods, title + " row " + std::to_string(row));
    }
  }
  EXPECT_GT(columns, 90u);
}

// Boxes, the capsule machine and the daily store pick from all rows of these tables.
TEST_F(GoodsOfTables, EachKindHasIconNameAndCount) {
  const auto all = [this](auto column, goodsType type) {
    for (int row = 1; row < rows(*tableOf<decltype(column)>); ++row)
      if (!cell(column, row).empty()) check({type, row, 2}, "row " + std::to_string(row));
  };
  all(diceTemplate_::icon, goodsType::dice);
  all(boxTemplate_::icon, goodsType::box);
  all(RuneTemplate_::Icon, goodsType::rune);
  all(BigRuneTemplate_::Icon, goodsType::bigRune);
  all(SkinDiceTemplate_::Icon, goodsType::SkinDice);
  for (int row = 1; row < rows(Table::boxTemplate); ++row)
    for (const Goods& goods : wire::readGoods(cell(boxTemplate_::meterial, row), '*', '#')) check(goods, "a box");
}

TEST_F(GoodsOfTables, ShowAmountOrDuration) {
  const auto shown = [this](const Goods& goods) {
    GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = picture, .Count = count});
    return count.textOf();
  };
  EXPECT_EQ(shown({goodsType::gold, 1500}), "x1,500");
  EXPECT_EQ(shown({goodsType::dice, 29, 3}), "x3");
  const auto lent = wire::readGoods("53*29*259200&4*30*1*5400&4*31");
  ASSERT_EQ(lent.size(), 3u);
  EXPECT_EQ(lent[0], Goods(goodsType::dice, 29, 1, 3 * 24 * 3600));
  EXPECT_EQ(lent[0].text(), "4*29*1*259200");
  EXPECT_EQ(shown(lent[0]), "3d");
  EXPECT_EQ(shown(lent[1]), "01:30:00");
  EXPECT_EQ(shown(lent[2]), "x1");
  EXPECT_EQ(wire::pairGoods("6#2#1", "85#100"), (std::vector<Goods>{{goodsType::box, 85}, {goodsType::dia, 100}}));
}

}  // namespace
