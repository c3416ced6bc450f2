// Shows sprites one after the other: all of the atlas whose names begin alike, "walk_1", "walk_2" ... A tween
// like any other, so it restarts, loops and reports its end with them.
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
