// Lets the player scroll its object behind a fixed window. The panel on the same object clips it; the panel's box moves the
// opposite way, so it stays in place. After a swipe, the object glides on, and springs back to the ends of its content.
#pragma once
#include "component.h"
#include "panel.h"

class Slider;

class ScrollView : public Component {
 public:
  static constexpr Order order = Order::animation;
  bool across = false, upright = true;  // whether it scrolls horizontally, and vertically
  Rect extent;                          // of the content; empty: the box around all visible widgets in it
  NotCopied<std::function<void()>> onDragBegin, onDragEnd;  // an onDragEnd callback decides where the view stops

  Vec2 offset() const { return offset_; }  // how far the content has moved
  void moveTo(Vec2 offset);                // moves at once, and stops any other movement
  void springTo(Vec2 offset, float strength = 10);
  void reset();         // to the content's start
  float share() const;  // position between the start (0) and the end (1)
  void jumpTo(float share);
  void showInMiddle(Node content, bool atOnce = false);  // as far as the ends allow
  void linkScrollBar(Ref<Slider> bar);                   // links a scroll bar: each moves the other
  bool dragged() const { return dragged_; }
  Vec2 scrollRange();                            // how far the content can move
  void clampToEnds(bool atOnce = false);         // moves it back between its ends
  void contentChanged() { isOutdated_ = true; }  // calls clampToEnds() in the next update, when the layout is complete

  // For Touch. Distances are in the units of the object's parent.
  bool scrollsAlong(Vec2 way) const;
  bool stopGlide();  // stops a glide; true if it was fast, so the touch was only meant to stop it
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
  Ends ends() const;  // the offsets at the start and at the end
  Vec2 clamped(Vec2 offset) const;
  void place(Vec2 offset);

  Ref<Panel> panel_;
  Ref<Slider> bar_;
  Vec2 window_, offset_, speed_;
  std::optional<Vec2> target_;
  float strength_ = 10;
  bool dragged_ = false, isOutdated_ = false;
};
