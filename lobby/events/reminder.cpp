#include "reminder.h"

#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "lobby/shell/lobby.h"
#include "net/central_manager.h"
#include "net/server_clock.h"

namespace ProcessButton {
namespace {

constexpr const char* preference = "LocalEventPush";  // "25&1": the day on which it was chosen, and whether it is on
constexpr int notification = 4;

void remind() {
  using TextManager::GetString;
  constexpr int64_t evening = 21 * hourMs + 50 * minuteMs;
  const int64_t left = evening - GameManager::GetDatetimeNow() % dayMs;
  if (isEventPushOn() && left > 0)
    GameManager::SendLocalNotifications(float(left) / secondMs, GetString("PB_TEXT_GLIMMERTON"),
                                        GetString("PB_TEXT_EVENTENDCLOSE"), notification);
}
const LobbyPage eachVisit{UI_STATE::lobby, {.built = [](Node) { remind(); }}};

}  // namespace

bool isEventPushOn() {
  const std::string chosen = preferences::getText(preference, "&1");
  return split(chosen, '&').back() != "0";
}

void setupOnDayEventPush() {
  const bool on = !isEventPushOn();
  preferences::set(preference, std::to_string(dateParts(Clock::system()).day) + (on ? "&1" : "&0"));
  on ? remind() : GameManager::CancelLocalNotifications(notification, false);
}

}  // namespace ProcessButton
