#include "tween.h"

#include "clock.h"
#include "widget.h"

namespace {

const Registered<TweenPosition> position("TweenPosition");
const Registered<TweenScale> scale("TweenScale");
const Registered<TweenRotation> rotation("TweenRotation");
const Registered<TweenAlpha> alpha("TweenAlpha");
const Registered<TweenColor> color("TweenColor");
const Registered<TweenShake> shake("TweenShake");
const Registered<Replay> replay("Replay");

float eased(Tween::Ease ease, float t) {
  switch (ease) {
    case Tween::Ease::linear: return t;
    case Tween::Ease::in: return t * t;
    case Tween::Ease::out: return t * (2 - t);
    case Tween::Ease::inOut: return t * t * (3 - 2 * t);
    case Tween::Ease::back: {
      const float u = t - 1;
      return 1 + u * u * (2.7f * u + 1.7f);
    }
    case Tween::Ease::bounce: {
      constexpr float n = 7.5625f, d = 2.75f;
      if (t < 1 / d) return n * t * t;
      if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
      if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
      return t -= 2.625f / d, n * t * t + 0.984375f;
    }
  }
  return t;
}

}  // namespace

void Tween::read(const Attributes& a) {
  duration = a.number("duration", duration);
  delay = a.number("delay", delay);
  group = int(a.number("group", float(group)));
  style = a.oneOf("style", {"once", "loop", "pingpong"}, style);
  ease = a.oneOf("ease", {"linear", "in", "out", "inout", "back", "bounce"}, ease);
  then = a.oneOf("then", {"stay", "hide", "destroy"}, then);
  scaled = a.flag("scaled", scaled);
}

void Tween::ready() { show(); }
void Tween::show() { apply(eased(ease, progress_)); }

void Tween::forward() {
  direction_ = 1;
  waited_ = 0;
  enable();
}

void Tween::reverse() {
  direction_ = -1;
  waited_ = delay;  // the delay only applies forwards
  enable();
}

void Tween::reset() {
  paused_ = false;
  progress_ = 0;
  waited_ = 0;
  direction_ = 1;
  show();
}

void Tween::restart() {
  reset();
  enable();
}

void Tween::finish() {
  if (!enabled() || style != Style::once) return;
  waited_ = delay;
  progress_ = float(direction_ > 0);
  update();
}

void Tween::update() {
  if (paused_) return;
  const float step = scaled ? Clock::delta() : Clock::tickSeconds;
  if (waited_ < delay) {
    waited_ += step;
    return;
  }
  progress_ = duration > 0 ? progress_ + direction_ * step / duration : float(direction_ > 0);
  const bool over = direction_ > 0 ? progress_ >= 1 : progress_ <= 0;
  if (over && style == Style::loop) progress_ -= std::floor(progress_);
  if (over && style == Style::pingPong) direction_ = -direction_;
  progress_ = std::clamp(progress_, 0.f, 1.f);
  show();
  if (!over || style != Style::once) return;
  enable(false);
  if (const auto call = *onEnd_) call();
  if (then == Then::hide) node().hide();
  if (then == Then::destroy) destroy(node());
}

void TweenPosition::read(const Attributes& a) {
  Tween::read(a);
  from = a.pair("from", from);
  to = a.pair("to", to);
  by_ = a.pair("by");
}

void TweenPosition::awake() {
  if (by_ == Vec2()) return;
  from = node().position();
  to = from + by_;
}

void TweenScale::read(const Attributes& a) {
  Tween::read(a);
  from = a.both("from", from);
  to = a.both("to", to);
}

void TweenRotation::read(const Attributes& a) {
  Tween::read(a);
  from = a.number("from", from);
  to = a.number("to", to);
}

void TweenAlpha::read(const Attributes& a) {
  Tween::read(a);
  from = a.number("from", from);
  to = a.number("to", to);
}

void TweenColor::read(const Attributes& a) {
  Tween::read(a);
  from = a.color("from", from);
  to = a.color("to", to);
}

void TweenShake::read(const Attributes& a) {
  Tween::read(a);
  strength = a.number("strength", strength);
  power = a.oneOf("power", {"fades", "grows", "stays"}, power);
}

void TweenPosition::apply(float share) { node().place(mix(from, to, share)); }
void TweenScale::apply(float share) { node().scaleTo(mix(from, to, share)); }
void TweenRotation::apply(float share) { node().rotate(mix(from, to, share)); }
void TweenAlpha::apply(float share) { node().setAlpha(mix(from, to, share)); }

void TweenColor::apply(float share) {
  if (const auto widget = node().get<Widget>()) widget->setColor(mix(from, to, std::clamp(share, 0.f, 1.f)));
}

void TweenShake::apply(float share) {
  const float part = power == Power::fades ? 1 - share : power == Power::grows ? share : 1;
  const float angle = progress() * duration * 60;
  const bool over = share <= 0 || share >= 1;
  node().shift(over ? Vec2{} : Vec2{std::sin(angle * 1.9f), std::cos(angle * 2.3f)} * (strength * part));
}

void Replay::onShow() { restartTweens(node()); }

void restartTweens(Node node) {
  for (const auto& tween : node.all<Tween>()) tween->restart();
}

void resetTweens(Node node) {
  for (const auto& tween : node.all<Tween>()) {
    tween->reset();
    tween->enable(false);
  }
}

void finishTweens(Node node) {
  for (const auto& tween : node.all<Tween>())
    if (tween) tween->finish();
}
