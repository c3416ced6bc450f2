// What others call the player: chosen once for nothing, changed later for diamonds.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window changenicknameobj{Lasts::screen};  // the open box for the first name,
inline Window changenicknameobj2{Lasts::page};   // and that for another
void TutorialNickNameInit();
void changenicknamepopup();

}  // namespace ProcessButton
