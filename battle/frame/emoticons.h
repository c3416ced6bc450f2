// What players show each other: in a battle above their side, in the chat as a line. It speaks, and moves for two seconds.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

// The panel beside the player's deck. In a live battle the server passes a choice on, to the player as well.
void SetEmoticonButtonInBattle(Node screen, bool live);
void showEmoticon(bool isme, int emoticon);
void playVoice(int emoticon);                   // if it has one
void drawEmoticon(Node picture, int emoticon);  // still
void playEmoticon(Node picture, int emoticon);  // on the move
bool ownsEmoticon(int emoticon);                // half of them are premium

}  // namespace ProcessButton
