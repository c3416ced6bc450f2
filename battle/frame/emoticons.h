// What players show each other during a battle: a picture above their side for two seconds, some with a voice.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

// The panel beside the player's deck. In a live battle the server passes a choice on, to the player as well.
void SetEmoticonButtonInBattle(Node screen, bool live);
void showEmoticon(bool isme, int emoticon);
void playVoice(int emoticon);     // if it has one
bool ownsEmoticon(int emoticon);  // half of them are premium

}  // namespace ProcessButton
