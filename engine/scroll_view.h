// Moves its object with the finger behind a window that stands still: the panel on the same object clips it, and its
// box goes the other way. After a throw it glides on and springs back to its content.
#pragma once
#include "component.h"
#include "panel.h"

class Slider;

class ScrollView : public Component {
 public:
  static constexpr Order order = Order::animation;
  bool across = false, upright = true;                // the ways it moves
  Rect extent;                                        // of the content, where that isn't all that is seen in it
  Own<std::function<void()>> onDragBegin, onDragEnd;  // who hears of the end says where the view rests

  Vec2 offset() const { return offset_; }  // how far the content was moved
  void moveTo(Vec2 offset);                // at once, and nowhere else
  void springTo(Vec2 offset, float strength = 10);
  void reset();         // to the content's start
  float share() const;  // of the way: 0 at the start, 1 at the end
  void jumpTo(float share);
  void showInMiddle(Node content, bool atOnce = false);  // as far as it can
  void follow(Ref<Slider> bar);                          // they move each other
  bool dragged() const { return dragged_; }
  Vec2 room();                                   // how far the content can move
  void restrict(bool atOnce = false);            // back within its content
  void contentChanged() { isOutdated_ = true; }  // back within it once all is laid out

  // From the fingers, in the units of the object's parent.
  bool movesAlong(Vec2 way) const;
  bool hold();  // ends a throw; true: it was fast, and the finger meant nothing else
  void dragBegin();
  void dragBy(Vec2 by);
  void dragEnd();

  void read(const Attributes& attributes) override;  // scroll="across", "upright" or "both"
  void awake() override;
  void update() override;

 private:
  struct Ends {
    Vec2 first, last;
  };
  Rect content() const;
  Ends ends() const;  // how far it is moved at its start and at its end
  Vec2 within(Vec2 offset) const;
  void place(Vec2 offset);

  Ref<Panel> panel_;
  Ref<Slider> bar_;
  Vec2 window_, offset_, speed_;
  std::optional<Vec2> target_;
  float strength_ = 10;
  bool dragged_ = false, isOutdated_ = false;
};
