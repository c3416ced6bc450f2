// The menu behind the button in the corner of the lobby's upper bar.
#include "battle_history.h"
#include "lobby.h"
#include "lobby/profile/settings.h"
#include "lobby/social/friends.h"
#include "lobby/social/hall_of_fame.h"
#include "notices.h"
#include "post_box.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"

namespace ProcessButton {
namespace {

Node menuList() { return lobbyProfile().find("MenuList"); }

void OnClickMenuList() {
  OnButtonClickSoundPlay();
  menuList().show(!menuList().shown());
  if (menuList().shown()) BackKeyManager::SetBackKeyAction(menuList().find("Back"));
}

// Each entry closes the menu behind itself.
void bind(const char* entry, void (*open)()) {
  onClick(menuList().find(entry), [open] {
    menuList().hide();
    open();
  });
}

void bindAll(Node) {
  onClick(lobbyProfile().find("WorldMap"), OnClickMenuList);
  for (const char* around : {"Back", "Sprite"}) bind(around, OnButtonClickSoundPlay);
  bind("Grid/BtnRecord", lobbymenupopup_BattleRecord);
  bind("Grid/BtnNotice", lobbymenupopup_Notice);
  bind("Grid/BtnMail", lobbymenupopup_PostBox);
  bind("Grid/BtnFriend", OpenSociety);
  bind("Grid/BtnSetting", lobbymenupopup_Setting);
  bind("Grid/BtnRanking", OnClickHallofFameTempTrophyRank);
  bind("Grid/BtnWorldmap", [] { ChangeUIClick(UI_STATE::worldmap); });
}
const LobbyPage self{UI_STATE::lobby, {.built = bindAll}};

}  // namespace
}  // namespace ProcessButton
