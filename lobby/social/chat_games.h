// Battles that players offer in the chat: to the whole guild, as a line in its room, or to one player.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

void bindChatGames(bool guild);  // sets up the buttons for battles in the open chat
std::string coopTickets();       // "(2/3)"
bool isPreparingChatGame();
void leaveChatGame();                                                     // withdraws the player's offer, if there is one
void onclickChatMakeRoom(int roomtype, const std::string& partner = "");  // 1 for a duel, 2 for co-op
// The server has created the room: sends the offer to the partner or, without one, to the guild.
void showChatGame(std::string_view room, const std::string& partner);
bool refuseChatGame();                                 // the offer was refused; returns false if there is none
void cancelChatMakeRoom(const std::string& NoUpdate);  // "1": the server has already ended it
void EnterChatMadeRoom(std::string battleRoomID);

}  // namespace ProcessButton
