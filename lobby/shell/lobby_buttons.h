// The small buttons at both edges of the lobby's land, in the lobby's menu and in the map's: offers, events, windows. Each
// feature has a function in its own .cpp that returns its current buttons:
//
//   std::vector<LobbyButton> buttons() {
//     if (!isOnSale()) return {};
//     return {{.name = "FreePackage", .icon = "GiftBox", .text = GetString("UI_Offer_Refund"), .tap = ShowZeroStore}};
//   }
//   const LobbyButtons lobbyButtons{{LobbyEdge::right, 40, buttons}};
//
// The lobby calls this function every second, so buttons appear, count down, get red dots and disappear by themselves.
#pragma once
#include "engine/registry.h"

namespace ProcessButton {

struct LobbyButton {
  std::string name;  // of the button's object
  std::string icon, text;
  std::function<void()> tap;
  int dot = 0;                 // number of new or claimable things behind the button
  int64_t end = 0;             // when the offer ends; the button shows the time left. 0: no end
  bool isHighlighted = false;  // it is new, or there is something to claim
  bool withMinute = false;     // shows the minutes left even if there is more than a day
};

enum class LobbyEdge { left, right, menu, mapMenu };
struct LobbyButtonSource {
  LobbyEdge edge;
  int order;  // the button with the lowest number comes first
  std::vector<LobbyButton> (*buttons)();
};
using LobbyButtons = Entries<LobbyButtonSource>;

void drawLobbyButtons();  // redraws them at once instead of within a second
void drawMapMenu();

}  // namespace ProcessButton
