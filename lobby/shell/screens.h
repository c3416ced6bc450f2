// The screens between which the game switches: pages of the lobby, the map, battles. Each is opened by its own .cpp:
//
//   const Screens screens{{UI_STATE::battle_single, openSingleBattle}};
#pragma once

namespace ProcessButton {

enum class UI_STATE {
  none, store, dicesetting, lobby, guild, Event, battle_single, battle_pvp, battle_coop, battle_coop_ai,
  worldmap, Fedex, setup, FAQ, battle_totalwar, battle_randomtotalwar, battle_punitivewarLobby,
  battle_punitivewar, secret_temple, max,
};

inline UI_STATE curUIState = UI_STATE::none;

void ChangeUI(UI_STATE state);                    // nothing when it is open already
bool inBattle();                                  // or before its result; the one behind the lobby is none
void DelayChangeUI(UI_STATE state, float time);   // after so much game time

struct Screens {
  Screens(std::initializer_list<std::pair<UI_STATE, void (*)()>> screens);
};

}  // namespace ProcessButton
