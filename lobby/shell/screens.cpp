#include "screens.h"

#include "battle/board/battle_manager.h"
#include "engine/registry.h"
#include "engine/state.h"
#include "loaders.h"
#include "popup_queue.h"

namespace ProcessButton {
namespace {

Registry<void (*)()>& all() {
  static Registry<void (*)()> all("screen");
  return all;
}

const bool resets = (onReset(Lifetime::scene, [] { curUIState = UI_STATE::none; }), true);

}  // namespace

Screens::Screens(std::initializer_list<std::pair<UI_STATE, void (*)()>> screens) {
  for (const auto& [state, open] : screens) all().add(int(state), open);
}

void ChangeUI(UI_STATE state) {
  if (state == curUIState) return;
  if (state > UI_STATE::Event) RemoveEventPopup();   // they were meant for the lobby
  if (const auto* open = all().find(int(state))) (*open)();
  curUIState = state;
}

bool inBattle() {
  return BattleMode::current && BattleManager::instance->battle_type != BattleManager::battletype::Idle;
}

void DelayChangeUI(UI_STATE state, float time) {
  uiRoot();   // which keeps the time
  UIManager::instance->after("ChangeUI", time, [state] { ChangeUI(state); });
}

}  // namespace ProcessButton
