// Changes over time: position, scale, rotation, alpha, colour, shake. A tween runs while it is enabled and
// switches itself off when done. It goes by steady time, so that windows move while the game is paused,
// unless scaled is set.
#pragma once
#include "component.h"

class Tween : public Component {
 public:
  static constexpr Order order = Order::animation;
  enum class Style { once, loop, pingPong };
  enum class Ease { linear, in, out, inOut, back, bounce };  // back overshoots a little
  enum class Then { stay, hide, destroy };                   // what becomes of the object at the end

  float duration = 1, delay = 0;
  int group = 0;  // tells several of one kind apart
  Style style = Style::once;
  Ease ease = Ease::inOut;
  Then then = Then::stay;
  bool scaled = false;  // goes by game time

  // The end is always reported, also when there was nothing left to play.
  void forward();  // on from where it is
  void reverse();
  void restart();                        // from the beginning, forward
  void reset();                          // to the beginning, without playing
  void finish();                         // to its end, now; one that goes on for ever stays as it is
  void pause(bool on) { paused_ = on; }  // it stays enabled
  bool playing() const { return enabled() && node().visible(); }
  float progress() const { return progress_; }
  void onEnd(std::function<void()> call) { onEnd_ = std::move(call); }  // replaces the last one

  void read(const Attributes& attributes) override;
  void ready() override;
  void update() override;

 protected:
  virtual void apply(float share) = 0;  // 0 at the beginning; may leave 0..1 on the way

 private:
  void show();

  Own<std::function<void()>> onEnd_;
  float progress_ = 0, waited_ = 0;
  int direction_ = 1;
  bool paused_ = false;
};

class TweenPosition : public Tween {
 public:
  Vec2 from, to;
  void read(const Attributes& attributes) override;  // by="0 8": from where the template puts the object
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

class TweenRotation : public Tween {  // degrees, the way the numbers go: 0 to 360 is a whole turn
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

class TweenShake : public Tween {  // only seen: the object keeps its place
 public:
  enum class Power { fades, grows, stays };  // what is about to open shakes harder and harder, then stands still at once
  float strength = 3.5f;
  Power power = Power::fades;
  void read(const Attributes& attributes) override;
  void onHide() override { apply(1); }

 protected:
  void apply(float share) override;
};

// Plays all tweens at and below its object from the beginning whenever it is shown.
class Replay : public Component {
 public:
  void onShow() override;
};

// All tweens of the shown objects at and below a node.
void restartTweens(Node node);
void resetTweens(Node node);
void finishTweens(Node node);
