// Controls for the player: buttons, toggles, sliders and progress bars.
#pragma once
#include "touch.h"

class Button : public TouchArea {
 public:
  bool allowed() const { return allowed_; }
  void allow(bool on);  // off: the button is grey and takes touches without a click
  void click() override;
  void press(bool down) override;
  void read(const Attributes& attributes) override;  // grey="button_grey": its sprite while not allowed
  void onHide() override { showPressed(false); }

 private:
  void showPressed(bool down);

  bool allowed_ = true, looksPressed_ = false;
  std::string grey_, sprite_;
};

// Calls onChange once when first shown, and then for each change of the value, including changes by code.
class Toggle : public Button {
 public:
  NotCopied<std::function<void(bool)>> onChange;

  bool value() const { return value_; }
  void set(bool value);
  bool responds() const override { return true; }
  void click() override;
  // value="yes"; on="Check" and off="Cross" name the child shown for each value.
  void read(const Attributes& attributes) override;
  void ready() override;

 private:
  void draw() const;

  bool value_ = false;
  std::string on_, off_;
};

// Shows a value from 0 to 1 as the width or height of a child. The template gives the child its full size.
class ProgressBar : public Component {
 public:
  float value() const { return value_; }
  virtual void set(float value);                     // clamped; NaN counts as 0
  void read(const Attributes& attributes) override;  // value="0.5" part="Fill" upright="yes"
  void awake() override;

 protected:
  Node part() const { return part_; }
  bool upright() const { return upright_; }

 private:
  void draw();

  float value_ = 0, full_ = 0, smallest_ = 0;
  bool upright_ = false;
  std::string name_ = "Fill";
  Node part_;
  Vec2 start_;
};

// A progress bar that the player can set. Its object needs a touch area. A child "Knob" moves with the value.
class Slider : public ProgressBar {
 public:
  int steps = 0;                                   // number of positions from 0 to 1 that it snaps to; 0: moves freely
  NotCopied<std::function<void(float)>> onChange;  // also called when code changes the value
  NotCopied<std::function<void()>> onDragEnd;

  void set(float value) override;
  void read(const Attributes& attributes) override;  // steps="5" length="300"
  void awake() override;

 private:
  void follow();
  void placeKnob();

  float length_ = 300;
  Node knob_;
  bool changing_ = false;
};
