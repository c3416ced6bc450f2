// The player's class has changed: the old and the new medal.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node ClassPopup;  // the open one, or none
void ClassUpPopup(int preClass, int nextClass);
void ClassDownPopup(int preClass, int nextClass);

}  // namespace ProcessButton
