#include "best_runes.h"

#include "core/playerinfo.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/state.h"
#include "rune_screen.h"
#include "ui/click_binding.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window RuneAutoSetPopUp{Lasts::page};

constexpr int statCount = 3;  // 0 attack, 1 critical hits, 2 speed
constexpr std::array<const char*, statCount> togglePaths{"CheckAttack", "CheckCritical", "CheckAttackSP"};

struct State {
  std::vector<int> order;       // all stats, the most wanted first
  int tickedCount = statCount;  // how many of these are ticked, from the front
};
PerLogin<State> s;

std::vector<int> savedOrder() {
  std::vector<int> order;
  for (const auto stat : split(playerinfo::Data_string[playerinfo::ST_characterdata_string::runeAutoSetting], '#'))
    if (const int known = readInt(stat).value_or(statCount);
        known >= 0 && known < statCount && !std::ranges::count(order, known))
      order.push_back(known);
  for (int stat = 0; stat < statCount; ++stat)
    if (!std::ranges::count(order, stat)) order.push_back(stat);
  return order;
}

void draw() {
  for (int place = 0; place < statCount; ++place) {
    const Node pick = RuneAutoSetPopUp.find(std::string("Check/CheckWant/") + togglePaths[size_t(s->order[size_t(place)])]);
    pick.text("Order", std::to_string(place + 1));
    pick.find("Toggle").get<Toggle>()->set(place < s->tickedCount);
  }
}

// With all stats ticked, a tap starts a new order. After that, each tap ticks a stat as the next one, or unticks it.
void tapStat(int stat) {
  auto& order = s->order;
  const int place = int(std::ranges::find(order, stat) - order.begin());
  const auto move = [&](int to) { std::swap(order[size_t(place)], order[size_t(to)]); };
  if (s->tickedCount == statCount) {
    for (int i = 0; i < statCount; ++i) order[size_t(i)] = (stat + i) % statCount;
    s->tickedCount = 1;
  } else if (place < s->tickedCount) {
    move(--s->tickedCount);
  } else {
    move(s->tickedCount++);
  }
  draw();
}

Rune bestBigRune(int colour) {
  const auto worth = [](const Rune& rune) { return std::pair(rune.grade(), rune.level()); };
  Rune best;
  for (const auto& [key, row] : playerinfo::inventory_BigRune)
    if (const Rune rune{key, true}; rune.row() && rune.colour() == colour && (!best || worth(best) < worth(rune)))
      best = rune;
  return best;
}

// Returns the keys of the five strongest runes. The player's order of stats decides between equally strong ones.
std::string bestSmallRunes(int colour) {
  std::vector<Rune> runes;
  for (const auto& [key, row] : playerinfo::inventory_Rune)
    if (const Rune rune{key}; rune.row() && rune.colour() == colour) runes.push_back(rune);
  const auto wanted = savedOrder();
  std::ranges::stable_sort(runes, {}, [&](const Rune& rune) {
    return std::pair(-rune.strength(), std::ranges::find(wanted, rune.stat()) - wanted.begin());
  });
  std::string keys;
  int left = runePlaces - 1;
  for (const Rune& rune : runes)
    for (int copies = ownedCopies(rune); copies > 0 && left > 0; --copies, --left) keys += std::to_string(rune.key) + "#";
  return keys;
}

}  // namespace

void RuneAutoEquip() {
  SelectedRune({});
  std::array<std::string, runeColours> small;
  std::string big;
  for (int colour = 0; colour < runeColours; ++colour) {
    small[size_t(colour)] = bestSmallRunes(colour);
    big += std::to_string(bestBigRune(colour).key) + "#";
    if (!small[size_t(colour)].empty()) SetRuneReddot(colour, false);
  }
  sendRuneAct(RuneAct::equipBest, {small[0], small[1], small[2], big});
}

void OpenRuneAutoSetting() {
  *s = {.order = savedOrder()};
  openWindow(RuneAutoSetPopUp, "RunePopUp/RuneAutoSetPopUp", {}, {"BtnClose", "Cancel/No", "Ok/Yes"});
  for (int stat = 0; stat < statCount; ++stat)
    onClick(RuneAutoSetPopUp.find(std::string("Check/CheckWant/") + togglePaths[size_t(stat)] + "/Toggle"), tapStat, stat);
  AddOnClickEvent(RuneAutoSetPopUp.find("Ok/Yes"), [] { sendRuneAct(RuneAct::setOrder, {join(s->order, '#')}); });
  draw();
}

}  // namespace ProcessButton
