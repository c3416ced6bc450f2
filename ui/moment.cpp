#include "moment.h"

#include "engine/clock.h"
#include "engine/tween.h"

namespace ProcessButton {
namespace {

Node playing;    // the scene of the current step
bool isHurried;  // true if the player has hurried the current step

}  // namespace

Routine step(Node scene, float seconds) {
  constexpr float instant = 0.15f;
  playing = scene;
  co_await Until{[scene, seconds, time = 0.f]() mutable {
    time += Clock::tickSeconds;
    if (time < instant) isHurried = false;
    return !scene || isHurried || time >= seconds;
  }};
  playing = {};
  if (isHurried) finishTweens(scene);
}

bool momentPlays() { return bool(playing); }

bool wasHurried() { return isHurried; }

void hurry() { isHurried = true; }

}  // namespace ProcessButton
