#include "chest_opening.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/button.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/sprite.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/collection/skins.h"
#include "lobby/progression/combat_power.h"
#include "lobby/runes/runes.h"
#include "lobby/shell/count_up.h"
#include "lobby/shell/reward_gain.h"
#include "net/reactions.h"
#include "opening_summary.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"
#include "won_card.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

struct State {
  std::deque<Goods> OpenChestResultList;  // still to be shown one by one
  std::vector<Goods> AllGetGoodsList;
  int box = 0, boxes = 1;
  RoutineRef opening;
};
PerLogin<State> s;

// These are worth a look of their own. Of equally rare ones the last won comes first, in this order.
constexpr std::array shown{goodsType::dice, goodsType::bigRune, goodsType::rune, goodsType::SkinDice};
bool isShownAlone(const Goods& won) { return std::ranges::count(shown, won.type) > 0; }

// Equal goods count as one; lent dice stay apart from owned ones.
std::vector<Goods> addedUp(const std::vector<Goods>& won) {
  std::vector<Goods> all;
  for (const Goods& goods : won) {
    const auto same = std::ranges::find_if(all, [&](const Goods& other) {
      return std::tie(other.type, other.which, other.seconds) == std::tie(goods.type, goods.which, goods.seconds);
    });
    if (same == all.end()) all.push_back(goods);
    else same->count += goods.count;
  }
  return all;
}

// The box

void colourBox(Node scene, int box) {
  const std::string icon(GameDataManager::cell(GameDataManager::boxTemplate_::icon, box));
  const Node body = scene.find("Box/Drop/Body");
  body.sprite("Colour", icon + "_base");
  body.sprite("Lid/Colour", icon + "_lid");
  body.sprite("Open/Colour", icon + "_inside");
}

// It lands and shakes three times, harder each time, while light comes through the gap.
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
  for (const float strength : {4.f, 7.f, 11.f}) {
    const auto shake = body.get<TweenShake>();
    shake->strength = strength;
    shake->restart();
    co_await RealSeconds(0.2f);
    body.color("Light", light);
  }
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

Routine openBox(Node scene) {
  colourBox(scene, s->box);
  scene.text("Title/Label", getGoodsName({goodsType::box, s->box}) + (s->boxes > 1 ? " x" + std::to_string(s->boxes) : ""));
  Rarity best = Rarity::ordinary;
  for (const Goods& won : s->AllGetGoodsList) best = std::max(best, rarityOf(won));
  SoundManager::PlaySoundStartPoint(SoundType::SE_BoxDrop, 0.3f);
  const auto shaking = UIManager::instance->start(shakeBox(scene, lightOf(best)));
  co_await step(scene, 1.1f);
  shaking.stop();
  if (!scene) co_return;
  burst(scene, lightOf(best));
  co_await step(scene, 0.35f);
  if (!scene) co_return;
  scene.find("Title").hide();
  scene.find("Box").get<TweenPosition>()->restart();
  scene.find("Box").get<TweenScale>()->restart();
  co_await step(scene, 0.2f);
}

// The cards

// The cards of a die or skin add up on its way to the next level.
Routine UpdateGetDiceExp(Node card, GameManager::Progress now, int before) {
  const Node gauge = card.find("Information/Gage");
  constexpr float duration = 0.3f;
  for (float time = 0; gauge; time += Clock::tickSeconds) {
    const float cards = mix(float(before), float(now.cards), std::min(time / duration, 1.f));
    gauge.get<ProgressBar>()->set(cards / float(*now.cost));
    gauge.text("DiceNumb", std::to_string(int(cards)) + "/" + std::to_string(*now.cost));
    if (time >= duration) break;
    co_await NextTick();
  }
  card.show("UpgradePossible", now.enough());
}

std::optional<GameManager::Progress> progressOf(const Goods& won) {
  if (won.type == goodsType::SkinDice) return GameManager::skinProgress(won.which);
  if (won.type != goodsType::dice || won.seconds > 0) return {};
  const auto key = readInt(playerinfo::GetInventoryDiceByid(won.which, playerinfo::ST_Inventory_Dice::index));
  const auto* die = key ? playerinfo::inventory_Dice.find(*key) : nullptr;
  return die ? std::optional(GameManager::progressOf(*die)) : std::nullopt;
}

void showProgress(Node card, const Goods& won) {
  const auto progress = progressOf(won);
  if (!progress) return;
  const Node gauge = card.find("Information/Gage");
  gauge.show();
  if (progress->cost)
    return void(
        UIManager::instance->start(UpdateGetDiceExp(card, *progress, std::max(progress->cards - int(won.count), 0))));
  gauge.get<ProgressBar>()->set(1);
  gauge.text("DiceNumb", GetString("PB_TEXT_MAXLEVEL2"));
}

void showInformation(Node card, const Goods& won) {
  const Node information = card.find("Information");
  information.show();
  if (won.type == goodsType::rune || won.type == goodsType::bigRune)
    information.text("Stat", RuneKind{won.which, won.type == goodsType::bigRune}.effect());
  showProgress(card, won);
}

// The scene's light takes the colour of what the card shows.
void light(Node scene, Rarity rarity) {
  constexpr std::array strength{0.f, 0.4f, 0.5f, 0.6f};
  const Node rays = scene.find("Rays"), glow = scene.find("Glow");
  for (const Node part : {rays, glow}) {
    part.place({0, 200});
    part.color("", lightOf(rarity));
  }
  rays.fade(strength[size_t(rarity)]);
  rays.show(rarity > Rarity::ordinary);
  rays.get<TweenScale>()->restart();
  scene.find("Dusk/Night").get<TweenAlpha>()->reverse();
}

// Better ones come face down.
Routine turnCard(Node scene, Node card, Goods won) {
  const Rarity rarity = rarityOf(won);
  const Node face = card.find("IconDice/Face"), back = card.find("IconDice/Back");
  if (rarity > Rarity::ordinary) {
    back.get<TweenScale>()->restart();
    co_await RealSeconds(0.12f);
    if (!card) co_return;
    back.hide();
    face.show();
    face.get<TweenScale>()->restart();
    if (rarity < Rarity::legendary)
      SoundManager::Play(rarity == Rarity::hero ? SoundType::SE_Reward : SoundType::SE_MasteryClick);
  }
  light(scene, rarity);
  card.show("HeroFX", rarity == Rarity::hero);
  card.show("LegendFX", rarity == Rarity::legendary);
  co_await RealSeconds(rarity > Rarity::ordinary ? 0.15f : 0.25f);
  if (!card) co_return;
  showInformation(card, won);
  card.show("Ribbon", rarity == Rarity::legendary);
}

void endOpening() {
  s->opening.stop();
  destroy(DiceChestOpenObj);
  destroy(Box_FX_a01_Obj);
  GameManager::countOn();
  const auto all = std::exchange(s->AllGetGoodsList, {});
  if (all.size() > 1 || (all.size() == 1 && !isShownAlone(all[0]))) return showSummary(all, s->box);
  GetCombatPowerFromServer(playerinfo::CombatPowerType::Damage, true);
}

Routine CheckOpenChestResult(Node scene, bool withBox);

// The rest at once, but for the legendary ones: they show themselves.
void OnClickChestOpenAll() {
  std::erase_if(s->OpenChestResultList, [](const Goods& won) { return rarityOf(won) < Rarity::legendary; });
  s->opening.stop();
  s->opening = UIManager::instance->start(CheckOpenChestResult(Box_FX_a01_Obj, false));
}

void sweepAway(Node card) {
  for (const char* part : {"Left", "Last", "OpenAll", "Yes"}) card.find(part).hide();
  card.get<TweenPosition>()->restart();
}

Node addCard(const Goods& won) {
  const bool isFirst = !DiceChestOpenObj;
  if (!isFirst) sweepAway(DiceChestOpenObj);
  DiceChestOpenObj = GetPrefabs("DiceChest/DiceChestOpen");
  const Node card = DiceChestOpenObj;
  drawWonCard(card.find("IconDice/Face"), won, card.find("Information/DiceGetNumber"));
  const bool faceDown = rarityOf(won) > Rarity::ordinary;
  card.show("IconDice/Back", faceDown);
  card.show("IconDice/Face", !faceDown);
  const size_t left = s->OpenChestResultList.size();
  card.show("Left", left > 0);
  card.show("Last", left == 0 && !isFirst);
  card.show("OpenAll", left > 0);
  card.text("Left/Label", formatText(GetString("UI_Chest_Left"), left));
  AddOnClickEvent(card.find("Background"), hurry);
  onClick(card.find("Yes"), hurry);
  onClick(card.find("OpenAll"), OnClickChestOpenAll);
  BackKeyManager::SetBackKeyAction(card.find("Yes"));
  return card;
}

Routine showCard(Node scene, Goods won) {
  const Node card = addCard(won);
  const Rarity rarity = rarityOf(won);
  const bool last = s->OpenChestResultList.empty(), isLegend = rarity == Rarity::legendary;
  SoundManager::Play(isLegend ? SoundType::SE_LegendGhach : SoundType::SE_NormalGhach);
  if (isLegend) {
    scene.find("Rays").hide();
    scene.color("Glow", {0, 0, 0});
    scene.find("Dusk/Night").get<TweenAlpha>()->forward();
    card.show("IconDice/Edge");
    card.find("IconDice").get<TweenShake>()->restart();
    co_await step(card, 0.75f);
    if (!card) co_return;
  }
  UIManager::instance->start(turnCard(scene, card, won));
  if (last || isLegend) {
    card.show("Yes");
    if (last) card.text("Yes/Label", GetString("UI_OK"));
    co_await step(card, untilTap);
  } else {
    const std::array seconds{s->AllGetGoodsList.size() < 10 ? 0.6f : 0.45f, 0.9f, 1.2f};
    co_await step(card, seconds[size_t(rarity)]);
  }
}

Routine CheckOpenChestResult(Node scene, bool withBox) {
  if (withBox) co_await openBox(scene);
  while (scene && !s->OpenChestResultList.empty()) {
    const Goods won = s->OpenChestResultList.front();
    s->OpenChestResultList.pop_front();
    co_await showCard(scene, won);
  }
  if (scene) endOpening();
}

void beginOpening() {
  Box_FX_a01_Obj = GetPrefabs("DiceChest/Box_FX_a01");
  const Node scene = Box_FX_a01_Obj;
  AddOnClickEvent(scene.find("Background"), hurry);
  BackKeyManager::SetBackKeyAction(scene.find("Background"));
  const bool withBox = s->box > 0 && preferences::getInt("StoreFxSkip" + FileManager::id) != 1;
  for (const char* part : {"Box", "Title"}) scene.show(part, withBox);
  s->opening = UIManager::instance->start(CheckOpenChestResult(scene, withBox));
}

// Of very many only what is new or rare comes alone, and not all of that.
void chooseShown() {
  auto& list = s->OpenChestResultList;
  constexpr size_t many = 12, most = 5;
  if (list.size() <= many) return;
  std::erase_if(list, [](const Goods& won) { return rarityOf(won) < Rarity::hero && !isNew(won); });
  while (list.size() > most) list.pop_front();
}

// Its counter shows how much has come; everything else needs a window.
bool isCounted(goodsType type) {
  return type == goodsType::gold || type == goodsType::dia || type == goodsType::card || type == goodsType::trophy;
}

void receive(const std::vector<std::string_view>& values) {
  const auto number = [&](size_t i) { return i < values.size() ? readInt(values[i]).value_or(0) : 0; };
  openResults(values[0], number(1), std::max(number(2), 1));
}
const GameManager::Reactions reactions{{wire::ReactionType::openchest, receive}, {wire::ReactionType::buystore, receive}};

}  // namespace

void openResults(std::string_view goods, int box, int boxes) {
  destroy(DiceChestObj);
  s->opening.stop();
  s->box = box;
  s->boxes = boxes;
  GameManager::SetCountUpUpdate(true);
  s->AllGetGoodsList = addedUp(wire::readGoods(goods));
  s->OpenChestResultList.clear();
  for (const goodsType type : shown)
    for (auto won = s->AllGetGoodsList.rbegin(); won != s->AllGetGoodsList.rend(); ++won)
      if (won->type == type) s->OpenChestResultList.push_back(*won);
  std::ranges::stable_sort(s->OpenChestResultList, {}, rarityOf);  // the best one last
  chooseShown();
  const auto flies = [](const Goods& only) {
    return isCounted(only.type) &&
           PlayRewardGainEffect(only.type, saturate<int>(std::max(15., double(only.count) / 10)), tappedPlace);
  };
  if (s->AllGetGoodsList.size() == 1 && flies(s->AllGetGoodsList[0])) s->AllGetGoodsList.clear();  // it needs no window
  else if (box == 0 && s->OpenChestResultList.empty()) endOpening();
  else beginOpening();
}

}  // namespace ProcessButton
