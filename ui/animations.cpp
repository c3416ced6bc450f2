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

int slides = 0;  // begun so far

}  // namespace

void ResetTweenComponentsInChildren(Node object, bool isReplay, bool bChildAllActive) {
  const auto tweens = object.all<Tween>();
  if (bChildAllActive)
    for (const Node child : object.children()) child.show();
  for (const auto& tween : tweens) {
    if (dynamic_cast<TweenColor*>(tween.get()) || dynamic_cast<TweenShake*>(tween.get())) continue;
    tween->reset();
    if (isReplay) tween->forward();
    else tween->enable(false);
  }
}

void ResetTweenComponents(Node object, bool isReplay) {
  const auto reset = [isReplay](Ref<Tween> tween) {
    if (!tween) return;
    tween->reset();
    if (isReplay) tween->forward();
    else tween->enable(false);
  };
  reset(object.get<TweenAlpha>());
  reset(object.get<TweenPosition>());
  reset(object.get<TweenScale>());
}

void ReverseTweenAlphaChild(Node object, bool isObjFalse, std::function<void()> then) {
  const auto tweens = object.all<TweenAlpha>();
  const auto end = [=] {
    object.hide();
    if (then) then();
  };
  if (isObjFalse && tweens.empty()) return end();
  if (isObjFalse) tweens.front()->onEnd(end);
  for (const auto& tween : tweens) tween->reverse();
}

void ObjectSetActive(Node object, bool active, float seconds) {
  if (UIManager::instance && object)
    UIManager::instance->after("show " + std::to_string(object.index()), seconds, [=] { object.show(active); });
}

Routine MoveToObj(Node object, Node target, float speed) {
  const int slide = ++slides;
  do {
    co_await NextTick();
    if (!object || !target) co_return;
    object.placeWorld(mix(object.world(), target.world(), std::min(Clock::delta() * speed, 1.f)));
  } while (slide == slides && distance(object.world(), target.world()) > 0.001f);
  object.placeWorld(target.world());
}

}  // namespace ProcessButton
