// The lobby's five pages, side by side: store, dice, lobby, guild, events. The .cpp of each screen defines its page. Other
// features add steps of their own to a page on which they have a button or a picture. Steps may run in any order.
//
//   const LobbyPage dice{UI_STATE::dicesetting, "DiceSetting/DiceSetting", {.built = bindButtons, .opened = showDice}};
//   const LobbyPage lobbySteps{UI_STATE::lobby, {.built = bindButtons}};
#pragma once
#include "engine/component.h"
#include "ui/screens.h"

namespace ProcessButton {

struct LobbyPage {
  struct Steps {
    void (*built)(Node page) = nullptr;   // when the lobby is built, again after each battle
    void (*opened)(Node page) = nullptr;  // each time the player opens the page
    void (*left)(Node page) = nullptr;    // when the player goes to another page or screen
  };
  LobbyPage(UI_STATE state, const char* templateName, Steps steps);
  LobbyPage(UI_STATE state, Steps steps);
};

Node lobbyPage(UI_STATE state);  // none while there is no lobby
Node lobbyMenu();                // the bar below the pages, "base/DiceLobbyMenu"
Node lobbyProfile();             // the bar above them, "base/DiceLobbyProfile"
Ref<Component> lobby();          // routines started on it end when a battle or the map opens

void stretchList(Node scrollView, float share = 1);  // gives a list the extra height of a longer screen, or a share of it
void growList(Node scrollView, float above, float below);

}  // namespace ProcessButton
