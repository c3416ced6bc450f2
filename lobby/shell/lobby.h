// The lobby's five pages, side by side: store, dice, lobby, guild, events. Each is described in the .cpp of its screen:
//
//   const LobbyPage dice{UI_STATE::dicesetting, "DiceSetting/DiceSetting", {.built = bindButtons, .opened = showDice}};
#pragma once
#include "engine/node.h"
#include "screens.h"

namespace ProcessButton {

struct LobbyPage {
  struct Steps {
    void (*built)(Node page) = nullptr;    // once, when the lobby is built anew
    void (*opened)(Node page) = nullptr;   // each time the player comes to it
  };
  LobbyPage(UI_STATE state, const char* templateName, Steps steps);
};

Node lobbyPage(UI_STATE state);            // none while the lobby isn't there

}  // namespace ProcessButton
