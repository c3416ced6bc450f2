#include "back_key.h"

#include "engine/display.h"
#include "engine/state.h"
#include "engine/touch.h"
#include "ui/ask_popup.h"
#include "ui/moment.h"
#include "ui/requests.h"
#include "ui/screens.h"

namespace BackKeyManager {
namespace {

PerRun<std::vector<Node>> buttons;  // in the order in which their windows opened

using ProcessButton::asks, ProcessButton::eAskType;
const ProcessButton::Questions questions{
    {eAskType::exitGame, {"PB_TEXT_QUITGAME", asks("PB_TEXT_WILLYOUQUITGAME"), [](const auto&) { Display::quit(); }}}};

}  // namespace

void Init() { Display::onBack = press; }

void ignore(Node button) { std::erase(*buttons, button); }

void SetBackKeyAction(Node button) {
  if (!button) return;
  ignore(button);
  buttons->push_back(button);
}

void press() {
  if (ProcessButton::inBattle()) return;
  if (ProcessButton::isMomentPlaying()) return ProcessButton::skipStep();
  if (ProcessButton::isAwaiting()) return;  // the answer may need the open window
  std::erase_if(*buttons, [](Node button) { return !button; });
  const auto topmost =
      std::find_if(buttons->rbegin(), buttons->rend(), [](Node button) { return button.parent().visible(); });
  if (topmost == buttons->rend()) {
    if (ProcessButton::curUIState != ProcessButton::UI_STATE::none) askpopup(eAskType::exitGame, "", false, 0.2f);
    return;
  }
  const Node top = *topmost;
  ignore(top);
  const auto button = top.get<TouchArea>();
  if (!button) return;
  if (button->clicks.empty()) button->click();
  else button->clicks.run();
}

}  // namespace BackKeyManager
