#include "bursting_box.h"

#include "core/game_data.h"
#include "engine/tween.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"

namespace ProcessButton {
namespace {

void colourBox(Node scene, int box) {
  const std::string icon(GameDataManager::cell(GameDataManager::boxTemplate_::icon, box));
  const Node body = scene.find("Box/Drop/Body");
  body.sprite("Colour", icon + "_base");
  body.sprite("Lid/Colour", icon + "_lid");
  body.sprite("Open/Colour", icon + "_inside");
}

// The box lands and shakes harder and harder while light shines through the gap below its lid.
Routine shakeBox(Node scene, Color light) {
  const Node box = scene.find("Box"), body = box.find("Drop/Body");
  co_await RealSeconds(0.3f);
  box.show("Dust");
  body.get<TweenScale>()->restart();
  co_await RealSeconds(0.1f);
  SoundManager::PlaySoundStartPoint(SoundType::SE_BoxOpen, 0.7f);
  body.show("Gap");
  body.find("Lid").get<TweenPosition>()->restart();
  body.find("Light").get<TweenAlpha>()->restart();
  body.get<TweenShake>()->restart();
  co_await RealSeconds(0.2f);
  body.color("Light", light);
}

void burst(Node scene, Color light) {
  const Node body = scene.find("Box/Drop/Body");
  for (const char* closed : {"Lid", "Gap", "Light"}) body.find(closed).hide();
  for (const char* open : {"Rays", "Confetti", "Cards"}) scene.show(open);
  body.show("Open");
  scene.color("Rays", light);
  scene.color("Glow", light);
  for (const char* part : {"Rays", "Glow"}) scene.find(part).place({0, -40});
  scene.get<TweenShake>()->restart();
}

}  // namespace

Routine openBox(Node scene, Goods boxes, Color light) {
  colourBox(scene, boxes.which);
  scene.text("Title/Label", getGoodsName(boxes) + (boxes.count > 1 ? " x" + std::to_string(boxes.count) : ""));
  const auto shaking = UIManager::instance->start(shakeBox(scene, light));
  co_await step(scene, 1.1f);
  shaking.stop();
  if (!scene) co_return;
  burst(scene, light);
  co_await step(scene, 0.35f);
  if (!scene) co_return;
  scene.find("Title").hide();
  scene.find("Box").get<TweenPosition>()->restart();
  scene.find("Box").get<TweenScale>()->restart();
  co_await step(scene, 0.2f);
}

}  // namespace ProcessButton
