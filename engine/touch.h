// Fingers and the mouse. What the window reports waits here for the next tick; then the topmost touch area under the
// finger gets it: press, then either a drag, a long press, or release and click.
#pragma once
#include "actions.h"
#include "component.h"

class TouchArea : public Component {
 public:
  Vec2 size;  // (0, 0): that of the object's panel or widget
  Vec2 middle;
  bool passes = false;  // what lies below is touched as well
  bool drags = false;   // follows the finger's movement; otherwise a scroll view around it may take over
  bool moves = false;   // and the object goes with it

  // Until its first click, which counts only when no tap has come just before: to its place, or anywhere.
  enum class Wary { no, ofItsPlace, ofAnyTap } wary = Wary::no;

  Own<std::function<void(bool down)>> onPress;
  Own<std::function<void()>> onHeld;         // after half a second; then no click follows
  Own<std::function<void(Vec2 by)>> onDrag;  // in the units of the object's parent
  Own<std::function<void()>> onDragEnd;
  Actions clicks;

  Rect box() const;
  virtual void click() { clicks.run(); }
  virtual void press(bool down);
  virtual void drag(Vec2 by);
  virtual void dragEnd();

  void read(const Attributes& attributes) override;  // touch="w h" middle="x y" passes drags moves wary="place" or "any"
};

namespace Touch {

// From the window, in units of the screen.
void down(int finger, Vec2 at);
void move(int finger, Vec2 at);
void up(int finger);

std::optional<Vec2> first();  // where the first finger rests
bool began();                 // a finger came down in this tick
void takeOnce();              // called in a click: if it was half of a double one, the other half isn't meant
void release();               // ends the current touches: a drag ends, no click follows

Ref<TouchArea> at(Vec2 point);  // the topmost one
void handle();                  // the loop's
void reset();

}  // namespace Touch
