// A moment is an animated scene in steps, such as the opening of a box. A tap or the back key ends the current step and its
// animations at once.
//
//   Routine openBox(Node scene) {
//     co_await step(scene, 1.1f);
//     scene.show("Burst");
//     co_await step(scene, 0.25f);
//   }
//   AddOnClickEvent(scene.find("Background"), skipStep);
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

namespace ProcessButton {

constexpr float untilTap = std::numeric_limits<float>::infinity();

Routine step(Node scene, float seconds);  // also ends when the scene is destroyed
bool isMomentPlaying();                   // true during a step
bool wasSkipped();                        // true if skipStep() ended the last step
void skipStep();                          // does nothing at the start of a step: the tap was meant for the step before

}  // namespace ProcessButton
