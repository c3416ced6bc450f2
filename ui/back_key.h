// The phone's back key presses the topmost close or back button that still exists; without one it asks whether to leave
// the game. A great moment is only hurried (moment.h). In battles it does nothing.
#pragma once
#include "engine/node.h"

namespace BackKeyManager {

void Init();                         // from now on the key is heard
void SetBackKeyAction(Node button);  // of a window that opens
void forget(Node button);            // in a lesson that shall not be left
void press();                        // the key

}  // namespace BackKeyManager
