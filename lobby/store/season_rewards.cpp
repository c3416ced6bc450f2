#include "season_rewards.h"

#include "core/game_data_lookups.h"
#include "engine/grid.h"
#include "lobby/chests/box_contents.h"
#include "ui/rewards.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

struct Totals {
  std::map<std::pair<int, goodsType>, Amount> amounts;  // of legendary cards first, of what has no rarity last

  void add(const Goods& won) {
    if (won.type != goodsType::box) return add(won.type, 0, {won.count, won.count});
    const wire::Box box = contentsOf(won.which);
    for (const wire::BoxPart& part : box.parts) add(part.type, part.rarity, amountOf(part));
    for (const Goods& further : box.further) add(further);
  }
  void add(goodsType type, int rarity, const Amount& amount) {
    Amount& sum = amounts[{-rarity, type}];
    sum = sum + amount;
  }
};

}  // namespace

void SettingGoodsInfoInBox(Node grid) {
  Totals all;
  for (const int row : GetUserTrophyRewardTemplate())
    if (const Goods reward = goodsIn(trophyReward_::vipRewardType, row)) all.add(reward);
  for (const auto& [kind, amount] : all.amounts) addTile(grid, kind.second, -kind.first, amount);
  grid.get<Grid>()->reposition();
}

}  // namespace ProcessButton
