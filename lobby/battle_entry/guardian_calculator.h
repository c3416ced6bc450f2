// How far the player's materials raise a guardian's equipment: the chosen pieces share them, in the order in which they were
// chosen. Nothing is bought here.
#pragma once

namespace ProcessButton {
void OnClickGuardianAllEnhancePopup(int guardianId);
}
