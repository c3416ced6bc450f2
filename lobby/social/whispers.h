// What friends whisper to each other: a page of the chat, and dots for what hasn't been read.
#pragma once

namespace ProcessButton {

void openWhispers(const std::string& friendId);  // nobody: the player has yet to choose
void updateWhisperFriends();                     // they came, went, or do something else
void drawWhisperDots();
void whisper(const std::string& friendId, const std::string& line, const std::string& notice);  // for their device
void addWhispers(std::string_view kept);                                                        // id`line*line@id`line
void recallWhispers();   // those that weren't read before the game was closed
void forgetStrangers();  // what friends said who aren't friends any more

}  // namespace ProcessButton
