// Whispers, the private messages between friends: a page of the chat, and red dots for unread ones.
#pragma once

namespace ProcessButton {

void openWhispers(const std::string& friendId);  // empty: the player has yet to choose a friend
void updateWhisperFriends();                     // redraws the list of friends
void drawWhisperDots();
// `notice` is shown on the friend's device.
void sendWhisper(const std::string& friendId, const std::string& line, const std::string& notice);
void addWhispers(std::string_view stored);  // id`line*line@id`line
void restoreWhispers();                     // restores whispers that were unread when the game closed
void forgetFormerFriends();                 // drops unread whispers of players who aren't friends any more

}  // namespace ProcessButton
