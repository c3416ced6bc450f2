// Great moments play by themselves, step by step. A tap or the phone's back key hurries them: it ends the running step with
// all that moves in it.
//
//   Routine openBox(Node scene) {
//     co_await step(scene, 1.1f);
//     scene.show("Burst");
//     co_await step(scene, 0.25f);
//   }
//   AddOnClickEvent(scene.find("Background"), hurry);
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

namespace ProcessButton {

constexpr float untilTap = std::numeric_limits<float>::infinity();

Routine step(Node scene, float seconds);  // ends with the scene, too
bool momentPlays();                       // a step runs
bool wasHurried();                        // the step that has ended last
void hurry();                             // a tap; one that comes in a step's first instant was meant for the one before

}  // namespace ProcessButton
