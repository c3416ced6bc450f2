#include "battle/results/result.h"

#include "battle/board/character.h"
#include "engine/format.h"

void showDeck(Node grid, const player& side) {
  for (int slot = 0; slot < 5; ++slot) {
    const auto die = side.deck_character[size_t(slot)];
    const Node place = grid.child(slot);
    if (!die || !place) continue;
    BattleManager::instance->SetDiceIcon(place.find("Character"), die->id, die->skin.index);
    place.show("LegendDiceBorder", die->grade == 4);
  }
}

std::string summaryOf(const player& side) {
  std::string text = side.nickname + "#" + side.trophy + "#" + side.combatPower + "#";
  for (const auto& die : side.deck_character)
    if (die) text += formatText("{0}*{1}&", die->id, die->skin.index);
  return text + "#" + side.userid;
}
