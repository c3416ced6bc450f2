#include "calendar.h"

#include "account.h"

namespace server {
namespace {

constexpr int64_t firstMonday = -3 * dayMs, weekMs = 7 * dayMs, seasonMs = 8 * weekMs;

int64_t startOf(Every length, int64_t number) {
  if (length == Every::month) return dateFrom({.year = int(number / 12), .month = int(number % 12) + 1});
  return firstMonday + number * (length == Every::week ? weekMs : seasonMs);
}

}  // namespace

Period period(Every length, int64_t number) {
  return {number, startOf(length, number), startOf(length, number + 1) - secondMs};
}

Period periodOf(Every length, int64_t date) {
  const DateParts day = dateParts(date);
  return period(length, length == Every::month ? day.year * 12 + day.month - 1
                                               : (date - firstMonday) / (length == Every::week ? weekMs : seasonMs));
}

bool isInPeriod(const Account& account, const std::string& kind, const Period& period) {
  return account.note(kind) == std::to_string(period.start);
}

std::optional<std::string> enterPeriod(Account& account, const std::string& kind, const Period& period,
                                       const std::string& left) {
  std::string &now = account.notes[kind], &before = account.notes[kind + " before"];
  const std::string start = std::to_string(period.start), earlier = std::exchange(before, now + "!" + left);
  now = start;
  if (!earlier.starts_with(start + "!")) return {};
  return earlier.substr(start.size() + 1);
}

}  // namespace server
