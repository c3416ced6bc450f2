#include "chest_opening.h"

#include "bursting_box.h"
#include "card_reveal.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/progression/combat_power.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/count_up.h"
#include "lobby/shell/reward_gain.h"
#include "net/reactions.h"
#include "opening_summary.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/moment.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "won_card.h"

using TextManager::GetString;

namespace ProcessButton {
namespace {

struct State {
  std::deque<Goods> OpenChestResultList;  // still to be shown one by one
  std::vector<Goods> AllGetGoodsList;
  int box = 0, boxes = 1;
  Action onClosed;  // closes the result of a war
  RoutineRef opening;
};
PerLogin<State> s;

// Goods of these types get a card each, in this order; stones only after a war. Within a type, the last one won comes first.
constexpr std::array cardTypes{goodsType::dice, goodsType::bigRune, goodsType::rune, goodsType::SkinDice,
                               goodsType::composeStone};
bool hasOwnCard(const Goods& won) {
  return std::ranges::count(cardTypes, won.type) > 0 && (s->onClosed || won.type != goodsType::composeStone);
}

// Ends the opening with a list of everything, unless the player has already seen the only prize on its card.
void endOpening(bool isInterrupted = false) {
  s->opening.stop();
  destroy(DiceChestOpenObj);
  destroy(Box_FX_a01_Obj);
  GameManager::resumeCounters();
  const auto all = std::exchange(s->AllGetGoodsList, {});
  const Action onClosed = std::exchange(s->onClosed, {});
  if (onClosed || all.size() > 1 || (all.size() == 1 && (isInterrupted || !hasOwnCard(all[0]))))
    return showSummary(all, s->box, onClosed);
  GetCombatPowerFromServer(playerinfo::CombatPowerType::Damage);
}

void slideOut(Node card) {
  for (const char* part : {"Left", "Last", "OpenAll", "Yes"}) card.find(part).hide();
  card.get<TweenPosition>()->restart();
}

Node addCard(const Goods& won) {
  const bool isFirst = !DiceChestOpenObj;
  if (!isFirst) slideOut(DiceChestOpenObj);
  DiceChestOpenObj = GetPrefabs("DiceChest/DiceChestOpen");
  const Node card = DiceChestOpenObj;
  drawWonCard(card.find("IconDice/Face"), won, card.find("Information/DiceGetNumber"));
  const auto& left = s->OpenChestResultList;
  card.show("Left", !left.empty());
  card.show("Last", left.empty() && !isFirst);
  card.show("OpenAll", !left.empty());
  card.text("Left/Label", formatText(GetString("UI_Chest_Left"), left.size()));
  card.text("Yes/Label", GetString(left.empty() ? "UI_OK" : "PB_TEXT_NEXT"));
  for (const char* next : {"Background", "Yes"}) onClick(card.find(next), skipStep);
  onClick(card.find("OpenAll"), endOpening);
  return card;
}

Routine CheckOpenChestResult(Node scene, bool withBox) {
  if (withBox) {
    Rarity best = Rarity::ordinary;
    for (const Goods& won : s->AllGetGoodsList) best = std::max(best, rarityOf(won));
    co_await openBox(scene, {goodsType::box, s->box, s->boxes}, lightOf(best));
  }
  while (scene && !s->OpenChestResultList.empty()) {
    const Goods won = s->OpenChestResultList.front();
    s->OpenChestResultList.pop_front();
    const Node card = addCard(won);
    co_await reveal(scene, card, won);
    if (card) co_await step(card, untilTap);
  }
  co_await Until{[scene] { return scene || !inBattle(); }};  // if a battle has closed the cards, the list waits for its end
  endOpening(!scene);
}

void beginOpening() {
  Box_FX_a01_Obj = GetPrefabs("DiceChest/Box_FX_a01");
  const Node scene = Box_FX_a01_Obj;
  AddOnClickEvent(scene.find("Background"), skipStep);
  const bool withBox = s->box > 0 && !skipsBoxes();
  for (const char* part : {"Box", "Title"}) scene.show(part, withBox);
  s->opening = UIManager::instance->start(CheckOpenChestResult(scene, withBox));
}

void prepareOpening(std::string_view goods, int box, int boxes, Action onClosed = {}) {
  destroy(DiceChestObj);
  s->opening.stop();
  s->box = box;
  s->boxes = boxes;
  s->onClosed = std::move(onClosed);
  GameManager::SetCountUpUpdate(true);
  s->AllGetGoodsList = wire::addedUp(wire::readGoods(goods));
  s->OpenChestResultList.clear();
  for (const goodsType type : cardTypes)
    for (auto won = s->AllGetGoodsList.rbegin(); won != s->AllGetGoodsList.rend(); ++won)
      if (won->type == type && hasOwnCard(*won)) s->OpenChestResultList.push_back(*won);
}

// True for goods whose counter on the screen shows the gain. All others need a window.
bool hasCounter(goodsType type) {
  return type == goodsType::gold || type == goodsType::dia || type == goodsType::card || type == goodsType::trophy;
}

int iconCount(int64_t amount) {
  if (amount < 1000) return amount < 150 ? 15 : int(amount / 10);
  if (amount < 10'000) return amount < 5000 ? 70 : 100;
  return int(std::max(150., std::sqrt(double(amount))));
}

// Waits until the player has closed earlier results, and for the end of a battle: the server's answer may come late. Goods
// that only fly to their counter don't wait for the list to close, as diamonds can be bought there.
Routine openWhenFree(std::string goods, int box, int boxes) {
  const auto won = wire::readGoods(goods);
  const bool flies = won.size() == 1 && hasCounter(won[0].type);
  if (flies) co_await NextTick();  // lets the window of the purchase close first
  co_await Until{[flies] { return !inBattle() && !Box_FX_a01_Obj && (flies || !DiceAllOpenObj); }};
  openResults(goods, box, boxes);
}

// Shows the bursting box only if the player has just opened it from its window or bought it in the store.
void receive(const std::vector<std::string_view>& values) {
  const auto number = [&](size_t i) { return i < values.size() ? readInt(values[i]).value_or(0) : 0; };
  const int box = DiceChestObj || *isBuying ? number(1) : 0;
  UIManager::instance->start(openWhenFree(std::string(values[0]), box, std::max(number(2), 1)));
}
const GameManager::Reactions reactions{{wire::ReactionType::openchest, receive}, {wire::ReactionType::buystore, receive}};

}  // namespace

void openResults(std::string_view goods, int box, int boxes) {
  prepareOpening(goods, box, boxes);
  const auto flies = [](const Goods& only) {
    return hasCounter(only.type) && PlayRewardGainEffect(only.type, iconCount(only.count), tappedPlace);
  };
  if (s->AllGetGoodsList.size() == 1 && flies(s->AllGetGoodsList[0])) s->AllGetGoodsList.clear();  // no window needed
  else if (box == 0 && s->OpenChestResultList.empty()) endOpening();
  else beginOpening();
}

void openWarBox(std::string_view goods, Action onClosed) {
  prepareOpening(goods, 0, 1, std::move(onClosed));
  beginOpening();
}

}  // namespace ProcessButton
