// How windows and signs come and go.
#pragma once
#include "engine/node.h"
#include "engine/routine.h"

// Plays an object's position and scale tweens back to their beginning, then calls; at once when it has none.
void playBackwards(Node object, std::function<void()> then);

namespace ProcessButton {

using Action = std::function<void()>;

// A tap on the button closes a window: its opening plays backwards, what lies behind it is hidden, then it is destroyed.
// The action runs at the tap (isOnClickFunc) or when the window has gone.
void OnClickCloseTweenObject(Node CloseObj, Node button, Node tweened, Node BackImage, Action action = {},
                             bool isOnClickFunc = false);
// The same for the button behind the window.
void OnClickCloseTweenObject(Node CloseObj, Node BackImage, Action action = {}, bool isOnClickFunc = false);

// Opens a window in the place of the earlier one. "BtnClose", the back key and a tap on what lies behind it close it.
void openWindow(Node& window, std::string_view templateName, Action closed = {}, std::string_view behind = "Back");

// The animations of an object and of all that is shown below it: to their beginning, and there on or off.
void ResetTweenComponentsInChildren(Node object, bool isReplay, bool bChildAllActive = false);
void ResetTweenComponents(Node object, bool isReplay);         // of the object alone: alpha, position, scale
void MakeAlphaComponentsInChildren(Node object, float value);  // of all sprites
void ResetTweenShake(Node object);
void ReverseTweenAlphaChild(Node object, bool isObjFalse, Action then = {});  // fades out, and is hidden then

void ObjectSetActive(Node object, bool active, float seconds);  // after so much game time
Routine MoveToObj(Node object, Node target, float speed);       // glides there; a new one ends those under way

}  // namespace ProcessButton
