// What a player presses: buttons, toggles, sliders and progress bars.
#pragma once
#include "touch.h"

class Button : public TouchArea {
 public:
  bool allowed() const { return allowed_; }
  void allow(bool on);  // a button that is not allowed looks grey and takes the touch without a click
  void click() override;
  void press(bool down) override;
  void read(const Attributes& attributes) override;  // grey="button_grey": its sprite while not allowed
  void onHide() override { sink(false); }

 private:
  void sink(bool down);

  bool allowed_ = true, sunk_ = false;
  std::string grey_, sprite_;
};

// Reports once when it first shows, and then each change of its value, also one made by code.
class Toggle : public Button {
 public:
  Own<std::function<void(bool)>> onChange;

  bool value() const { return value_; }
  void set(bool value);
  void click() override;
  void read(const Attributes& attributes) override;  // value="yes" on="Check" off="Cross": children shown for each
  void ready() override;

 private:
  void draw() const;

  bool value_ = false;
  std::string on_, off_;
};

// Shows a share from 0 to 1 by the width or height of a child, which the template gives its full size.
class ProgressBar : public Component {
 public:
  float value() const { return value_; }
  virtual void set(float value);                     // clamped; what is no number counts as 0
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

// A progress bar that the player sets: the object needs a touch area, and a child "Knob" goes with the value.
class Slider : public ProgressBar {
 public:
  int steps = 0;                             // values between 0 and 1 that it rests on; 0: any
  Own<std::function<void(float)>> onChange;  // also when code sets it
  Own<std::function<void()>> onDragEnd;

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
