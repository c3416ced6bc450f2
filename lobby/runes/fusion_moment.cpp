#include "fusion_moment.h"

#include <numbers>

#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window ComposeFX{Lasts::page};

constexpr int lampCount = 24, placeCount = 8;
constexpr float lampRadius = 251, runeRadius = 168;  // distance from the middle of the dial
constexpr Color lit{0xFF, 0xC9, 0x3A}, dark{0x33, 0x2A, 0x63};

Vec2 dialPosition(float turn, float radius) {  // clockwise from the top
  const float angle = turn * 2 * std::numbers::pi_v<float>;
  return Vec2{std::sin(angle), std::cos(angle)} * radius;
}

int litLamps(float chance) {
  const int lit = int(std::lround(chance / 100 * lampCount));
  return chance >= 100 ? lampCount : std::clamp(lit, chance > 0 ? 1 : 0, lampCount - 1);
}

void layOut(Node scene, const Outcome& outcome) {
  const Node dial = scene.find("Dial");
  const auto all = dial.find("Lamps").children();
  for (int lamp = 0; lamp < lampCount; ++lamp) {
    all[size_t(lamp)].place(dialPosition(float(lamp) / lampCount, lampRadius));
    all[size_t(lamp)].color("", lamp < litLamps(outcome.chance) ? lit : dark);
  }
  const int count = int(outcome.used.size());
  for (int i = 0; i < count; ++i) {
    const Node tile = GetPrefabsBase("RunePopUp/Rune_Collect", dial.find("Runes"));
    drawRune(tile, outcome.used[size_t(i)]);
    tile.place(dialPosition(float(i) / float(count > 5 ? placeCount : count), runeRadius));
  }
  scene.text("Title/Label", TextManager::GetString(outcome.title));
  dial.text("Percent", formatText("{0:0.##}%", outcome.chance));
}

// Describes the effect of the new rune or, after a failure, the consolation prize.
std::string explanation(const Outcome& outcome) {
  if (outcome.made) return outcome.made.effect();
  if (!outcome.consolation) return "";
  return formatText(TextManager::GetString("PB_TEXT_GETITEM"), getGoodsName(outcome.consolation), outcome.consolation.count);
}

// The light circles twice, then stops at a lit lamp for success or at a dark one for failure.
void spin(Node scene, const Outcome& outcome) {
  const int lit = litLamps(outcome.chance);
  const int lamp = outcome.made ? visualRandom.range(0, lit) : visualRandom.range(lit, lampCount);
  const Node dial = scene.find("Dial");
  const auto runner = dial.find("Runner").get<TweenRotation>();
  runner->to = -360 * (2 + float(lamp) / lampCount);
  runner->restart();
  dial.show("Runner");
  dial.show("Percent", false);
  dial.find("Runes").get<TweenScale>()->restart();
  dial.find("Runes").get<TweenRotation>()->restart();
}

void showSuccess(Node scene, const Outcome& outcome) {
  constexpr float starGap = 66;
  const Node result = scene.find("Success");
  const RuneKind& rune = outcome.made;
  scene.show("Dial", false);
  drawRune(result.find("Rune"), rune);
  const auto stars = result.find("Stars").children();
  for (int i = 0; i < int(stars.size()); ++i) {
    stars[size_t(i)].show(i <= rune.grade());
    stars[size_t(i)].place({starGap * (float(i) - float(rune.grade()) / 2), 0});
  }
  result.show("Pillar", rune.isBig);
  result.show("Crown", rune.isBig);
  result.show();
  SoundManager::Play(SoundType::SE_Rune_Success);
}

void showFailure(Node scene, const Goods& consolation) {
  const Node dial = scene.find("Dial");
  for (const Node lamp : dial.find("Lamps").children()) lamp.color("", dark);
  dial.show("Runner", false);
  dial.show("Runes", false);
  dial.show("Faild");
  dial.show("Faild/Comfort", bool(consolation));
  if (consolation) GameManager::SetSpriteAndNameForReactionReward(consolation, {.Obj = dial.find("Faild/Comfort")});
  SoundManager::Play(SoundType::SE_Rune_Failed);
}

Routine play(Node scene, Outcome outcome) {
  co_await step(scene, 0.7f);
  if (!scene) co_return;
  SoundManager::Play(SoundType::SE_Rune_LevelUp);
  spin(scene, outcome);
  co_await step(scene, 1.2f);
  if (!scene) co_return;
  co_await step(scene, 0.25f);
  if (!scene) co_return;
  if (outcome.made) showSuccess(scene, outcome);
  else showFailure(scene, outcome.consolation);
  co_await step(scene, 0.3f);
  if (!scene) co_return;
  scene.show("Title", false);
  const Node words = scene.find("Words");
  words.show("Won", bool(outcome.made));
  words.show("Lost", !outcome.made);
  words.text("Won/Label", outcome.made.name());
  words.text("RuneInfo", explanation(outcome));
  words.show();
  co_await step(scene, untilTap);
  destroy(scene);
}

}  // namespace

void showFusion(const Outcome& outcome) {
  destroy(ComposeFX);
  ComposeFX = GetPrefabs("DiceRune/ComposeFX");
  layOut(ComposeFX, outcome);
  AddOnClickEvent(ComposeFX.find("ComposeBack"), skipStep);
  onClick(ComposeFX.find("Words/Yes"), skipStep);
  UIManager::instance->start(play(ComposeFX, outcome));
}

}  // namespace ProcessButton
