// Shows sprites one after the other: all in the atlas whose names start with a prefix, such as "walk_1", "walk_2" ... It is
// a tween, so it can restart, loop and report its end.
#pragma once
#include "tween.h"

class SpriteAnimation : public Tween {
 public:
  SpriteAnimation() { ease = Ease::linear, style = Style::loop; }
  void setFramesPerSecond(float rate);

  void read(const Attributes& attributes) override;  // frames="walk_" rate="12"
  void awake() override;

 protected:
  void apply(float share) override;

 private:
  void find();

  std::string prefix_;
  float rate_ = 12;
  std::vector<std::string> frames_;
};
