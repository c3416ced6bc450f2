#include "battle/base/mode.h"

#include "battle/base/battle_manager.h"

namespace {

const char* sideName(bool isme) { return isme ? "Player" : "Enemmy"; }

std::string numbered(const char* path, int index) {  // "slot", "slot (1)", "slot (2)" ...
  return index ? std::string(path) + " (" + std::to_string(index) + ")" : path;
}

}  // namespace

Node BattleMode::getcombattileobj(bool isme, int index) const {
  const Node screen = BattleManager::instance->battleObj;
  if (!screen || index < 0 || index > 14) return {};
  if (!isme) index = isOtherBoardRotated() ? 14 - index : index + 2 - 2 * (index % 3);
  return screen.find(std::string(sideName(isme)) + "/Grid/" + numbered("slot", index));
}

std::vector<Node> BattleMode::getcombatdeckobj(bool isme) const {
  std::vector<Node> slots;
  const Node deck = BattleManager::instance->battleObj.findOptional(std::string(sideName(isme)) + "/LvGrid");
  for (int i = 0; deck && i < 5; ++i) slots.push_back(deck.find(numbered("dice", i)));
  return slots;
}

bool BattleMode::onbutton(bool, Button, int, bool, bool) { return false; }
