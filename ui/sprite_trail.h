// The trail of a flying object: pictures that stay where they appear, and fade.
#pragma once
#include "engine/particles.h"

class UISpriteTrail : public Particles {
 public:
  void read(const Attributes& attributes) override;  // time="0.3" segments="6": how long a picture lasts, how many there are
};
