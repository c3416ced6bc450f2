#include "box_contents.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby/collection/hidden_heroes.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "ui/windows.h"

using namespace GameDataManager;
using TextManager::GetString;

namespace ProcessButton {
namespace {

Node addTile(Node grid) { return GetPrefabsBase("DiceChest/DiceChest_Item", grid); }

Node addTile(Node grid, std::string_view sprite, const std::string& name, const Amount& amount) {
  if (amount.most < 1) return {};
  const Node tile = addTile(grid);
  tile.sprite("CardRank", sprite);
  tile.text("CardRankName", name);
  tile.text("CardNumber", amount.text());
  return tile;
}

Node addTile(Node grid, const Goods& goods) {
  const Node tile = addTile(grid), picture = tile.find("CardRank");
  GameManager::SetSpriteAndNameForReactionReward(
      goods, {.Obj = picture, .ObjName = tile.find("CardRankName"), .Count = tile.find("CardNumber")});
  return tile;
}

// A cell that names one kind for certain: "30", not "0", "-1" or "30*2#36*1"
int onlyOne(std::string_view cell) { return std::max(readInt(cell).value_or(0), 0); }

// Legendary ones of a few kinds, "30*2#36#39", with their weights where those are not the usual ones: how likely each is.
// Woken heroes come as often as one of these dice.
void openChances(goodsType type, std::string_view kinds) {
  static Window window{Lasts::page};
  openWindow(window, "DiceChest/Chestinfo_Item");
  std::vector<std::pair<int, float>> chances;
  float sum = 0;
  for (const auto kind : split(kinds, '#')) {
    const auto parts = split(kind, '*');
    const int row = readInt(parts[0]).value_or(0);
    if (row < 1) continue;
    const auto usual = type == goodsType::dice ? cell(diceTemplate_::rate, row) : cell(SkinDiceTemplate_::rate, row);
    const float weight = readFloat(parts.size() > 1 ? parts[1] : usual).value_or(0);
    chances.emplace_back(row, weight);
    sum += weight;
  }
  for (int condition = 1; type == goodsType::dice && condition < rows(Table::HiddenHeroCondition); ++condition) {
    if (!isWoken(condition)) continue;
    chances.emplace_back(number(HiddenHeroCondition_::hiddenHero, condition), chances.front().second);
    sum += chances.front().second;
  }
  const Node grid = window.find("Scroll/Grid");
  for (const auto& [row, weight] : chances) {
    const Node item = GetPrefabsBase("DiceChest/ChestInfoItem_Item", grid);
    const float share = sum > 0 ? weight / sum : 1 / float(chances.size());
    GameManager::SetSpriteAndNameForReactionReward({type, row},
                                                   {.Obj = item.find("IconCharacter"), .ObjName = item.find("Name")});
    item.text("percent", std::to_string(int(share * 100)) + "%");
  }
  grid.get<Grid>()->reposition();
}

// A rarity of dice or skins.
void addCards(Node grid, int rarity, const Amount& amount, goodsType type, std::string_view kinds) {
  if (amount.most < 1) return;
  const bool isLegendary = rarity == 3;
  if (const int only = onlyOne(kinds); isLegendary && only > 0) {
    addTile(grid, Goods(type, only, amount.most));
    return;
  }
  const std::string sprite = "Card" + std::to_string(rarity + 2) + (type == goodsType::SkinDice ? "Skin" : "");
  const Node tile = addTile(grid, sprite, GetString("PB_TEXT_CARD" + std::to_string(rarity + 2)), amount);
  if (!isLegendary || split(kinds, '#').size() < 2) return;
  tile.show("Information");
  onClick(tile.find("Information"), [type, list = std::string(kinds)] { openChances(type, list); });
}

// "★1 ~ 2", of the grades "0#1" or "0*3#1*1"; any: nothing
std::string starsOf(std::string_view grades) {
  std::set<int> stars;
  for (const auto grade : split(grades, '#'))
    if (const auto number = readInt(split(grade, '*')[0]).value_or(-1); number >= 0) stars.insert(number + 1);
  if (stars.empty()) return "";
  const std::string least = "★" + std::to_string(*stars.begin());
  return stars.size() > 1 ? least + " ~ " + std::to_string(*stars.rbegin()) : least;
}

void addRunes(Node grid, int box, int slot, int boxes, Amount& runes, Amount& bigRunes) {
  using enum boxTemplate_;
  constexpr int columns = int(isBigRune2) - int(isBigRune1);
  const auto at = [=](boxTemplate_ column) { return cell(column + slot * columns, box); };
  const Amount amount = inBox(box, runevalue1 + slot * columns) * boxes;
  if (at(runegrade1).empty() || amount.most < 1) return;
  const bool big = at(isBigRune1) == "1";
  Amount& sum = big ? bigRunes : runes;
  sum = sum + amount;
  const goodsType type = big ? goodsType::bigRune : goodsType::rune;
  if (const int fixed = onlyOne(at(fixedrune1))) {
    addTile(grid, Goods(type, fixed, amount.most));
    return;
  }
  constexpr std::array colours{"PB_TEXT_REDRUNE", "PB_TEXT_YELLOWRUNE", "PB_TEXT_BLUERUNE"};
  const int colour = readInt(at(runetype1)).value_or(-1);
  const std::string kind = colour < 0
                               ? GetGoodsInfoTemplateData(int(type), GoodsInfoTemplate_::name)
                               : GetString(colours.at(size_t(colour))) + GetString(big ? "PB_TEXT_BIGRUNE" : "PB_TEXT_RUNE");
  addTile(grid, cell(GoodsInfoTemplate_::icon, int(type)), kind, amount).text("Stars", starsOf(at(runegrade1)));
}

// Returns for how long dice are lent: "Borrowed for 3 days".
std::string addPlainGoods(Node grid, int box, int boxes) {
  using enum boxTemplate_;
  for (const auto& [type, column] :
       {std::pair{goodsType::gold, gold}, {goodsType::dia, dia}, {goodsType::composeStone, compose}})
    addTile(grid, cell(GoodsInfoTemplate_::icon, int(type)), getGoodsName({type, 0}), inBox(box, column) * boxes);
  std::string lent;
  for (Goods goods : wire::readGoods(cell(meterial, box), '*', '#')) {
    goods.count *= boxes;
    const Node tile = addTile(grid, goods);
    if (goods.seconds > 0) lent = GetString("PB_TEXT_RENTALPERIOD") + " " + tile.textOf("CardNumber");
  }
  return lent;
}

// The window has room for three lines.
void fit(Node window, const Grid& grid) {
  const int lines = (grid.node().childCount() + grid.perLine - 1) / grid.perLine;
  lower(window, grid.cell.y * float(std::max(3 - lines, 0)), {"Ribbon", "TitleText", "BtnClose", "chest", "Total"}, {"Buy"});
}

// "Dice cards x61 ~ 62, Runes x1"
std::string totals(std::initializer_list<std::pair<const char*, Amount>> sums) {
  std::string text;
  for (const auto& [key, sum] : sums)
    if (sum.most > 0) text += (text.empty() ? "" : ", ") + GetString(key) + " " + sum.text();
  return text;
}

const bool taps = onRewardTap(goodsType::box, [](int box) { openBoxContents(box); });

}  // namespace

std::string Amount::text() const {
  return least == most ? "x" + Util::ToPrice(most) : Util::ToPrice(least) + " ~ " + Util::ToPrice(most);
}

Amount inBox(int box, boxTemplate_ column) {
  using enum boxTemplate_;
  static const std::map<boxTemplate_, boxTemplate_> growth{{gold, goldrate},          {dia, diarate},
                                                           {normalValue, normalrate}, {rareValue, rarerate},
                                                           {uniqueValue, uniquerate}, {skinnormalValue, normalrate},
                                                           {skinrareValue, rarerate}, {skinuniqueValue, uniquerate}};
  const auto parts = split(cell(column, box), '#');
  int most = readInt(parts[0]).value_or(0);
  if (const auto rate = growth.find(column); rate != growth.end()) {
    const int highest = readInt(cell(isAddGrade, box)).value_or(0), percent = readInt(cell(rate->second, box)).value_or(0);
    const int classes = std::min(highest, int(playerinfo::Data_int[playerinfo::ST_characterdata_int::grade]));
    most += int(double(most) * double(float(percent) / 100) * classes);
  }
  return {parts.size() > 1 ? 0 : most, most};
}

Amount cardsIn(int box) {
  Amount sum;
  for (int rarity = 0; rarity < 4; ++rarity) sum = sum + inBox(box, boxTemplate_::normalValue + rarity);
  return sum;
}

void countCards(Node grid, int box) {
  for (int rarity = 0; rarity < 4; ++rarity) {
    const Node card = grid.find("Card" + std::to_string(rarity + 1));
    const Amount amount = inBox(box, boxTemplate_::normalValue + rarity);
    card.show(amount.most > 0);
    card.text("Label", amount.text());
  }
  grid.get<Grid>()->reposition();
}

void showBoxContents(Node window, const Goods& boxes, bool bestFirst) {
  using enum boxTemplate_;
  const int box = boxes.which, count = int(boxes.count);
  window.text("TitleText", getGoodsName(boxes) + (count > 1 ? " x" + std::to_string(count) : ""));
  GameManager::SetSpriteAndNameForReactionReward({goodsType::box, box}, {.Obj = window.find("chest")});
  const Node grid = window.find("CardObject/Grid");
  const std::string lent = addPlainGoods(grid, box, count);
  const auto addAll = [&](boxTemplate_ first, goodsType type, std::string_view kinds) {
    Amount sum;
    for (int place = 0; place < 4; ++place) {
      const int rarity = bestFirst ? 3 - place : place;
      const Amount amount = inBox(box, first + rarity) * count;
      addCards(grid, rarity, amount, type, kinds);
      sum = sum + amount;
    }
    return sum;
  };
  Amount runes, bigRunes;
  const Amount dice = addAll(normalValue, goodsType::dice, cell(fixedDice, box));
  for (int slot = 0; slot < 3; ++slot) addRunes(grid, box, slot, count, runes, bigRunes);
  const Amount skins = addAll(skinnormalValue, goodsType::SkinDice, cell(fixedskin, box));
  const std::string sums = totals({{"PB_TEXT_TOTALGETCHARACTER", dice},
                                   {"PB_TEXT_TOTALGETRUNE", runes},
                                   {"PB_TEXT_TOTALGETBOSSRUNE", bigRunes},
                                   {"PB_TEXT_TOTALGETSKIN", skins}});
  window.findOptional("Total").text(sums.empty() ? lent : sums);
  grid.get<Grid>()->reposition();
  if (window.findOptional("Frame")) fit(window, *grid.get<Grid>());
}

void openBoxContents(int box, const BoxButton& button) {
  static Window window{Lasts::page};
  openWindow(window, "MenuTap/DiceStoreBox", {}, {"BtnClose", "Buy"});
  window.show("Buy", !button.text.empty());
  window.sprite("Buy/Icon", button.icon);
  window.text("Buy/Label", button.text);
  if (button.leadsTo)
    onClick(window.find("Buy"), [leadsTo = button.leadsTo] {
      destroy(window);
      leadsTo();
    });
  showBoxContents(window, {goodsType::box, box});
}

}  // namespace ProcessButton
