// How windows and signs come and go.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

// Plays an object's position and scale tweens back to their beginning, then calls; at once when it has none.
void playBackwards(Node object, std::function<void()> then);

namespace ProcessButton {

// The animations of an object and of all that is shown below it: to their beginning, and there on or off.
void ResetTweenComponentsInChildren(Node object, bool isReplay);
void ResetTweenComponents(Node object);  // replays those of the object alone: alpha, position, scale
void ReverseTweenAlphaChild(Node object, std::function<void()> then = {});  // fades out, and is hidden then

void ObjectSetActive(Node object, bool active, float seconds);  // after so much game time
Routine MoveToObj(Node object, Node target, float speed);       // glides there; a new one ends those under way

Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3);  // from p0 (0) to p3 (1)

}  // namespace ProcessButton
