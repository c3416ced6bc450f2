// A pull of the capsule machine: the crank turns, capsules fall out, and the player opens them.
#include "capsule_machine.h"
#include "chest_opening.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/progression/combat_power.h"
#include "net/reactions.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"
#include "won_card.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr int gold = 3, rainbow = 4;

struct Capsule {
  int grade;  // 1 (bronze) to 4 (rainbow)
  Goods prize;
  bool isSpecial;
  Node object;
  bool isOpening = false;

  bool isOpen() const { return object.shown("Item"); }
};
PerLogin<std::vector<Capsule>> capsules;  // of the last pull, the large one last
Window GachaOpenObj{Lasts::page};

std::string topSprite(int grade) {
  constexpr std::array tops{"bronze", "silver", "gold", "rainbow"};
  return std::string("capsule_top_") + tops[size_t(std::clamp(grade, 1, rainbow) - 1)];
}
Color lightOf(int grade) {
  constexpr std::array<Color, 4> lights{{{0xDD, 0xA9, 0x83}, {0xC6, 0xD3, 0xF0}, {0xFF, 0xC9, 0x3A}, {0xFF, 0x9A, 0xD2}}};
  return lights[size_t(std::clamp(grade, 1, rainbow) - 1)];
}

// Opening the capsules

void showCapsule(const Capsule& capsule, bool isLarge) {
  const Node item = capsule.object.find("Item");
  item.show();
  GameManager::SetSpriteAndNameForReactionReward(capsule.prize, {.Obj = item.find("ItemIcon"),
                                                                 .legnedBoard = item.find("LegendDiceBorder"),
                                                                 .human = item.find("IconHuman"),
                                                                 .unhuman = item.find("IconUnHuman")});
  const std::string count =
      capsule.prize.isPlain() || capsule.prize.count < 2 ? "" : " x" + std::to_string(capsule.prize.count);
  item.text("ItemName", getGoodsName(capsule.prize, ValueSide::right) + count);
  if (isLarge) {
    item.find("ItemName").get<Widget>()->resize({216, 44});
    item.text("Wearer", wearerText(capsule.prize));
  }
  item.show("SpecialFx", capsule.isSpecial);
}

void close() {
  destroy(GachaOpenObj);
  GachaObj.show();
  if (GachaObj) ShowGachaPopUP();
  GetCombatPowerFromServer(playerinfo::CombatPowerType::Damage);
}

void showButton(std::string_view text, void (*onTap)()) {
  const Node button = GachaOpenObj.find("Sprite (2)");
  button.show();
  button.text("Yes", GetString(text));
  // Ignores a click right after another tap in this place: the player was speeding up the capsules.
  button.get<TouchArea>()->guard = TouchArea::TapGuard::samePlace;
  onClick(button, onTap);
  BackKeyManager::SetBackKeyAction(button);
}

// Darkens the scene for a moment and shakes the capsule.
Routine shakeCapsule(Node capsule) {
  const Node scene = GachaOpenObj;
  const auto darkness = scene.find("Dusk/Night").get<TweenAlpha>();
  darkness->forward();
  capsule.get<TweenShake>()->restart();
  co_await step(scene, 0.3f);
  if (!scene) co_return;
  darkness->reverse();
  scene.get<TweenShake>()->restart();
}

Routine ShowGachaItemResult(size_t index) {
  const Capsule capsule = (*capsules)[index];
  const Node object = capsule.object, body = object.find("Capsule");
  if (capsule.isOpening || !object.shown()) co_return;
  (*capsules)[index].isOpening = true;
  GachaOpenObj.find("Hint").hide();
  const int grade = capsule.grade;
  const bool isLarge = index + 1 == capsules->size();
  SoundManager::Play(SoundType::SE_HeroGhach_CapsuleClick);
  if (isLarge && grade == rainbow) co_await shakeCapsule(body);
  if (!object) co_return;
  body.get<TweenRotation>()->enable(false);
  restartTweens(body.find("Top"));
  body.find("Bottom").get<TweenAlpha>()->restart();
  object.find("CapsuleName").hide();
  for (const char* part : {"Rays", "Ribbon"}) object.show(part, grade > 1 && isLarge);
  object.show("Confetti", grade >= gold);
  showCapsule(capsule, isLarge);
  co_await RealSeconds(0.3f);
  if (object && std::ranges::all_of(*capsules, &Capsule::isOpen)) showButton("PB_TEXT_CLOSE", close);
}
void open(size_t index) { UIManager::instance->start(ShowGachaItemResult(index)); }

// Opens the capsules one by one. The large one comes last, after a short pause.
Routine openAll() {
  for (size_t i = 0; i < capsules->size() && GachaOpenObj; ++i) {
    if ((*capsules)[i].isOpening) continue;
    const bool last = i + 1 == capsules->size();
    co_await step(GachaOpenObj, last ? 0.5f : 0.1f);
    open(i);
  }
}
void ShowGachaItemResultAll() {
  GachaOpenObj.find("Sprite (2)").hide();
  UIManager::instance->start(openAll());
}

// The pull

Node addCapsule(const Capsule& capsule, Node place) {
  const Node object = GetPrefabsBase("DiceGacha/Capsule_item", place);
  object.hide();
  object.find("Capsule/Top").sprite(topSprite(capsule.grade));
  for (const char* label : {"CapsuleName", "Ribbon/Label"})
    object.text(label, GetString("PB_TEXT_CAPSULE" + std::to_string(capsule.grade)));
  for (const char* light : {"Rays", "FX"}) object.color(light, lightOf(capsule.grade));
  return object;
}

void placeCapsules() {
  const Node grid = GachaOpenObj.find("10capsule");
  for (size_t i = 0; i < capsules->size(); ++i) {
    Capsule& capsule = (*capsules)[i];
    const bool isLarge = i + 1 == capsules->size();
    capsule.object = addCapsule(capsule, isLarge ? GachaOpenObj.find("Bead") : grid);
    capsule.object.show("FX", isLarge || capsule.grade >= gold);
    AddOnClickEvent(capsule.object, [i] { open(i); });
  }
  grid.get<Grid>()->reposition();
}

// Moves a capsule from the machine to its place.
void flyOut(const Capsule& capsule) {
  capsule.object.show();
  const Node body = capsule.object.find("Capsule");
  const auto tween = body.get<TweenPosition>();
  tween->to = body.position();
  body.placeWorld(GachaObj.find("Machine/Won").world());
  tween->from = body.position();
  tween->restart();
  body.get<TweenScale>()->restart();
  if (capsule.grade >= gold) body.get<TweenRotation>()->restart();
  SoundManager::Play(SoundType::SE_HeroGhachOneGet);
}

Routine ShowGachaResult() {
  destroy(GachaOpenObj);
  GachaOpenObj = GetPrefabs("DiceGacha/DiceGachaOpen");
  const Node scene = GachaOpenObj;
  const bool isSingle = capsules->size() == 1;
  scene.find("Dusk").get<TweenAlpha>()->onEnd([] { GachaObj.hide(); });  // the dark covers the machine now
  AddOnClickEvent(scene.find("Background"), skipStep);
  if (isSingle) scene.find("Bead").place({});
  placeCapsules();
  for (size_t i = 0; i < capsules->size(); ++i) {
    if (i > 0) co_await step(scene, 0.1f);
    if (!scene) co_return;
    flyOut((*capsules)[i]);
  }
  scene.find("Hint").show();
  BackKeyManager::SetBackKeyAction(scene.find("Background"));
  if (!isSingle) co_return showButton("PB_TEXT_OPENALL", ShowGachaItemResultAll);
  BackKeyManager::SetBackKeyAction(capsules->back().object);
}

void shakeMachine(Node machine) {
  machine.find("Crank").get<TweenRotation>()->restart();
  for (const Node capsule : machine.find("Capsules").children()) {
    const auto turn = capsule.get<TweenRotation>();
    turn->from = capsule.rotation();
    turn->to = turn->from + visualRandom.range(-120.f, 120.f);
    turn->restart();
    capsule.get<TweenShake>()->restart();
  }
}

Routine OpenGacha() {
  const Node window = GachaObj, machine = window.find("Machine"), won = machine.find("Won");
  window.show("Cover");
  AddOnClickEvent(window.find("Cover"), skipStep, &skipStep);
  SoundManager::Play(capsules->size() > 1 ? SoundType::SE_HeroGhachTen : SoundType::SE_HeroGhachOne);
  if (capsules->size() > 1) window.get<TweenShake>()->restart();
  shakeMachine(machine);
  co_await step(window, 0.42f);
  if (!window) co_return;
  won.show();
  won.find("Capsule/Top").sprite(topSprite(capsules->back().grade));
  won.color("Light", lightOf(capsules->back().grade));
  won.get<TweenPosition>()->restart();
  co_await step(window, 0.5f);
  for (const Node part : {won, window.find("Cover")}) part.hide();
  if (window) co_await ShowGachaResult();
}

// values: the prizes as "special*type*value*count&...", their grades as "1*3*...", and the number of capsules
void openGacha(const std::vector<std::string_view>& values) {
  capsules->clear();
  const auto grades = split(values.at(1), '*');
  for (const auto entry : split(values[0], '&')) {
    const auto prize = wire::readGoods(entry.substr(std::min(entry.find('*') + 1, entry.size())));
    if (prize.empty() || capsules->size() >= grades.size()) continue;
    capsules->push_back({readInt(grades[capsules->size()]).value_or(1), prize[0], entry.starts_with("1*"), {}});
  }
  if (capsules->empty()) return;
  if (!GachaObj) ShowGachaPopUP();
  // The machine's days may be over. Then only the prizes are shown.
  if (GachaObj) UIManager::instance->start(OpenGacha());
  else openResults(join(*capsules, '&', [](const Capsule& capsule) { return capsule.prize.text(); }));
}
const GameManager::Reactions reactions{{wire::ReactionType::openGacha, openGacha}};

}  // namespace
}  // namespace ProcessButton
