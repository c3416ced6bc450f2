// The player's nickname. The first one is free, a change costs diamonds.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window changenicknameobj{Lasts::screen};  // the open window for the first name
inline Window changenicknameobj2{Lasts::page};   // the open window for a change
void TutorialNickNameInit();
void changenicknamepopup();

}  // namespace ProcessButton
