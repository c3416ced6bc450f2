#include "season_rewards.h"

#include "core/game_data_lookups.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby/chests/box_contents.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

struct Total {
  int64_t most = 0, lucky = 0;  // of those

  void add(const Amount& amount) {
    most += amount.most;
    lucky += amount.most - amount.least;
  }
  std::string text() const { return lucky > 0 ? formatText("x{0} ~ {1}", most - lucky, most) : "x" + toText(most, "N0"); }
};

struct Totals {
  std::array<Total, 4> cards;  // from common to legendary
  std::map<goodsType, Total> goods;

  void add(const Goods& won) {
    if (won.type == goodsType::box) GetBoxGoods(won.which);
    else goods[won.type].most += won.count;
  }
  void GetBoxGoods(int box) {
    using enum boxTemplate_;
    for (int rarity = 0; rarity < 4; ++rarity) cards[size_t(rarity)].add(inBox(box, normalValue + rarity));
    for (const auto& [type, column] :
         {std::pair{goodsType::gold, gold}, {goodsType::dia, dia}, {goodsType::composeStone, compose}})
      goods[type].add(inBox(box, column));
    for (int slot = 0; slot < 3; ++slot) {
      const int columns = slot * (int(isBigRune2) - int(isBigRune1));
      goods[cell(isBigRune1 + columns, box) == "1" ? goodsType::bigRune : goodsType::rune].add(
          inBox(box, runevalue1 + columns));
    }
    for (const Goods& more : wire::readGoods(cell(meterial, box), '*', '#')) add(more);
  }
};

void addTile(Node grid, std::string_view sprite, const std::string& name, const Total& total) {
  if (total.most < 1) return;
  const Node tile = GetPrefabsBase("DiceChest/DiceChest_Item", grid);
  tile.sprite("CardRank", sprite);
  tile.text("CardRankName", name);
  tile.text("CardNumber", total.text());
}

}  // namespace

void SettingGoodsInfoInBox(Node grid) {
  Totals all;
  for (const int row : GetUserTrophyRewardTemplate())
    if (const Goods reward = goodsIn(trophyReward_::vipRewardType, row)) all.add(reward);
  for (int rarity = 3; rarity >= 0; --rarity) {
    const std::string card = std::to_string(rarity + 2);
    addTile(grid, "Card" + card, TextManager::GetString("PB_TEXT_CARD" + card), all.cards[size_t(rarity)]);
  }
  for (const auto& [type, total] : all.goods)
    addTile(grid, cell(GoodsInfoTemplate_::icon, int(type)), GetGoodsInfoTemplateData(int(type), GoodsInfoTemplate_::name),
            total);
  grid.get<Grid>()->reposition();
}

}  // namespace ProcessButton
