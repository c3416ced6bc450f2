// The game's screens: the pages of the lobby, the map and the battles. Each screen registers a function that opens it:
//
//   const Screens screens{{UI_STATE::battle_single, openSingleBattle}};
#pragma once
#include "engine/actions.h"

namespace ProcessButton {

enum class UI_STATE {
  none,
  store,
  dicesetting,
  lobby,
  guild,
  Event,
  battle_single,
  battle_pvp,
  battle_coop,
  battle_coop_ai,
  worldmap,
  Fedex,
  setup,
  FAQ,
  battle_totalwar,
  battle_randomtotalwar,
  battle_punitivewarLobby,
  battle_punitivewar,
  secret_temple,
  max,
};

inline UI_STATE curUIState = UI_STATE::none;     // changes before the new screen opens
inline UI_STATE BeforeUIState = UI_STATE::none;  // the screen before this one

void ChangeUI(UI_STATE state);                   // does nothing if the screen is already open
void ChangeUIClick(UI_STATE state);              // the same with the click sound
bool inLobby(UI_STATE state = curUIState);       // true for the lobby's five pages
bool inBattle();                                 // also while the result shows; false for the battle behind the lobby
void DelayChangeUI(UI_STATE state, float time);  // time: seconds of game time

// Runs when the player leaves the lobby for a battle or the map:
//
//   const bool closes = (onLeavingLobby.add(close), true);
inline Actions onLeavingLobby;

struct Screens {
  Screens(std::initializer_list<std::pair<UI_STATE, std::function<void()>>> screens);
};

}  // namespace ProcessButton
