// The search for another player. Types: 1 duel, 2 co-op. If the match server stops answering, a battle with the computer
// begins instead.
#pragma once
#include "engine/node.h"
#include "wire/battle_messages.h"

namespace ProcessButton {

// Sends the match server a request for a battle, or cancels it.
void sendMatchRequest(wire::Totalpacket_type_battle what, const std::string& values);

void onclickWithFriendMatching(int type);  // opens the search
bool isSearching(int type);
void onclickWithFriendMatching_Ack(int type, std::string_view time);  // the server searches; time: expected milliseconds

// The match server may offer a battle for a search or a room that the player has already left. Then isAwaitingBattle is
// false, and declineBattle refuses the battle.
bool isAwaitingBattle(int type);
void declineBattle(int type);

// Shows that another player was found and waits for the battle server to start the battle. If that doesn't happen, the game
// server is asked why.
void showMatchFound(int type);
bool isMatchFound();
void FriendMatchingPopup(int type);  // only opens the window

void enterAIBattle(int type);  // the computer replaces the other player

}  // namespace ProcessButton
