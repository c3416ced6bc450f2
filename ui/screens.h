// The screens between which the game switches: pages of the lobby, the map, battles. Each is opened by its own .cpp:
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

inline UI_STATE curUIState = UI_STATE::none;     // already while it opens
inline UI_STATE BeforeUIState = UI_STATE::none;  // where the player came from

void ChangeUI(UI_STATE state);                   // nothing when it is open already
void ChangeUIClick(UI_STATE state);              // the same with the sound of a button
bool inLobby(UI_STATE state = curUIState);       // one of its five pages
bool inBattle();                                 // or before its result; the one behind the lobby is none
void DelayChangeUI(UI_STATE state, float time);  // after so much game time

// What parts of the lobby do when the player leaves it for a battle or the map:
//
//   const bool closes = (onLeavingLobby.add(close), true);
inline Actions onLeavingLobby;

struct Screens {
  Screens(std::initializer_list<std::pair<UI_STATE, std::function<void()>>> screens);
};

}  // namespace ProcessButton
