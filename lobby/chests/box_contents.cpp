#include "box_contents.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "ui/animations.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Node addTile(Node grid) { return GetPrefabsBase("DiceChest/DiceChest_Item", grid); }

void addTile(Node grid, std::string_view sprite, const std::string& name, const Amount& amount) {
  if (amount.most < 1) return;
  const Node tile = addTile(grid);
  tile.sprite("CardRank", sprite);
  tile.text("CardRankName", name);
  tile.text("CardNumber", amount.text());
}

void addTile(Node grid, const Goods& goods) {
  const Node tile = addTile(grid), picture = tile.find("CardRank");
  GameManager::SetSpriteAndNameForReactionReward(
      goods, {.Obj = picture, .ObjName = tile.find("CardRankName"), .Count = tile.find("CardNumber")});
}

// A cell that names one kind for certain: "30", not "0", "-1" or "30*2#36*1"
int onlyOne(std::string_view cell) { return std::max(readInt(cell).value_or(0), 0); }

// A rarity of dice or skins.
void addCards(Node grid, int rarity, const Amount& amount, const Goods& fixed, const std::string& sprite) {
  if (amount.most < 1) return;
  if (rarity == 3 && fixed.which > 0) return addTile(grid, Goods(fixed.type, fixed.which, amount.most));
  addTile(grid, sprite, GetString("PB_TEXT_CARD" + std::to_string(rarity + 2)), amount);
}

// "1 ~ 2-star Red Rune"
void addRunes(Node grid, int box, int slot) {
  using enum boxTemplate_;
  constexpr int columns = int(isBigRune2) - int(isBigRune1);
  const auto at = [=](boxTemplate_ column) { return cell(column + slot * columns, box); };
  const Amount amount = inBox(box, runevalue1 + slot * columns);
  if (at(runegrade1).empty() || amount.most < 1) return;
  const bool big = at(isBigRune1) == "1";
  if (const int fixed = onlyOne(at(fixedrune1)))
    return addTile(grid, Goods(big ? goodsType::bigRune : goodsType::rune, fixed, amount.most));
  std::set<int> stars;
  for (const auto grade : split(at(runegrade1), '#'))
    if (const auto number = readInt(split(grade, '*')[0]).value_or(-1); number >= 0) stars.insert(number + 1);
  std::string kind;
  if (!stars.empty()) kind = std::to_string(*stars.begin());
  if (stars.size() > 1) kind += " ~ " + std::to_string(*stars.rbegin());
  if (!stars.empty()) kind += GetString("PB_TEXT_STAR") + " ";
  constexpr std::array colours{"PB_TEXT_REDRUNE2", "PB_TEXT_YELLOWRUNE2", "PB_TEXT_BLUERUNE2"};
  if (const auto colour = readInt(at(runetype1)).value_or(-1); colour >= 0)
    kind += GetString(colours.at(size_t(colour))) + " ";
  addTile(grid, cell(GoodsInfoTemplate_::icon, int(big ? goodsType::bigRune : goodsType::rune)),
          kind + GetString(big ? "PB_TEXT_BIGRUNE" : "PB_TEXT_RUNE"), amount);
}

const bool taps = onRewardTap(goodsType::box, openBoxContents);

}  // namespace

std::string Amount::text() const { return (certain ? "x" : "0 ~ ") + std::to_string(most); }

Amount inBox(int box, boxTemplate_ column) {
  using enum boxTemplate_;
  static const std::map<boxTemplate_, boxTemplate_> growth{{gold, goldrate},          {dia, diarate},
                                                           {normalValue, normalrate}, {rareValue, rarerate},
                                                           {uniqueValue, uniquerate}, {skinnormalValue, normalrate},
                                                           {skinrareValue, rarerate}, {skinuniqueValue, uniquerate}};
  const auto parts = split(cell(column, box), '#');
  Amount amount{readInt(parts[0]).value_or(0), parts.size() == 1};
  const auto rate = growth.find(column);
  if (rate == growth.end()) return amount;
  const int highest = readInt(cell(isAddGrade, box)).value_or(0), percent = readInt(cell(rate->second, box)).value_or(0);
  const int classes = std::min(highest, int(playerinfo::Data_int[playerinfo::ST_characterdata_int::grade]));
  amount.most += int(double(amount.most) * double(float(percent) / 100) * classes);
  return amount;
}

void showBoxContents(Node window, int box, bool bestFirst) {
  using enum boxTemplate_;
  window.text("TitleText", GetBoxTemplateData(box, name));
  GameManager::SetSpriteAndNameForReactionReward({goodsType::box, box}, {.Obj = window.find("chest")});
  const Node grid = window.find("CardObject/Grid");
  for (const auto& [type, column] :
       {std::pair{goodsType::gold, gold}, {goodsType::dia, dia}, {goodsType::composeStone, compose}})
    addTile(grid, cell(GoodsInfoTemplate_::icon, int(type)), getGoodsName({type, 0}), inBox(box, column));
  for (const Goods& goods : wire::readGoods(cell(meterial, box), '*', '#')) addTile(grid, goods);
  const Goods die(goodsType::dice, onlyOne(cell(fixedDice, box))), skin(goodsType::SkinDice, onlyOne(cell(fixedskin, box)));
  const auto addAll = [&](boxTemplate_ first, const Goods& fixed, const std::string& sprite) {
    for (int place = 0; place < 4; ++place) {
      const int rarity = bestFirst ? 3 - place : place;
      addCards(grid, rarity, inBox(box, first + rarity), fixed, "Card" + std::to_string(rarity + 2) + sprite);
    }
  };
  addAll(normalValue, die, "");
  for (int slot = 0; slot < 3; ++slot) addRunes(grid, box, slot);
  addAll(skinnormalValue, skin, "Skin");
  grid.get<Grid>()->reposition();
}

void openBoxContents(int box) {
  static Window window{Until::page};
  openWindow(window, "MenuTap/DiceStoreBox");
  window.find("Buy").hide();
  showBoxContents(window, box);
}

}  // namespace ProcessButton
