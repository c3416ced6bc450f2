#include "shortage.h"

#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "lobby/store/diamond_shop.h"
#include "lobby/store/store_page.h"
#include "net/reactions.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

// Closes the pop-up once the player has enough diamonds.
void NotEnoughDiaPopupDelete(const std::vector<std::string_view>&) {
  if (!notEnoughBtuObj || Lastpricevalue->empty()) return;
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::crystal] >= parseLong(*Lastpricevalue))
    destroyobj(notEnoughBtuObj, true);
}

const GameManager::Reactions reactions{{wire::ReactionType::buyGoldPopup, [](const auto&) { OnClickGoldMovePage(); }},
                                       {wire::ReactionType::buyDiaPopup, [](const auto&) { OnClickDiaMovePage(); }},
                                       {wire::ReactionType::NotEnoughDiaPopupDelete, NotEnoughDiaPopupDelete}};

}  // namespace

void OnClickGoldMovePage() {
  if (messageBoxpopup) return;
  openWindow(messageBoxpopup, "PopUp/DiceMessageBox", {}, {"BtnNo1", "BtnClose"});
  messageBoxpopup.text("TitleText", TextManager::GetString("GM_BELL"));
  messageBoxpopup.text("DescText", TextManager::GetString("PB_TEXT_MOVETOGOLD"));
  for (const char* button : {"BtnYes1", "BtnNo1"}) messageBoxpopup.show(button);
  onClick(messageBoxpopup.find("BtnYes1"), [] {
    destroy(messageBoxpopup);
    OnClickTopGoldAndDiaButton(diamondShop);
  });
}

void OnClickDiaMovePage() {
  OnButtonClickSoundPlay();
  openWindow(notEnoughBtuObj, "DiceShop/DiceNotEnough");
  notEnoughBtuObj.show("BtnGotoShop", areDiamondsSold());
  onClick(notEnoughBtuObj.find("BtnGotoShop"), [] {
    destroy(notEnoughBtuObj);
    DiaPurchasePopup();
  });
}

}  // namespace ProcessButton
