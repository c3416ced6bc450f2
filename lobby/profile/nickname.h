// What others call the player: chosen once for nothing, changed later for diamonds.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window changenicknameobj{Until::screen},
    changenicknameobj2{Until::page};  // the open box: for the first name, for another
void TutorialNickNameInit();
void changenicknamepopup();

}  // namespace ProcessButton
