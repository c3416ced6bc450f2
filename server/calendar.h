// The periods after which events, rankings and the season begin anew. They follow the calendar, so nobody has to tend them.
#pragma once
#include "engine/date.h"

namespace server {

struct Account;

enum class Every { week, month, season };  // from Monday on; a season lasts eight weeks

struct Period {
  int64_t number;      // one more with each of its kind
  int64_t start, end;  // its first and its last second

  bool holds(int64_t date) const { return start <= date && date < end + secondMs; }
  std::string text(char separator) const { return formatDate(start) + separator + formatDate(end); }
};

Period period(Every length, int64_t number);
Period periodOf(Every length, int64_t date);

// What players have in a period begins anew with the next one. But the server's date may have been wrong for a while: then
// they come back, and find it as they left it.
//
//   if (!isIn(account, "event week", week)) list = enter(account, "event week", week, list).value_or(newList());
bool isIn(const Account& account, const std::string& kind, const Period& period);
std::optional<std::string> enter(Account& account, const std::string& kind, const Period& period, const std::string& left);

}  // namespace server
