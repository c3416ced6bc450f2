// Extra rewards, which the server adds to a battle's result line by line.
#include "battle/base/mode.h"
#include "battle/results/fight.h"
#include "battle/results/result_panel.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

using namespace GameDataManager;

namespace {

// The fields: kind, goods, amount, amount without bonus, and either the buff that raised it or the die that it is for.
void AddBattleResultGridItem(const GameManager::Record& record) {
  if (!fight::isForShownBattle()) return;  // it belongs to an earlier battle
  const auto values = GameManager::parts(record.data, '#', 5);
  const int goods = parseInt(values[1]), total = parseInt(values[2]), second = parseInt(values[4]);
  if (goods == int(wire::goodsType::CoopMark)) {
    GameManager::coopMarkEventTotalReward = total;
    GameManager::coopMarkEventBaseReward = parseInt(values[3]);
  }
  const auto battle = BattleMode::current;
  if (!battle || !battle->resultobj || total < 1) return;
  const bool withBuff = values[0] == "1";
  const Node grid = battle->resultobj.find("ScrollTotal/Grid"),
             tile = ProcessButton::GetPrefabsBase("Dice/ResultScore_item", grid),
             part = tile.find(withBuff ? "type1" : "type2");
  grid.get<Grid>()->reposition();
  ProcessButton::onClick(tile, ProcessButton::openGoods, wire::Goods{wire::goodsType(goods), total});  // explains the goods
  part.show();
  part.sprite("Sprite", cell(GoodsInfoTemplate_::icon, goods));
  part.text("Label", "+" + Util::ToPrice(total));
  if (withBuff) {
    part.sprite("Sprite (1)", cell(GoodsInfoTemplate_::icon, second));
    part.text("Text", GetGoodsInfoTemplateData(second, GoodsInfoTemplate_::name));
    part.text("number", std::to_string(playerinfo::GetUserGoodsInfo(second)));
    return;
  }
  part.show("BannedMaterial", second > 0);
  if (second > 0) ProcessButton::SetDiceImage(part.find("Sprite"), cell(diceTemplate_::icon, second));
}

const GameManager::Records records{{wire::BT_::AddBattleResultGridItem, AddBattleResultGridItem}};

}  // namespace
