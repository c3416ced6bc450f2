#include "back_key.h"

#include "battle/board/battle_manager.h"
#include "engine/state.h"
#include "engine/touch.h"
#include "engine/window.h"
#include "ui/ask_popup.h"

namespace BackKeyManager {
namespace {

PerRun<std::vector<Node>> buttons;  // the last one opened last

using ProcessButton::asks, ProcessButton::eAskType;
const ProcessButton::Questions questions{
    {eAskType::exitGame, {"PB_TEXT_QUITGAME", asks("PB_TEXT_WILLYOUQUITGAME"), [](const auto&) { Window::quit(); }}}};

}  // namespace

void Init() { Window::onBack = press; }

void SetBackKeyAction(Node button) {
  if (!button) return;
  std::erase(*buttons, button);
  buttons->push_back(button);
}

void press() {
  const auto battle = BattleManager::instance;
  const bool inBattle = battle && battle->battleObj && battle->battle_type != BattleManager::battletype::Idle;
  if (!battle || inBattle || !GameManager::EnableBackKey) return;
  std::erase_if(*buttons, [](Node button) { return !button; });
  const auto seen = std::find_if(buttons->rbegin(), buttons->rend(), [](Node button) { return button.parent().visible(); });
  if (seen == buttons->rend()) return ProcessButton::askpopup(eAskType::exitGame, "", false, 0.2f);
  const Node top = *seen;
  std::erase(*buttons, top);
  const auto button = top.get<TouchArea>();
  if (!button) return;
  if (button->clicks.empty()) button->click();
  else button->clicks.run();
}

}  // namespace BackKeyManager
