// The guardians of the monster hunt: bought, their equipment enhanced, and chosen for the next stages.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

inline Node GuardianSetting;   // the open window
void OpenGuardianSetting();

}  // namespace ProcessButton
