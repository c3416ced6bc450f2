// The player's profile: battles, collection and progress through the classes.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window PlayerInfoPopup{Lasts::page};  // the open profile, or none
void clickuserinfo();
void showNickname();  // updates the name in the open profile

}  // namespace ProcessButton
