#include "card_reveal.h"

#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/button.h"
#include "engine/tween.h"
#include "lobby/collection/skins.h"
#include "lobby/runes/runes.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"
#include "won_card.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

// Counts up the cards of a die or skin towards its next level. Surplus cards count twice as fast, with a sound.
Routine UpdateGetDiceExp(Node card, GameManager::Progress target, int before) {
  const Node gauge = card.find("Information/Gage");
  GameManager::Progress shown{before, target.cost};
  int tenths = before * 10;
  while (gauge) {
    const bool rises = std::exchange(shown.cards, tenths / 10) < tenths / 10;
    gauge.get<ProgressBar>()->set(float(tenths) / 10 / float(*target.cost));
    gauge.text("DiceNumb", std::to_string(shown.cards) + "/" + std::to_string(*target.cost));
    card.show("UpgradePossible", shown.hasEnoughCards());
    if (rises && shown.hasEnoughCards()) SoundManager::Play(SoundType::SE_GageUping);
    if (shown.cards >= target.cards) break;
    co_await NextTick();
    tenths += shown.hasEnoughCards() ? 2 : 1;
  }
}

std::optional<GameManager::Progress> progressOf(const Goods& won) {
  if (won.type == goodsType::SkinDice) return GameManager::skinProgress(won.which);
  if (won.type != goodsType::dice || won.seconds > 0) return {};
  const auto* die = playerinfo::inventory_Dice.find(GameManager::keyOf(won.which));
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
    information.text("Stat", RuneKind{won.which, won.type == goodsType::bigRune}.effect(0, "{0:0.##}"));
  information.text("Wearer", wearerText(won));
  showProgress(card, won);
}

// Gives the scene's light the colour of the card's rarity.
void lightScene(Node scene, Rarity rarity) {
  constexpr std::array strength{0.f, 0.4f, 0.5f, 0.6f};
  const Node rays = scene.find("Rays"), glow = scene.find("Glow");
  for (const Node part : {rays, glow}) {
    part.place({0, 200});
    part.color("", lightOf(rarity));
  }
  rays.setAlpha(strength[size_t(rarity)]);
  rays.show(rarity > Rarity::ordinary);
  rays.get<TweenScale>()->restart();
  scene.find("Dusk/Night").get<TweenAlpha>()->reverse();
}

// Turns the card over, unless it is an ordinary one, which starts face up. Then shows its details.
Routine turnCard(Node scene, Node card, Goods won, Rarity rarity) {
  const Node face = card.find("IconDice/Face"), back = card.find("IconDice/Back");
  if (rarity > Rarity::ordinary) {
    back.get<TweenScale>()->restart();
    co_await RealSeconds(0.12f);
    if (!card) co_return;
    back.hide();
    face.show();
    face.get<TweenScale>()->restart();
  }
  lightScene(scene, rarity);
  card.show("HeroFX", rarity == Rarity::hero);
  for (const char* part : {"LegendFX", "Ribbon"}) card.show(part, rarity == Rarity::legendary);
  if (rarity == Rarity::legendary) co_return;
  co_await RealSeconds(rarity > Rarity::ordinary ? 0.08f : 0.2f);
  if (card) showInformation(card, won);
}

}  // namespace

Routine reveal(Node scene, Node card, Goods won) {
  const bool isSkin = won.type == goodsType::SkinDice;  // skins appear without effects and sound
  const Rarity rarity = isSkin ? Rarity::ordinary : rarityOf(won);
  const bool isLegend = rarity == Rarity::legendary;
  card.show("IconDice/Back", rarity > Rarity::ordinary);
  card.show("IconDice/Face", rarity == Rarity::ordinary);
  if (!isSkin) SoundManager::Play(isLegend ? SoundType::SE_LegendGhach : SoundType::SE_NormalGhach);
  if (isLegend) {
    scene.find("Rays").hide();
    scene.color("Glow", {0, 0, 0});
    scene.find("Dusk/Night").get<TweenAlpha>()->forward();
    card.show("IconDice/Edge");
    card.find("IconDice").get<TweenShake>()->restart();
    co_await step(card, 0.75f);
  }
  if (!card) co_return;
  UIManager::instance->start(turnCard(scene, card, won, rarity));
  if (!isLegend) co_return;
  co_await step(card, wasSkipped() ? 0.3f : 2.17f);  // after a skip, the card still shows for a moment
  if (card) showInformation(card, won);
}

}  // namespace ProcessButton
