#include "popup_queue.h"

#include "act_map.h"
#include "count_up.h"
#include "engine/state.h"
#include "lobby.h"
#include "net/reactions.h"
#include "reward_gain.h"
#include "ui/loaders.h"
#include "ui/screens.h"
#include "ui/windows.h"

namespace ProcessButton {
namespace {

struct Popup {
  std::function<void()> open;
  bool isNews;
};
PerLogin<std::deque<Popup>> queue;

void forget() {
  std::erase_if(*queue, [](const Popup& popup) { return !popup.isNews; });
  if (!queue->empty()) SetIsEventPopup();
}
const bool forgets = (onLeavingLobby.add(forget), true);

const GameManager::Reactions reactions{{wire::ReactionType::OpenEventPopup, [](const auto&) { OpenListPopupInLobby(); }}};

}  // namespace

void AddListPopupInLobby(std::function<void()> open, bool first, bool isNews) {
  queue->insert(first ? queue->begin() : queue->end(), {std::move(open), isNews});
}

void SetIsEventPopup() {
  constexpr const char* timer = "EventPopup";
  uiRoot();  // creates the UIManager, which runs the timer
  UIManager::instance->repeat(timer, 1, 1, [] {
    if (inBattle() || lobbyIsCovered() || areGoodsFlying() || GameManager::isCounting()) return;
    UIManager::instance->cancel(timer);
    OpenListPopupInLobby();
  });
}

void OpenListPopupInLobby() {
  if (queue->empty()) return;
  if (inBattle() || lobbyIsCovered()) return SetIsEventPopup();
  const Popup next = std::move(queue->front());
  queue->pop_front();
  next.open();
}

bool lobbyIsCovered() { return windowIsOpen() || lobbyProfile().findOptional("MenuList").shown(); }

bool hasPendingPopups() { return !queue->empty() || areGoodsFlying() || GameManager::isNewActPending; }

}  // namespace ProcessButton
