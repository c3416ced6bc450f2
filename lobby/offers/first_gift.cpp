// The gift that comes with the player's very first purchase.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "lobby/shell/lobby_buttons.h"
#include "ui/click_binding.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

wire::Goods gift() { return GameDataManager::goodsIn(GameDataManager::systemDataTemplateID_::firstBillingReward, 1); }

void showfirstbillingPopUp() {
  static Window firstbillingpopupobj{Lasts::page};
  openWindow(firstbillingpopupobj, "Package/FirstChargePresent");
  const Node item = firstbillingpopupobj.find("Grid/FirstCharge_Item"), picture = item.find("Character");
  GameManager::SetSpriteAndNameForReactionReward(
      gift(),
      {.Obj = picture, .ObjName = item.find("Name"), .uiButton = picture, .legnedBoard = item.find("LegendDiceBorder")});
  onClick(firstbillingpopupobj.find("Buy/BuyTxt"), ChangeUI, UI_STATE::store);
}

std::vector<LobbyButton> lobbyButtons() {
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::checkFirstBilling] > 0 || !gift()) return {};
  return {{.name = "FirstCharge",
           .icon = "IconRewardBox",
           .text = TextManager::GetString("UI_Offer_First"),
           .tap = showfirstbillingPopUp}};
}
const LobbyButtons buttons{{LobbyEdge::left, 22, lobbyButtons}};

}  // namespace
}  // namespace ProcessButton
