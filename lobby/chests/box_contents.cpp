#include "box_contents.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

// "5" are certain, "1#30" comes with luck.
struct Amount {
  int most = 0;
  bool certain = true;
  explicit Amount(std::string_view cell) {
    const auto parts = split(cell, '#');
    most = readInt(parts[0]).value_or(0);
    certain = parts.size() == 1;
  }
  std::string text() const { return (certain ? "x" : "0 ~ ") + std::to_string(most); }
};

// Some boxes hold more for players of higher classes.
Amount grown(int box, boxTemplate_ column, boxTemplate_ rate) {
  Amount amount(cell(column, box));
  const int highest = readInt(cell(boxTemplate_::isAddGrade, box)).value_or(0),
            percent = readInt(cell(rate, box)).value_or(0);
  const int classes = std::min(highest, int(playerinfo::Data_int[playerinfo::ST_characterdata_int::grade]));
  amount.most += int(double(amount.most) * double(float(percent) / 100) * classes);
  return amount;
}

void addTile(Node grid, std::string_view sprite, const std::string& name, const Amount& amount) {
  if (amount.most < 1) return;
  const Node tile = GetPrefabsBase("DiceChest/DiceChest_Item", grid);
  tile.sprite("CardRank", sprite);
  tile.text("CardRankName", name);
  tile.text("CardNumber", amount.text());
}

}  // namespace

void showBoxContents(Node window, int box) {
  using enum boxTemplate_;
  window.text("TitleText", GetBoxTemplateData(box, name));
  GameManager::SetSpriteAndNameForReactionReward(std::to_string(int(goodsType::box)), std::to_string(box),
                                                 {.Obj = window.find("chest")});
  const Node grid = window.find("CardObject/Grid");
  for (int rarity = 0; rarity < 4; ++rarity) {
    const Amount cards = rarity < 3 ? grown(box, normalValue + rarity, normalrate + rarity) : Amount(cell(legendValue, box));
    addTile(grid, "Card" + std::to_string(rarity + 2), GetString("PB_TEXT_CARD" + std::to_string(rarity + 2)), cards);
  }
  for (const auto& [big, amount] : {std::pair{isBigRune1, runevalue1}, {isBigRune2, runevalue2}, {isBigRune3, runevalue3}}) {
    const goodsType type = cell(big, box) == "1" ? goodsType::bigRune : goodsType::rune;
    addTile(grid, cell(GoodsInfoTemplate_::icon, int(type)), GetGoodsInfoTemplateData(int(type), GoodsInfoTemplate_::name),
            Amount(cell(amount, box)));
  }
  addTile(grid, "IconGold", getGoodsName(std::to_string(int(goodsType::gold)), ""), grown(box, gold, goldrate));
  grid.get<Grid>()->reposition();
}

}  // namespace ProcessButton
