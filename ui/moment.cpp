#include "moment.h"

#include "engine/clock.h"
#include "engine/tween.h"

namespace ProcessButton {
namespace {

bool isHurried;  // since the running step began

}  // namespace

Routine step(Node scene, float seconds) {
  constexpr float instant = 0.15f;
  co_await Until{[scene, seconds, time = 0.f]() mutable {
    time += Clock::tickSeconds;
    if (time < instant) isHurried = false;
    return !scene || isHurried || time >= seconds;
  }};
  if (isHurried) finishTweens(scene);
}

void hurry() { isHurried = true; }

}  // namespace ProcessButton
