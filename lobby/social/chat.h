// The chat with everybody on the server, with the guild and with friends. Its lines are stored until the next login.
#pragma once
#include "engine/state.h"
#include "ui/windows.h"

namespace ProcessButton {

inline Window ChatObj{Lasts::page};
inline PerLogin<std::array<std::string, 2>> lobbyChat;  // the last two lines, shown in the lobby; the second is newer

enum class ChatTab { everybody = 1, guild, friends };
// The server's reply opens the window. `id` is the friend to talk to.
void OpenChatRequest(ChatTab tab, const std::string& id = "");

void ShareChatGame(const std::string& partnerID);  // offers the player's battle to the partner; if empty, to the whole room
// Opens a menu with what the player can do about the sender of a line.
void onClickChatUser(Node line, Node emblem, std::string player, std::string message);

}  // namespace ProcessButton
