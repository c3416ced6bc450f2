// Pictures that something leaves behind as it flies. Each stays where it came to be and fades.
#pragma once
#include "engine/particles.h"

class UISpriteTrail : public Particles {
 public:
  void read(const Attributes& attributes) override;  // time="0.3" segments="6": how long a picture stays, how many are seen
};
