// Battles with a friend: one makes a room, the other enters its number or accepts the invitation.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window FriendMatchingObj{Lasts::page};      // the open window of the own room, or of the number to enter
inline PerLogin<int> FriendMatchingRoomNum;        // of the own room; 0: none
inline Window SocietyInvitePoPUpObj{Lasts::page};  // the open invitation

void onclickWithFriendPvPEnter(int type);                      // offers both: 1 for a duel, 2 for co-op
void onclickWithFriendMakeRoom_Ack(std::string_view roomID);   // the room stands: shows its number
void DelayShowSocietyGamePopUp(std::string_view Data);         // a friend invites
void showChatInvitation(std::string_view line, bool welcome);  // somebody in the chat does: refused at once when not welcome

}  // namespace ProcessButton
