#include "box_contents.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/tween.h"
#include "lobby/runes/runes.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"
#include "ui/windows.h"
#include "won_card.h"

using namespace GameDataManager;
using TextManager::GetString;
using wire::BoxPart;

namespace ProcessButton {
namespace {

Node addTile(Node grid, const Goods& goods) {
  const Node tile = GetPrefabsBase("DiceChest/DiceChest_Item", grid), number = tile.find("CardNumber");
  GameManager::SetSpriteAndNameForReactionReward(goods, {.Obj = tile.find("CardRank"),
                                                         .ObjName = tile.find("CardRankName"),
                                                         .Count = number,
                                                         .Amount = goods.isPlain() ? number : Node{}});
  return tile;
}

void openChances(goodsType type, const std::vector<wire::Chance>& kinds) {
  static Window window{Lasts::page};
  openWindow(window, "DiceChest/Chestinfo_Item");
  int64_t totalWeight = 0;
  for (const wire::Chance& kind : kinds) totalWeight += kind.weight;
  const Node grid = window.find("Scroll/Grid");
  for (const wire::Chance& kind : kinds) {
    const Node item = GetPrefabsBase("DiceChest/ChestInfoItem_Item", grid);
    GameManager::SetSpriteAndNameForReactionReward({type, kind.row},
                                                   {.Obj = item.find("IconCharacter"), .ObjName = item.find("Name")});
    item.show("LegendDiceBorder", rarityOf({type, kind.row}) == Rarity::legendary);
    item.text("percent", std::to_string(kind.weight * 100 / totalWeight) + "%");
    item.show("Or", &kind != &kinds.back());
  }
  grid.get<Grid>()->reposition();
}

// Shows the runes' stars, such as "★1 ~ 2", and names their colour if all of them share one.
void describeRunes(Node tile, const BoxPart& part) {
  std::set<int> grades, colours;
  for (const wire::Chance& kind : part.kinds) {
    const RuneKind rune{kind.row, part.type == goodsType::bigRune};
    grades.insert(rune.grade() + 1);
    colours.insert(rune.colour());
  }
  const std::string lowest = "★" + std::to_string(*grades.begin());
  tile.text("Stars", grades.size() > 1 ? lowest + " ~ " + std::to_string(*grades.rbegin()) : lowest);
  if (colours.size() == 1) tile.text("CardRankName", nameOfColour(*colours.begin(), part.type == goodsType::bigRune));
}

void addPart(Node grid, const BoxPart& part, const Amount& amount) {
  const bool isKnown = part.kinds.size() == 1;
  const Node tile = isKnown ? addTile(grid, Goods(part.type, part.kinds[0].row, amount.max))
                            : addTile(grid, part.type, part.rarity, amount);
  if (amount.min < amount.max) tile.text("CardNumber", "0 ~ " + Util::ToPrice(amount.max));
  if (isKnown) return;
  if (part.type == goodsType::rune || part.type == goodsType::bigRune) describeRunes(tile, part);
  if (!part.isListed) return;
  tile.show("Information");
  onClick(tile.find("Information"), [type = part.type, kinds = part.kinds] { openChances(type, kinds); });
}

// Adds the goods that every box holds. If it holds rented dice, returns their time, such as "Borrowed 3d".
std::string addFixedGoods(Node grid, const std::vector<Goods>& fixed, int64_t boxes) {
  std::string rentalText;
  for (Goods goods : fixed) {
    goods.count *= boxes;
    const Node tile = addTile(grid, goods);
    if (goods.seconds > 0) rentalText = GetString("PB_TEXT_RENTALPERIOD") + " " + tile.textOf("CardNumber");
  }
  return rentalText;
}

// Shrinks the window, which has room for three lines of goods and a button, to what it shows.
void shrinkToFit(Node window, const Grid& grid) {
  const int lines = (grid.node().childCount() + grid.perLine - 1) / grid.perLine;
  shrinkWindow(window, grid.cell.y * float(std::max(3 - lines, 0)), {"Ribbon", "TitleText", "BtnClose", "chest", "Total"},
               {"Buy"});
  if (!window.shown("Buy"))
    shrinkWindow(window, 110, {"Ribbon", "TitleText", "BtnClose", "chest", "Total", "CardObject"}, {});
}

void dropIn(Node chest) {
  const auto tween = chest.get<TweenPosition>();
  if (!tween) return;  // the template of an older server has no animation here
  tween->to = chest.position();
  tween->from = tween->to + Vec2{0, 60};
  tween->restart();
}

Amount sumOf(const std::vector<BoxPart>& parts, goodsType type) {
  Amount sum;
  for (const BoxPart& part : parts)
    if (part.type == type) sum = sum + amountOf(part);
  return sum;
}

// Returns a text such as "Dice cards x61 ~ 62, Runes x1".
std::string totals(const std::vector<BoxPart>& parts, int64_t boxes) {
  std::string text;
  for (const auto& [type, key] : {std::pair{goodsType::dice, "PB_TEXT_TOTALGETCHARACTER"},
                                  {goodsType::rune, "PB_TEXT_TOTALGETRUNE"},
                                  {goodsType::bigRune, "PB_TEXT_TOTALGETBOSSRUNE"},
                                  {goodsType::SkinDice, "PB_TEXT_TOTALGETSKIN"}}) {
    const Amount sum = sumOf(parts, type) * boxes;
    if (sum.max > 0) text += (text.empty() ? "" : ", ") + GetString(key) + " " + sum.text();
  }
  return text;
}

const bool registered = onRewardTap(goodsType::box, [](int box) { openBoxContents(box); });

}  // namespace

std::string Amount::text() const { return "x" + Util::ToPrice(min) + (min == max ? "" : " ~ " + Util::ToPrice(max)); }

wire::Box contentsOf(int box) {
  return wire::readBox(tables(), box,
                       {playerinfo::Data_int[playerinfo::ST_characterdata_int::grade],
                        playerinfo::Data_string[playerinfo::ST_characterdata_string::summonHiddenHero]});
}

Amount amountOf(const BoxPart& part) { return {part.percent < 100 ? 0 : part.count, part.count}; }

Node addTile(Node grid, goodsType type, int rarity, const Amount& amount) {
  const Node tile = GetPrefabsBase("DiceChest/DiceChest_Item", grid);
  if (rarity > 0) {
    const std::string place = std::to_string(rarity + 1);
    tile.sprite("CardRank", "Card" + place + (type == goodsType::SkinDice ? "Skin" : ""));
    tile.text("CardRankName", GetString("PB_TEXT_CARD" + place));
  } else {
    tile.sprite("CardRank", cell(GoodsInfoTemplate_::icon, int(type)));
    tile.text("CardRankName", GetGoodsInfoTemplateData(int(type), GoodsInfoTemplate_::name));
  }
  tile.text("CardNumber", Goods(type, 1).isPlain() ? Util::ToPrice(amount.max) : amount.text());
  return tile;
}

Amount cardsIn(int box) { return sumOf(contentsOf(box).parts, goodsType::dice); }

void countCards(Node grid, int box) {
  for (const Node card : grid.children()) card.hide();
  for (const BoxPart& part : contentsOf(box).parts) {
    if (part.type != goodsType::dice) continue;
    const Node card = grid.find("Card" + std::to_string(part.rarity));
    card.show();
    card.text("Label", amountOf(part).text());
  }
  grid.get<Grid>()->reposition();
}

void showBoxContents(Node window, const Goods& boxes, bool bestFirst) {
  window.text("TitleText", getGoodsName(boxes) + (boxes.count > 1 ? " x" + std::to_string(boxes.count) : ""));
  GameManager::SetSpriteAndNameForReactionReward({goodsType::box, boxes.which}, {.Obj = window.find("chest")});
  const Node grid = window.find("CardObject/Grid");
  wire::Box contents = contentsOf(boxes.which);
  std::ranges::stable_sort(contents.parts, {}, [&](const BoxPart& part) {  // gold and other amounts, then dice, runes, skins
    return std::tuple(!part.kinds.empty(), part.type, bestFirst ? -part.rarity : part.rarity);
  });
  const std::string rentalText = addFixedGoods(grid, contents.further, boxes.count);
  for (const BoxPart& part : contents.parts) addPart(grid, part, amountOf(part) * boxes.count);
  const std::string sums = totals(contents.parts, boxes.count);
  window.findOptional("Total").text(sums.empty() ? rentalText : sums);
  grid.get<Grid>()->reposition();
  if (!window.findOptional("Frame")) return;
  shrinkToFit(window, *grid.get<Grid>());
  dropIn(window.find("chest"));
}

void openBoxContents(int box, const BoxButton& button) {
  static Window window{Lasts::page};
  // A box with a button must still be earned, so it opens without the sound.
  if (button.text.empty()) SoundManager::PlaySoundStartPoint(SoundType::SE_BoxDrop, 0.3f);
  openWindow(window, "MenuTap/DiceStoreBox", {}, {"BtnClose", "Buy"});
  window.show("Buy", !button.text.empty());
  window.sprite("Buy/Icon", button.icon);
  window.text("Buy/Label", button.text);
  if (button.onTap)
    onClick(window.find("Buy"), [onTap = button.onTap] {
      destroy(window);
      onTap();
    });
  showBoxContents(window, {goodsType::box, box});
}

}  // namespace ProcessButton
