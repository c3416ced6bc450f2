// The periods after which events, rankings and the season restart. They follow the calendar, so they need no maintenance.
#pragma once
#include "engine/date.h"

namespace server {

struct Account;

enum class Every { week, month, season };  // weeks and seasons start on a Monday; a season lasts eight weeks

struct Period {
  int64_t number;      // consecutive for each kind of period
  int64_t start, end;  // the first and the last second

  bool contains(int64_t date) const { return start <= date && date < end + secondMs; }
  std::string text(char separator) const { return formatDate(start) + separator + formatDate(end); }
};

Period period(Every length, int64_t number);
Period periodOf(Every length, int64_t date);

// Resets a player's data when a new period begins. If the server's date was wrong for a while, the player returns to an
// earlier period: then enterPeriod() returns the data that they left there.
//
//   if (!isInPeriod(account, "event week", week)) list = enterPeriod(account, "event week", week, list).value_or(newList());
bool isInPeriod(const Account& account, const std::string& kind, const Period& period);
std::optional<std::string> enterPeriod(Account& account, const std::string& kind, const Period& period,
                                       const std::string& left);

}  // namespace server
