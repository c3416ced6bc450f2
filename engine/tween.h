// Animations: position, scale, rotation, alpha, colour, shaking. A tween runs while it is enabled, and disables itself at
// its end. It uses steady time, so that windows move while the game is paused, unless `scaled` is set.
#pragma once
#include "component.h"

class Tween : public Component {
 public:
  static constexpr Order order = Order::animation;
  enum class Style { once, loop, pingPong };
  enum class Ease { linear, in, out, inOut, back, bounce };  // back overshoots a little
  enum class Then { stay, hide, destroy };                   // what happens to the object at the end

  float duration = 1, delay = 0;
  int group = 0;  // distinguishes tweens of the same type
  Style style = Style::once;
  Ease ease = Ease::inOut;
  Then then = Then::stay;
  bool scaled = false;  // uses game time

  // The end is always reported, even if there was nothing left to play.
  void forward();  // plays on from the current position
  void reverse();
  void restart();                        // from the beginning, forward
  void reset();                          // to the beginning, without playing
  void finish();                         // jumps to the end now; an endless tween stays as it is
  void pause(bool on) { paused_ = on; }  // it stays enabled
  bool playing() const { return enabled() && node().visible(); }
  float progress() const { return progress_; }
  void onEnd(std::function<void()> call) { onEnd_ = std::move(call); }  // replaces the previous callback

  void read(const Attributes& attributes) override;
  void ready() override;
  void update() override;

 protected:
  virtual void apply(float share) = 0;  // 0 at the start, 1 at the end; may go beyond in between

 private:
  void show();

  NotCopied<std::function<void()>> onEnd_;
  float progress_ = 0, waited_ = 0;
  int direction_ = 1;
  bool paused_ = false;
};

class TweenPosition : public Tween {
 public:
  Vec2 from, to;
  void read(const Attributes& attributes) override;  // by="0 8": from the position in the template
  void awake() override;

 protected:
  void apply(float share) override;

 private:
  Vec2 by_;
};

class TweenScale : public Tween {
 public:
  Vec2 from{1, 1}, to{1, 1};
  void read(const Attributes& attributes) override;

 protected:
  void apply(float share) override;
};

class TweenRotation : public Tween {  // in degrees; 0 to 360 is a full turn
 public:
  float from = 0, to = 0;
  void read(const Attributes& attributes) override;

 protected:
  void apply(float share) override;
};

class TweenAlpha : public Tween {
 public:
  float from = 1, to = 1;
  void read(const Attributes& attributes) override;

 protected:
  void apply(float share) override;
};

class TweenColor : public Tween {  // of the object's widget
 public:
  Color from, to;
  void read(const Attributes& attributes) override;

 protected:
  void apply(float share) override;
};

class TweenShake : public Tween {  // only visual: the object's position doesn't change
 public:
  // grows: shakes harder and harder, then stops at once. For objects that are about to open.
  enum class Power { fades, grows, stays };
  float strength = 3.5f;
  Power power = Power::fades;
  void read(const Attributes& attributes) override;
  void onHide() override { apply(1); }

 protected:
  void apply(float share) override;
};

// Restarts all tweens on its object, and on objects below, whenever it is shown.
class Replay : public Component {
 public:
  void onShow() override;
};

// These apply to the tweens of a node and of everything shown below it.
void restartTweens(Node node);
void resetTweens(Node node);
void finishTweens(Node node);
