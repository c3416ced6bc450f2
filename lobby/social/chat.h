// Talking to everybody on the server, to the guild, and to friends. Lines stay as long as the program runs.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window ChatObj{Lasts::page};
inline PerLogin<std::array<std::string, 2>> lobbyChat;  // its last lines, as the lobby shows them: the newest is the second

enum class ChatTab { everybody = 1, guild, friends };
void OpenChatRequest(ChatTab tab, const std::string& id = "");  // the window opens with the answer; with this friend

void ShareChatGame(const std::string& partnerID);  // invites them into the own room; nobody: the whole open room
void onClickChatUser(Node line, Node emblem, std::string player, std::string said);  // what to do with who has said that

}  // namespace ProcessButton
