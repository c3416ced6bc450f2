#include "lobby_buttons.h"

#include "badges.h"
#include "countdown.h"
#include "engine/tree.h"
#include "lobby.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

namespace ProcessButton {
namespace {

std::vector<LobbyButton> buttonsAt(LobbyEdge edge) {
  auto features = LobbyButtons::all();
  std::ranges::stable_sort(features, {}, &LobbyButtonSource::order);
  std::vector<LobbyButton> all;
  for (const LobbyButtonSource& feature : features)
    if (feature.edge == edge)
      guarded("lobby buttons", std::to_string(feature.order),
              [&] { std::ranges::move(feature.buttons(), std::back_inserter(all)); });
  return all;
}

void draw(Node button, const LobbyButton& state) {
  button.rename(state.name);
  button.sprite(state.end > 0 ? "deck_slot_ready" : "reward_slot");
  button.sprite("Icon", state.icon);
  button.text("Label", state.text);
  button.show("Time", state.end > 0);
  if (state.end > 0) button.text("Time/Label", GetReamainMinTime(state.end, state.withMinute));
  button.show("RedDot", state.dot > 0);
  button.show("fx", state.isHighlighted);
  onClick(button, state.tap);
}

void fill(Node grid, const std::vector<LobbyButton>& buttons) {
  fillGrid(grid, "DiceLobby/ProductPR", buttons.size());
  for (size_t i = 0; i < buttons.size(); ++i) draw(grid.child(int(i)), buttons[i]);
}

// The menus behind the button in the corner: one for the lobby, one for the map

struct Menu {
  LobbyEdge edge;
  const char *button, *list;
};
constexpr Menu lobbyCornerMenu{LobbyEdge::menu, "WorldMap", "MenuList"},
    mapCornerMenu{LobbyEdge::mapMenu, "BtnMenu", "BtnMenu/LobbyMenuPopup"};

void bind(const Menu& menu) {
  const Node list = lobbyProfile().find(menu.list);
  list.hide();  // it may have been open when a battle or the title appeared
  onClick(lobbyProfile().find(menu.button), [list] {
    list.show(!list.shown());
    if (list.shown()) BackKeyManager::SetBackKeyAction(list.find("Back"));
  });
  for (const char* around : {"Back", "Sprite"}) onClick(list.find(around), [list] { list.hide(); });
}

void draw(const Menu& menu) {
  const Node list = lobbyProfile().find(menu.list);
  auto entries = buttonsAt(menu.edge);
  int dots = 0;
  for (LobbyButton& entry : entries) {
    dots += entry.dot;
    entry.tap = [list, open = std::move(entry.tap)] {
      list.hide();
      open();
    };
  }
  // Friend requests have a red dot of their own, beside the menu.
  if (menu.edge == LobbyEdge::menu) dots += badge(RedDot::worldMap) - badge(RedDot::friendRequest);
  fill(list.find("Grid"), entries);
  showCount(lobbyProfile().find(menu.button).find("Notice"), dots);
}

void built(Node page) {
  for (const char* column : {"grid", "grid2"})
    stretchList(page.find("LobbyMenu/TopButton").find(column), 0.5f);  // down to the trophy road
  for (const Menu& menu : {lobbyCornerMenu, mapCornerMenu}) bind(menu);
  drawLobbyButtons();
  lobby()->repeat("lobby buttons", 1, 1, drawLobbyButtons);
}
const LobbyPage self{UI_STATE::lobby, {.built = built}};

}  // namespace

void drawLobbyButtons() {
  const Node page = lobbyPage(UI_STATE::lobby);
  if (!page) return;
  fill(page.find("LobbyMenu/TopButton/grid2/List"), buttonsAt(LobbyEdge::left));
  fill(page.find("LobbyMenu/TopButton/grid/List"), buttonsAt(LobbyEdge::right));
  draw(lobbyCornerMenu);
}

void drawMapMenu() {
  if (lobbyProfile()) draw(mapCornerMenu);
}

}  // namespace ProcessButton
