#include "collection_list.h"

#include "core/game_data_lookups.h"
#include "deck_panel.h"
#include "dice_badges.h"
#include "dice_cards.h"
#include "dice_details.h"
#include "dice_page.h"
#include "engine/format.h"
#include "engine/scroll_view.h"
#include "hidden_cave.h"
#include "ui/click_binding.h"
#include "ui/message_box.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;

namespace GameManager {
namespace {

// Returns the player's dice in the chosen order. One of the orders puts dice that can be upgraded first.
std::vector<int> ordered() {
  std::vector<int> dice = sortedDice();
  if (SelectedDicesettingSortType == tagDiceSettingSortType::LEVEL_ABLE)
    std::ranges::stable_partition(dice,
                                  [](int key) { return progressOf(playerinfo::inventory_Dice[key]).hasEnoughCards(); });
  return dice;
}

// Returns the dice kinds that the player doesn't have, the rarest first.
std::vector<int> missingKinds() {
  std::set<int> known;
  for (const auto& [key, die] : playerinfo::inventory_Dice) {
    const int kind = parseInt(die[ST_Inventory_Dice::id]), grade = gradeOf(kind);
    if (grade != hiddenHero || isAvailable(die)) known.insert(kind);
    if (grade == awakened) known.insert(readInt(die[ST_Inventory_Dice::awake]).value_or(0));  // the kind it was before
  }
  std::vector<int> kinds;
  for (int kind = 1; kind < rows(Table::DiceTemplate); ++kind)
    if (cell(diceTemplate_::use, kind) == "1" && gradeOf(kind) != awakened && !known.contains(kind)) kinds.push_back(kind);
  std::ranges::stable_sort(kinds, std::greater(), gradeOf);
  return kinds;
}

}  // namespace

void UpdateDicesettingAll() {
  const DiceLists lists;
  const auto newKinds = ProcessButton::newDice();
  for (const int key : ordered()) {
    const DiceRow& die = playerinfo::inventory_Dice[key];
    const int kind = parseInt(die[ST_Inventory_Dice::id]);
    if (gradeOf(kind) == hiddenHero && !isAvailable(die)) continue;
    const Node card = addDieCard(lists.owned, key, die);
    constexpr int first = 5;  // the first cards don't scroll the list when tapped
    if (lists.owned.childCount() > first)
      ProcessButton::AddOnClickEvent(card, [card] { card.getAbove<ScrollView>()->showInMiddle(card); });
    card.show("Notice", std::ranges::count(newKinds, kind) > 0);
    card.show("Tutorial", key == ProcessButton::lessonDie && ProcessButton::isDiceLesson());
  }
  for (const int kind : missingKinds()) {
    const bool isHidden = gradeOf(kind) == hiddenHero;
    const Node card = addMissingCard(isHidden ? lists.hidden : lists.missing, kind);
    ProcessButton::onClick(card, isHidden ? ProcessButton::HiddenHeroPopup : ProcessButton::clickgetabledice, kind);
  }
  lists.stack();
}

}  // namespace GameManager
