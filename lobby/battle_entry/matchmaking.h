// The search for another player, in a duel (1) or co-op (2). When the match server stops answering, a battle with the
// computer begins instead.
#pragma once
#include "engine/node.h"
#include "wire/battle_messages.h"

namespace ProcessButton {

void askForBattle(wire::Totalpacket_type_battle what, const std::string& values);  // the match server; or takes that back

void onclickWithFriendMatching(int type);  // asks the match server
bool isSearching(int type);
void onclickWithFriendMatching_Ack(int type, std::string_view time);  // it searches, for about so many milliseconds

// One that was found may be that of a search or a room which the player has given up since.
bool awaitsBattle(int type);
void declineBattle(int type);

// The other player is found: the window says so, and the battle server may open the battle. When it doesn't, the game
// server is asked what has become of it.
void matchFound(int type);
bool isFound();
void FriendMatchingPopup(int type);  // the window alone

void enterAIBattle(int type);  // with the computer in the other player's place

}  // namespace ProcessButton
