// Touch and mouse input. Events from the window wait for the next tick. The topmost touch area under the finger receives a
// press, and then either a drag, a long press, or a release and a click.
#pragma once
#include "actions.h"
#include "component.h"

class TouchArea : public Component {
 public:
  Vec2 size;  // (0, 0): the size of the object's panel or widget
  Vec2 middle;
  bool passes = false;  // areas below it are touched, too
  bool drags = false;   // receives drags; otherwise a surrounding scroll view may take them
  bool moves = false;   // the finger drags the object along

  // Until its first accepted click, the area ignores a click right after another tap: at the same place, or anywhere.
  enum class TapGuard { none, samePlace, anywhere } guard = TapGuard::none;
  bool mustBeHit = false;  // was guarded before its first click: touches that just miss it never count

  NotCopied<std::function<void(bool down)>> onPress;
  NotCopied<std::function<void()>> onHeld;         // a long press of half a second; no click follows
  NotCopied<std::function<void(Vec2 by)>> onDrag;  // in the units of the object's parent
  NotCopied<std::function<void()>> onDragEnd;
  Actions clicks;

  Rect box() const;
  virtual bool responds() const {  // false: touching it has no effect
    return drags || !clicks.empty() || *onPress || *onHeld;
  }
  virtual void click() { clicks.run(); }
  virtual void press(bool down);
  virtual void drag(Vec2 by);
  virtual void dragEnd();

  void read(const Attributes& attributes) override;  // touch="w h" middle="x y" passes drags moves wary="place" or "any"
};

namespace Touch {

// For the window, in screen units.
void down(int finger, Vec2 at);
void move(int finger, Vec2 at);
void up(int finger);

std::optional<Vec2> firstFinger();  // where the first finger is
bool beganThisTick();               // a finger came down in this tick
void ignoreDoubleTap();             // for click handlers: ignores the second tap if this was a double tap
void cancelAll();                   // ends all touches: drags end, and no clicks follow

Ref<TouchArea> areaAt(Vec2 point);  // the topmost one there
void handle();                      // once a tick: handles the new touches
void reset();

}  // namespace Touch
