// The phone's back key presses the close or back button of the topmost window. Without such a button, it asks whether to
// quit the game. While a moment plays (moment.h), the key only ends the current step. In battles it does nothing.
#pragma once
#include "engine/node.h"

namespace BackKeyManager {

void Init();                         // starts handling the key
void SetBackKeyAction(Node button);  // registers the close or back button of a new window
void ignore(Node button);            // for lessons that the player must not leave
void press();                        // called when the player presses the key

}  // namespace BackKeyManager
