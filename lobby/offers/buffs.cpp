// The buffs for the next battles, shown beside the lobby's trophies with their number. A tap opens the shop that sells them.
#include "core/playerinfo.h"
#include "engine/grid.h"
#include "lobby/shell/lobby.h"
#include "lobby/store/store_page.h"
#include "net/answers.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/rewards.h"

namespace ProcessButton {
namespace {

using playerinfo::ST_characterdata_int;

struct Buff {
  ST_characterdata_int count;
  goodsType goods;
};
constexpr std::array buffs{Buff{ST_characterdata_int::ElementalBuff_Fire_M_Rate, goodsType::ElementalBuff_Fire_M_Rate},
                           Buff{ST_characterdata_int::ElementalBuff_Water_M_Rate, goodsType::ElementalBuff_Water_M_Rate},
                           Buff{ST_characterdata_int::BraveMarkBuff_M, goodsType::BraveMarkBuff_M},
                           Buff{ST_characterdata_int::CoopMarkBuff_M, goodsType::CoopMarkBuff_M}};

void UpdateLobbyBuffItem(Node page) {
  const Node grid = page.find("LobbyMenu/Buff/grid");
  clear(grid);
  for (const Buff& buff : buffs) {
    const int64_t count = playerinfo::Data_int[buff.count];
    const Node item = GetPrefabsBase("DiceLobby/Buff", grid);
    GameManager::SetSpriteAndNameForReactionReward({buff.goods, count}, {.Obj = item.find("Sprite")});
    item.text("Label", std::to_string(count));
    item.find("Sprite").setAlpha(count < 1 ? 0.4f : 1);
    onClick(item, OnClickTopGoldAndDiaButton, buffShop);
  }
  grid.get<Grid>()->reposition();
}

const LobbyPage self{UI_STATE::lobby, {.opened = UpdateLobbyBuffItem}};

void updateuserinfo(const GameManager::Record&) {
  if (const Node page = lobbyPage(UI_STATE::lobby)) UpdateLobbyBuffItem(page);
}
const GameManager::Records records{{wire::BT_::updateuserinfo, updateuserinfo}};

}  // namespace
}  // namespace ProcessButton
