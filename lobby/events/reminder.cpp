#include "reminder.h"

#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/server_clock.h"

namespace ProcessButton {
namespace {

constexpr const char* preference = "LocalEventPush";  // "25&1": day of the month when it was set, and 1 for on
constexpr int notification = 4;

void scheduleReminder(int64_t now) {
  using TextManager::GetString;
  constexpr int64_t reminderTime = 21 * hourMs + 50 * minuteMs;
  const int64_t left = reminderTime - now % dayMs;
  if (isEventPushOn() && left > 0)
    GameManager::SendLocalNotifications(float(left) / secondMs, GetString("PB_TEXT_GLIMMERTON"),
                                        GetString("PB_TEXT_EVENTENDCLOSE"), notification);
}

// Goes by the server's clock, which the game receives every minute.
PerLogin<int64_t> lastReminderDay;
void remindOnceADay(const GameManager::Record& record) {
  if (record.data.empty()) return;
  const int64_t now = parseDate(record.data), today = now / dayMs;
  if (std::exchange(*lastReminderDay, today) != today) scheduleReminder(now);
}
const GameManager::Records everyMinute{{wire::BT_::setDateTimeDiff, remindOnceADay}};

}  // namespace

bool isEventPushOn() {
  const std::string chosen = preferences::getText(preference, "&1");
  return split(chosen, '&').back() != "0";
}

void setupOnDayEventPush() {
  const bool on = !isEventPushOn();
  preferences::set(preference, std::to_string(dateParts(Clock::realDate()).day) + (on ? "&1" : "&0"));
  on ? scheduleReminder(GameManager::GetDatetimeNow()) : GameManager::CancelLocalNotifications(notification, false);
}

}  // namespace ProcessButton
