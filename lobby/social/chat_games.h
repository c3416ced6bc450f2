// Battles that are offered in the chat: to the whole guild as a line of its room, or to one player.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

void bindChatGames(bool guild);  // what the open chat has for them
std::string coopTickets();       // "(2/3)"
bool isPreparingChatGame();
void leaveChatGame();                                                     // the player prepares none any more
void onclickChatMakeRoom(int roomtype, const std::string& partner = "");  // 1 for a duel, 2 for co-op
void showChatGame(std::string_view room, const std::string& partner);     // it stands: tells those whom it is for
bool refuseChatGame();                                                    // false: the chat waits for nobody
void cancelChatMakeRoom(const std::string& NoUpdate);                     // "1": the server has ended it
void EnterChatMadeRoom(std::string battleRoomID);

}  // namespace ProcessButton
