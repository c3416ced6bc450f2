// The way back into a battle that the player has lost: through the lobby, to the battle server, and into the running battle.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace GameManager {

void ErrorReconnect();     // behind the box that tells of the loss. Without a battle to return to: to the title
void TestLeaveBattle();    // to the lobby, and there it ends
bool hasBattleToResume();  // as the account tells it at the start
Routine ReconnectGame();   // joins the battle of currentBattleInfo again

}  // namespace GameManager

namespace ProcessButton {

// The connection of a live battle was lost: leads back into it, or to the title. callLobby: also outside battles.
void ShowReconnectMessageBox(std::string_view msg, bool logout, bool callLobby);
inline PerLogin<bool> isShowReconnectMessage;

}  // namespace ProcessButton
