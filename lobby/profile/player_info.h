// Who the player is: battles, collection, and the way through the classes.
#pragma once
#include "ui/windows.h"

namespace ProcessButton {

inline Window PlayerInfoPopup{Lasts::page};  // the open profile, or none
void clickuserinfo();
void showNickname();  // where it is open

}  // namespace ProcessButton
