#include "season_rewards.h"

#include "core/game_data_lookups.h"
#include "engine/grid.h"
#include "lobby/chests/box_contents.h"
#include "ui/rewards.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

struct Totals {
  std::map<std::pair<goodsType, int>, Amount> amounts;  // the best of each kind first

  void add(const Goods& won) {
    if (won.type != goodsType::box) return add(won.type, 0, {won.count, won.count});
    const wire::Box box = contentsOf(won.which);
    for (const wire::BoxPart& part : box.parts) add(part.type, part.rarity, amountOf(part));
    for (const Goods& further : box.further) add(further);
  }
  void add(goodsType type, int rarity, const Amount& amount) {
    Amount& sum = amounts[{type, -rarity}];
    sum = sum + amount;
  }
};

}  // namespace

void SettingGoodsInfoInBox(Node grid) {
  Totals all;
  for (const int row : GetUserTrophyRewardTemplate())
    if (const Goods reward = goodsIn(trophyReward_::vipRewardType, row)) all.add(reward);
  using enum goodsType;
  for (const goodsType type : {dice, rune, bigRune, composeStone, windEssence, FireEssence, gold, dia})
    for (const auto& [kind, amount] : all.amounts)
      if (kind.first == type) addTile(grid, type, -kind.second, amount);
  grid.get<Grid>()->reposition();
}

}  // namespace ProcessButton
