// The small buttons at both edges of the lobby's land, in its menu and in that of the map: offers, events, windows. A
// feature says which ones it has just now, in its own .cpp:
//
//   std::vector<LobbyButton> buttons() {
//     if (!isOnSale()) return {};
//     return {{.name = "FreePackage", .icon = "GiftBox", .text = GetString("UI_Offer_Refund"), .tap = ShowZeroStore}};
//   }
//   const LobbyButtons lobbyButtons{{LobbyEdge::right, 40, buttons}};
//
// It is asked every second, so buttons come and go, count down and get their red dots without being told.
#pragma once
#include "engine/registry.h"

namespace ProcessButton {

struct LobbyButton {
  std::string name;  // of its object
  std::string icon, text;
  std::function<void()> tap;
  int dot = 0;              // what is new or can be claimed behind it
  int64_t end = 0;          // of an offer: then it shows how much time is left, too
  bool shines = false;      // it has just come, or brings something
  bool withMinute = false;  // the time left is told to the minute, also above a day
};

enum class LobbyEdge { left, right, menu, mapMenu };
struct LobbyButtonsOf {
  LobbyEdge edge;
  int place;  // small ones come first
  std::vector<LobbyButton> (*now)();
};
using LobbyButtons = Entries<LobbyButtonsOf>;

void drawLobbyButtons();  // at once, when a second is too long
void drawMapMenu();

}  // namespace ProcessButton
