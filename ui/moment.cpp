#include "moment.h"

#include "engine/clock.h"
#include "engine/tween.h"

namespace ProcessButton {
namespace {

Node playing;    // the scene of the current step
bool isSkipped;  // true if the player has hurried the current step

}  // namespace

Routine step(Node scene, float seconds) {
  constexpr float ignoredTime = 0.15f;
  playing = scene;
  co_await Until{[scene, seconds, time = 0.f]() mutable {
    time += Clock::tickSeconds;
    if (time < ignoredTime) isSkipped = false;
    return !scene || isSkipped || time >= seconds;
  }};
  playing = {};
  if (isSkipped) finishTweens(scene);
}

bool isMomentPlaying() { return bool(playing); }

bool wasSkipped() { return isSkipped; }

void skipStep() { isSkipped = true; }

}  // namespace ProcessButton
