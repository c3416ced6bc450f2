// The camp of the monster hunt (punitive war): the saved deck and the guardians, as they will stand in the next stage.
#pragma once

namespace ProcessButton {

// After a change; nothing while the camp isn't open.
void drawPunitiveBoard();
void drawPunitiveGuardians();

}  // namespace ProcessButton
