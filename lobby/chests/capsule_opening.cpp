// A pull of the capsule machine: the crank turns, capsules fall out, and the player opens them.
#include "capsule_machine.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "net/reactions.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr int gold = 3, rainbow = 4;

struct Capsule {
  int grade;  // from 1, bronze
  Goods prize;
  bool isSpecial;
  Node object;  // once it has come out of the machine
  bool isOpen = false;
};
PerLogin<std::vector<Capsule>> capsules;  // of the last pull, the large one last
Window GachaOpenObj{Until::page};

std::string topOf(int grade) {
  constexpr std::array tops{"bronze", "silver", "gold", "rainbow"};
  return std::string("capsule_top_") + tops[size_t(std::clamp(grade, 1, rainbow) - 1)];
}
Color lightOf(int grade) {
  constexpr std::array<Color, 4> lights{{{0xDD, 0xA9, 0x83}, {0xC6, 0xD3, 0xF0}, {0xFF, 0xC9, 0x3A}, {0xFF, 0x9A, 0xD2}}};
  return lights[size_t(std::clamp(grade, 1, rainbow) - 1)];
}

// What comes out

void ShowGachaItem(Capsule& capsule) {
  const Node item = capsule.object.find("Item");
  item.show();
  GameManager::SetSpriteAndNameForReactionReward(capsule.prize, {.Obj = item.find("ItemIcon")});
  const std::string count =
      capsule.prize.isPlain() || capsule.prize.count < 2 ? "" : " x" + std::to_string(capsule.prize.count);
  item.text("ItemName", getGoodsName(capsule.prize, ValueSide::right) + count);
  item.show("SpecialFx", capsule.isSpecial);
}

void close() {
  destroy(GachaOpenObj);
  if (GachaObj) ShowGachaPopUP();
}

void ShowGachaItemResultAll();

void showButton() {
  if (!GachaOpenObj) return;
  const bool allOpen = std::ranges::all_of(*capsules, &Capsule::isOpen);
  const Node button = GachaOpenObj.find("Sprite (2)");
  button.show(allOpen || capsules->size() > 1);
  button.text("Yes", GetString(allOpen ? "PB_TEXT_CLOSE" : "PB_TEXT_OPENALL"));
  onClick(button, allOpen ? close : ShowGachaItemResultAll);
}

Routine ShowGachaItemResult(size_t index) {
  Capsule& capsule = (*capsules)[index];
  const Node object = capsule.object;
  if (capsule.isOpen || !object) co_return;
  capsule.isOpen = true;
  const int grade = capsule.grade;
  SoundManager::Play(grade == rainbow ? SoundType::SE_Mythghacha : SoundType::SE_HeroGhach_CapsuleClick);
  object.find("Capsule").get<TweenRotation>()->enable(false);
  for (const auto& tween : object.find("Capsule/Top").all<Tween>()) tween->restart();
  object.find("Capsule/Bottom").get<TweenAlpha>()->restart();
  object.find("CapsuleName").hide();
  object.show("Rays", grade > 1 && index + 1 == capsules->size());
  object.show("Confetti", grade >= gold);
  ShowGachaItem(capsule);
  co_await RealSeconds(0.3f);
  showButton();
}
void open(size_t index) { UIManager::instance->start(ShowGachaItemResult(index)); }

// The large one comes last, after a moment.
Routine openAll() {
  for (size_t i = 0; i < capsules->size() && GachaOpenObj; ++i) {
    if ((*capsules)[i].isOpen) continue;
    const bool last = i + 1 == capsules->size();
    co_await step(GachaOpenObj, last ? 0.5f : 0.08f);
    open(i);
  }
}
void ShowGachaItemResultAll() {
  GachaOpenObj.find("Sprite (2)").hide();
  UIManager::instance->start(openAll());
}

// The pull

void layOut(size_t index) {
  Capsule& capsule = (*capsules)[index];
  const bool isLarge = index + 1 == capsules->size();
  const Node parent = GachaOpenObj.find(isLarge ? "Bead" : "10capsule"),
             object = GetPrefabsBase("DiceGacha/Capsule_item", parent);
  capsule.object = object;
  object.find("Capsule/Top").sprite(topOf(capsule.grade));
  object.text("CapsuleName", GetString("PB_TEXT_CAPSULE" + std::to_string(capsule.grade)));
  object.color("Rays", lightOf(capsule.grade));
  object.color("FX", lightOf(capsule.grade));
  object.show("FX", isLarge || capsule.grade >= gold);
  if (isLarge) object.find("Capsule").get<TweenRotation>()->restart();
  else parent.get<Grid>()->reposition();
  AddOnClickEvent(object, [index] { open(index); });
  SoundManager::Play(SoundType::SE_HeroGhachOneGet);
}

Routine ShowGachaResult() {
  GachaOpenObj = GetPrefabs("DiceGacha/DiceGachaOpen");
  const Node scene = GachaOpenObj;
  AddOnClickEvent(scene.find("Background"), hurry);
  if (capsules->size() == 1) scene.find("Bead").place({});
  for (size_t i = 0; i < capsules->size(); ++i) {
    if (i > 0) co_await step(scene, 0.1f);
    if (!scene) co_return;
    layOut(i);
  }
  BackKeyManager::SetBackKeyAction(scene.find("Sprite (2)"));
  showButton();
}

void tumble(Node machine) {
  machine.find("Crank").get<TweenRotation>()->restart();
  for (const Node capsule : machine.find("Capsules").children()) {
    const auto turn = capsule.get<TweenRotation>();
    turn->from = capsule.rotation();
    turn->to = turn->from + looks.range(-120.f, 120.f);
    turn->restart();
    capsule.get<TweenShake>()->restart();
  }
}

Routine OpenGacha() {
  const Node window = GachaObj, machine = window.find("Machine"), won = machine.find("Won");
  window.show("Cover");
  AddOnClickEvent(window.find("Cover"), hurry, &hurry);
  SoundManager::Play(capsules->size() > 1 ? SoundType::SE_HeroGhachTen : SoundType::SE_HeroGhachOne);
  if (capsules->size() > 1) window.get<TweenShake>()->restart();
  tumble(machine);
  co_await step(window, 0.42f);
  if (!window) co_return;
  won.show();
  won.find("Capsule/Top").sprite(topOf(capsules->back().grade));
  won.color("Light", lightOf(capsules->back().grade));
  won.get<TweenPosition>()->restart();
  co_await step(window, 0.5f);
  for (const Node part : {won, window.find("Cover")}) part.hide();
  if (window) UIManager::instance->start(ShowGachaResult());
}

// special*type*value*count&..., the grades 1*3*..., and how many capsules were asked for
void openGacha(const std::vector<std::string_view>& values) {
  capsules->clear();
  const auto grades = split(values.at(1), '*');
  for (const auto entry : split(values[0], '&')) {
    const auto prize = wire::readGoods(entry.substr(std::min(entry.find('*') + 1, entry.size())));
    if (prize.empty() || capsules->size() >= grades.size()) continue;
    capsules->push_back({readInt(grades[capsules->size()]).value_or(1), prize[0], entry.starts_with("1*"), {}});
  }
  if (!capsules->empty() && GachaObj) UIManager::instance->start(OpenGacha());
}
const GameManager::Reactions reactions{{wire::ReactionType::openGacha, openGacha}};

}  // namespace
}  // namespace ProcessButton
