// Animations that show, hide and move objects.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

// Plays an object's position and scale tweens in reverse, then calls `then`. Without such tweens, calls it at once.
void playBackwards(Node object, std::function<void()> then);

namespace ProcessButton {

// Resets the tweens of an object and of all visible objects below it, then plays or disables them.
void ResetTweenComponentsInChildren(Node object, bool isReplay);
void ResetTweenComponents(Node object);  // restarts the object's own alpha, position and scale tweens
void ReverseTweenAlphaChild(Node object, std::function<void()> then = {});  // fades the object out, then hides it

void ObjectSetActive(Node object, bool active, float seconds);  // waits these seconds of game time first
// Moves an object to a target, ever more slowly. `speed` is the share of the remaining way that it covers per second. A new
// call completes earlier moves at once.
Routine MoveToObj(Node object, Node target, float speed);

Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3);  // t: 0 at p0, 1 at p3

}  // namespace ProcessButton
