// Emoticons that players send each other, in battles and in the chat. Some have a voice, and some move for two seconds.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

// Sets up the panel beside the player's deck. In a live battle, the server sends the chosen emoticon to both players.
void SetEmoticonButtonInBattle(Node screen, bool live);
void showEmoticon(bool isme, int emoticon);
void playVoice(int emoticon);                   // if it has one
void drawEmoticon(Node picture, int emoticon);  // without animation
void playEmoticon(Node picture, int emoticon);  // with animation
bool ownsEmoticon(int emoticon);                // the first five are free, the others premium

}  // namespace ProcessButton
