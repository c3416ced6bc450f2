#include "best_runes.h"

#include "core/playerinfo.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/state.h"
#include "rune_screen.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

Window RuneAutoSetPopUp{Until::page};

constexpr int stats = 3;  // 0 attack, 1 critical hits, 2 speed
constexpr std::array<const char*, stats> switches{"CheckAttack", "CheckCritical", "CheckAttackSP"};

struct State {
  std::vector<int> order;  // of all of them
  int ticked = stats;      // the first ones
};
PerLogin<State> s;

std::vector<int> savedOrder() {
  std::vector<int> order;
  for (const auto stat : split(playerinfo::Data_string[playerinfo::ST_characterdata_string::runeAutoSetting], '#'))
    if (const int known = readInt(stat).value_or(stats); known >= 0 && known < stats && !std::ranges::count(order, known))
      order.push_back(known);
  for (int stat = 0; stat < stats; ++stat)
    if (!std::ranges::count(order, stat)) order.push_back(stat);
  return order;
}

void draw() {
  for (int place = 0; place < stats; ++place) {
    const Node pick = RuneAutoSetPopUp.find(std::string("Check/CheckWant/") + switches[size_t(s->order[size_t(place)])]);
    pick.text("Order", std::to_string(place + 1));
    pick.find("Toggle").get<Toggle>()->set(place < s->ticked);
  }
}

// With all of them ticked a new order begins; then each tap gives the next place or takes it away.
void tapStat(int stat) {
  auto& order = s->order;
  const int place = int(std::ranges::find(order, stat) - order.begin());
  const auto move = [&](int to) {
    order.erase(order.begin() + place);
    order.insert(order.begin() + to, stat);
  };
  if (s->ticked == stats) {
    for (int i = 0; i < stats; ++i) order[size_t(i)] = (stat + i) % stats;
    s->ticked = 1;
  } else if (place < s->ticked) {
    move(--s->ticked);
  } else {
    move(s->ticked++);
  }
  draw();
}

}  // namespace

// The five strongest of each colour, and its best big rune. Equal ones go by the player's order of stats.
void RuneAutoEquip() {
  OnButtonClickSoundPlay();
  SelectedRune({});
  std::string values = "17", bigOnes;
  const auto wanted = savedOrder();
  const auto worth = [](const Rune& rune) { return std::pair(rune.grade(), rune.level()); };
  for (int colour = 0; colour < runeColours; ++colour) {
    std::vector<std::pair<Rune, int>> small;
    Rune big;
    for (const auto& [key, row] : playerinfo::inventory_BigRune)
      if (const Rune rune{key, true}; rune.row() && rune.colour() == colour && (!big || worth(big) < worth(rune)))
        big = rune;
    for (const auto& [key, row] : playerinfo::inventory_Rune)
      if (const int count = readInt(row[playerinfo::ST_Inventory_Rune::count]).value_or(0);
          count > 0 && Rune{key}.row() && Rune{key}.colour() == colour)
        small.emplace_back(key, count);
    std::ranges::stable_sort(small, {}, [&](const auto& entry) {
      return std::pair(-entry.first.strength(), std::ranges::find(wanted, entry.first.stat()) - wanted.begin());
    });
    int left = runePlaces - 1;
    values += ",";
    for (const auto& [rune, count] : small)
      for (int copy = 0; copy < count && left > 0; ++copy, --left) values += std::to_string(rune.key) + "#";
    bigOnes += std::to_string(big.key) + "#";
    if (!small.empty()) SetRuneReddot(colour, false);
  }
  sendpackettext(PACKETTYPE::PT_ProcessRune, values + "," + bigOnes);
}

void OpenRuneAutoSetting() {
  *s = {.order = savedOrder()};
  openWindow(RuneAutoSetPopUp, "RunePopUp/RuneAutoSetPopUp", {}, {"BtnClose", "Cancel/No", "Ok/Yes"});
  for (int stat = 0; stat < stats; ++stat)
    onClick(RuneAutoSetPopUp.find(std::string("Check/CheckWant/") + switches[size_t(stat)] + "/Toggle"), tapStat, stat);
  AddOnClickEvent(RuneAutoSetPopUp.find("Ok/Yes"),
                  [] { sendpackettext(PACKETTYPE::PT_ProcessRune, "18," + join(s->order, '#')); });
  draw();
}

}  // namespace ProcessButton
