// Reconnects to a live battle after a lost connection. Meanwhile the battle is paused on the screen. The server says how to
// continue: as it is, with boards from the other player's snapshot, or not at all.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace GameManager {

// Battles in the game server's format: "own id#other player's id#battle server#room#type of room".
inline PerLogin<std::string> currentBattleInfo;  // to return to; empty or "0": none
inline PerLogin<std::string> tempBattleInfo;     // the running battle, or one that the server offered to return to
inline PerLogin<bool> isReturning;               // true from the start of a return until the battle continues

void ErrorReconnect();     // after the message about the lost connection; opens the title if there is no battle to return to
void TestLeaveBattle();    // leaves the battle for good and opens the lobby
bool hasBattleToResume();  // true if currentBattleInfo names a battle
Routine ReconnectGame();   // rejoins the battle in currentBattleInfo
bool isReconnecting();     // true while the game tries to return to a battle
void endReconnect();       // when the server has answered, or the player has left

}  // namespace GameManager

namespace ProcessButton {

// Shows that the connection is lost, and starts to reconnect if there is a live battle. callLobby: also shows it elsewhere.
void ShowReconnectMessageBox(std::string_view msg, bool logout, bool callLobby);
inline PerLogin<bool> isShowReconnectMessage;

}  // namespace ProcessButton
