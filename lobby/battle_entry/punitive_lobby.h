// The camp of the monster hunt (punitive war). It shows the saved deck and the guardians as they appear in the next stage.
#pragma once

namespace ProcessButton {

// Redraw the camp after a change. Do nothing while it is closed.
void drawPunitiveBoard();
void drawPunitiveGuardians();

}  // namespace ProcessButton
