#include "sprite_trail.h"

namespace {
const Registered<UISpriteTrail> registered("UISpriteTrail");
}

void UISpriteTrail::read(const Attributes& attributes) {
  loop = stay = true;
  light = false;
  speed = {};
  Particles::read(attributes);
  const float time = attributes.number("time", 1);
  life = {time, time};
  rate = attributes.number("segments", 10) / time;
}
