#include "countdown.h"

#include "core/text_manager.h"
#include "engine/component.h"
#include "engine/date.h"
#include "engine/format.h"
#include "net/server_clock.h"
#include "ui/rewards.h"

namespace ProcessButton {
namespace {

struct Countdown : Component {
  void run(int64_t end, const std::string& textKey, const std::function<void()>& onEnd, const std::string& timeFormat) {
    cancelTimers();
    repeat("countdown", 0, 1, [=, this] {
      // The server's clock may be behind, and `onEnd` may ask the server for what comes next.
      constexpr int64_t tolerance = secondMs;
      const int64_t left = end - GameManager::GetDatetimeNow();
      if (left > -tolerance) {
        const std::string time = left > dayMs ? GetReamainTime(left) : formatSpan(std::max<int64_t>(left, 0), timeFormat);
        return node().text(textKey.empty() ? time : formatText(TextManager::GetString(textKey), time));
      }
      cancelTimers();
      node().text("");
      if (onEnd) onEnd();  // may destroy the label
    });
  }
};

}  // namespace

void countDown(Node label, int64_t end, std::string_view textKey, std::function<void()> onEnd, std::string_view timeFormat) {
  auto countdown = label.get<Countdown>();
  if (!countdown) countdown = label.add<Countdown>();
  countdown->run(end, std::string(textKey), onEnd, std::string(timeFormat));
}

void stopCountDown(Node label) {
  if (const auto countdown = label.get<Countdown>()) countdown->cancelTimers();
}

std::string GetReamainMinTime(int64_t end, bool withMinute) {
  const int64_t left = end - GameManager::GetDatetimeNow();
  if (left <= 0 || (left > dayMs && !withMinute)) return GetReamainTime(left);
  const std::string days = left > dayMs ? std::to_string(left / dayMs) + TextManager::GetString("PB_TEXT_DAY") + " " : "";
  return days + formatText(TextManager::GetString("PB_TEXT_RAMAINTIME"), left % dayMs / hourMs, left % hourMs / minuteMs);
}

std::string howLongAgo(std::string_view date) {
  const int64_t span = GameManager::GetDatetimeNow() - readDate(date).value_or(0);
  for (const auto& [unit, key] : {std::pair(dayMs, "PB_TEXT_DAYSAGO"), std::pair(hourMs, "PB_TEXT_HOURSAGO"),
                                  std::pair(minuteMs, "PB_TEXT_MINUTESAGO"), std::pair(secondMs, "PB_TEXT_SECONDSAGO")})
    if (span >= unit) return std::to_string(span / unit) + TextManager::GetString(key);
  return TextManager::GetString("GM_TEXT_RIGHTNOW");
}

}  // namespace ProcessButton
