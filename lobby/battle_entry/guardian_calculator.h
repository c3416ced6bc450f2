// Shows how many levels of a guardian's equipment the player's materials can pay for. The pieces use up the materials in the
// order in which the player chooses them. Nothing is bought here.
#pragma once

namespace ProcessButton {
void OnClickGuardianAllEnhancePopup(int guardianId);
}
