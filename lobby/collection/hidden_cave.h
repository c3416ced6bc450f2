// The cave in which hidden heroes sleep: strong dice wake them. Cool items keep a woken one from resting.
#pragma once

namespace ProcessButton {

void HiddenHeroPopup(int kind);  // of a hero that still sleeps: the way to the cave

}  // namespace ProcessButton
