// The way back into a live battle whose connection was lost. The battle stands as it was while the game looks for its
// server, and the server says how it goes on: from there, with boards that the other player's game describes, or not at all.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace GameManager {

// Battles as the game server knows them: "own id#the other player's#battle server#room#kind of the room".
inline PerLogin<std::string> currentBattleInfo;  // to return to; empty or "0": none
inline PerLogin<std::string> tempBattleInfo;     // that runs, or that the server offered to return to
inline PerLogin<bool> isReturning;               // the player, until the battle goes on

void ErrorReconnect();     // behind the box that tells of the loss. Without a battle to return to: to the title
void TestLeaveBattle();    // to the lobby, and there it ends
bool hasBattleToResume();  // as the account tells it at the start
Routine ReconnectGame();   // joins the battle of currentBattleInfo again
bool isReconnecting();     // no answer has come yet
void endReconnect();       // the server has answered, or the player wants something else

}  // namespace GameManager

namespace ProcessButton {

// The connection of a live battle was lost: the way back is looked for. callLobby: also outside battles.
void ShowReconnectMessageBox(std::string_view msg, bool logout, bool callLobby);
inline PerLogin<bool> isShowReconnectMessage;

}  // namespace ProcessButton
