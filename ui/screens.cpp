#include "screens.h"

#include "engine/display.h"
#include "engine/registry.h"
#include "engine/state.h"
#include "loaders.h"
#include "message_box.h"
#include "windows.h"

namespace ProcessButton {
namespace {

Registry<std::function<void()>>& screenOpeners() {
  static Registry<std::function<void()>> screenOpeners("screen");
  return screenOpeners;
}

const Screens nothing{{UI_STATE::none, [] {}}};  // while the title is open

const bool resets = (onReset(Lifetime::login, [] { curUIState = BeforeUIState = UI_STATE::none; }), true);

}  // namespace

Screens::Screens(std::initializer_list<std::pair<UI_STATE, std::function<void()>>> screens) {
  for (const auto& [state, open] : screens) screenOpeners().add(int(state), open);
}

void ChangeUI(UI_STATE state) {
  if (state == curUIState) return;
  const auto* open = screenOpeners().find(int(state));
  if (!open) return SimpleMessageBox("PB_TEXT_NOTYETOPEN");
  const bool wasInBattle = inBattle();
  BeforeUIState = std::exchange(curUIState, state);
  if (inBattle() != wasInBattle) Display::clearTextures();  // now, because it would take too long during a battle
  if (!inLobby(BeforeUIState) || !inLobby(state)) closeWindows(Lasts::screen);
  if (inLobby(BeforeUIState) && !inLobby(state)) onLeavingLobby.run();
  (*open)();
}

void ChangeUIClick(UI_STATE state) {
  if (state == curUIState) return;
  SoundManager::Play(SoundType::SE_ButtonClick);
  ChangeUI(state);
}

bool inLobby(UI_STATE state) { return state >= UI_STATE::store && state <= UI_STATE::Event; }

bool inBattle() {
  using enum UI_STATE;
  constexpr std::array battles{battle_single,         battle_pvp,        battle_coop, battle_coop_ai, battle_totalwar,
                               battle_randomtotalwar, battle_punitivewar};
  return std::ranges::count(battles, curUIState) > 0;
}

void DelayChangeUI(UI_STATE state, float time) {
  uiRoot();  // creates the UIManager if necessary
  UIManager::instance->after("ChangeUI", time, [state] { ChangeUI(state); });
}

}  // namespace ProcessButton
