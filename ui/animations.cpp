#include "animations.h"

#include "engine/clock.h"
#include "engine/tween.h"
#include "loaders.h"

void playBackwards(Node object, std::function<void()> then) {
  std::vector<Ref<Tween>> tweens;
  if (const auto tween = object.get<TweenPosition>()) tweens.push_back(tween);
  if (const auto tween = object.get<TweenScale>()) tweens.push_back(tween);
  if (tweens.empty() || !object.visible()) return then();
  const auto left = std::make_shared<size_t>(tweens.size());
  for (const auto& tween : tweens) {
    tween->onEnd([left, then] {
      if (--*left == 0) then();
    });
    tween->reverse();
  }
}

namespace ProcessButton {
namespace {

int lastMove = 0;  // the number of moves started so far

}  // namespace

void ResetTweenComponentsInChildren(Node object, bool isReplay) {
  for (const auto& tween : object.all<Tween>()) {
    if (dynamic_cast<TweenColor*>(tween.get()) || dynamic_cast<TweenShake*>(tween.get())) continue;
    tween->reset();
    if (isReplay) tween->forward();
    else tween->enable(false);
  }
}

void ResetTweenComponents(Node object) {
  const Ref<Tween> tweens[] = {object.get<TweenAlpha>(), object.get<TweenPosition>(), object.get<TweenScale>()};
  for (const auto& tween : tweens)
    if (tween) tween->restart();
}

void ReverseTweenAlphaChild(Node object, std::function<void()> then) {
  const auto tweens = object.all<TweenAlpha>();
  const auto end = [=] {
    if (!tweens.empty()) tweens.front()->onEnd({});  // otherwise the object would hide again after it has faded in
    object.hide();
    if (then) then();
  };
  if (tweens.empty()) return end();
  tweens.front()->onEnd(end);
  for (const auto& tween : tweens) tween->reverse();
}

void ObjectSetActive(Node object, bool active, float seconds) {
  if (UIManager::instance && object)
    UIManager::instance->after("show " + std::to_string(object.index()), seconds, [=] { object.show(active); });
}

Routine MoveToObj(Node object, Node target, float speed) {
  const int move = ++lastMove;
  do {
    co_await NextTick();
    if (!object || !target) co_return;
    object.placeWorld(mix(object.world(), target.world(), std::min(Clock::delta() * speed, 1.f)));
  } while (move == lastMove && distance(object.world(), target.world()) > 0.001f);
  object.placeWorld(target.world());
}

Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3) {
  const float u = 1 - t;
  return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

}  // namespace ProcessButton
