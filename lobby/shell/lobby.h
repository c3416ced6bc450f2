// The lobby's five pages, side by side: store, dice, lobby, guild, events. Each is described in the .cpp of its screen, and
// whoever has a button or a picture on a page adds steps of its own. These may run in any order.
//
//   const LobbyPage dice{UI_STATE::dicesetting, "DiceSetting/DiceSetting", {.built = bindButtons, .opened = showDice}};
//   const LobbyPage lobbyItself{UI_STATE::lobby, {.built = bindButtons}};
#pragma once
#include "engine/component.h"
#include "ui/screens.h"

namespace ProcessButton {

struct LobbyPage {
  struct Steps {
    void (*built)(Node page) = nullptr;   // the lobby is built anew after each battle
    void (*opened)(Node page) = nullptr;  // each time the player comes to it
    void (*left)(Node page) = nullptr;    // to another page or screen
  };
  LobbyPage(UI_STATE state, const char* templateName, Steps steps);
  LobbyPage(UI_STATE state, Steps steps);
};

Node lobbyPage(UI_STATE state);  // none while the lobby isn't there
Node lobbyMenu();                // the bar below the pages, "base/DiceLobbyMenu"
Node lobbyProfile();             // the bar above them, "base/DiceLobbyProfile"
Ref<Component> lobby();          // its routines end when a battle or the map is entered

void stretchList(Node scrollView, float share = 1);  // on a longer screen a page's list has more room, or a share of it
void growList(Node scrollView, float above, float below);

}  // namespace ProcessButton
