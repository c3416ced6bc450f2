#include "sprite_animation.h"

#include "sprite.h"

namespace {
const Registered<SpriteAnimation> registered("SpriteAnimation");
}

void SpriteAnimation::setFramesPerSecond(float rate) {
  rate_ = std::max(rate, 0.1f);
  duration = float(std::max<size_t>(frames_.size(), 1)) / rate_;
}

void SpriteAnimation::read(const Attributes& a) {
  Tween::read(a);
  prefix_ = a.text("frames");
  rate_ = a.number("rate", rate_);
}

void SpriteAnimation::awake() {
  const auto sprite = node().get<Sprite>();
  frames_ = Atlases::names(sprite ? sprite->atlas() : "", prefix_);
  if (frames_.empty()) logs::errorOnce("no sprite's name starts with \"" + prefix_ + "\"");
  setFramesPerSecond(rate_);
}

void SpriteAnimation::apply(float share) {
  const auto sprite = node().get<Sprite>();
  if (!sprite || frames_.empty()) return;
  const size_t frame = size_t(std::clamp(share, 0.f, 1.f) * float(frames_.size()));
  sprite->setSprite(frames_[std::min(frame, frames_.size() - 1)]);
}
