// Battles with a friend: one player creates a room, the other enters its number or accepts an invitation.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window FriendMatchingObj{Lasts::page};      // the player's own room, or the input for a room number
inline PerLogin<int> FriendMatchingRoomNum;        // number of the player's own room; 0: none
inline Window SocietyInvitePoPUpObj{Lasts::page};  // the open invitation

void onclickWithFriendPvPEnter(int type);                        // offers to create or join a room; type: 1 duel, 2 co-op
void onclickWithFriendMakeRoom_Ack(std::string_view roomID);     // the room exists now: shows its number
void DelayShowSocietyGamePopUp(std::string_view Data);           // shows an invitation from a friend
void showChatInvitation(std::string_view line, bool isAllowed);  // shows one from the chat, or refuses it if not allowed

}  // namespace ProcessButton
