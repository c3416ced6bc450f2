// Dates and spans of time as texts. A date counts the milliseconds since 1970 in its own time zone, a span
// simply counts milliseconds.
#pragma once

constexpr int64_t secondMs = 1000, minuteMs = 60 * secondMs, hourMs = 60 * minuteMs, dayMs = 24 * hourMs;
constexpr int64_t midnightAfter(int64_t date) { return (date / dayMs + 1) * dayMs; }

struct DateParts {
  int year = 1970, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0, millisecond = 0;
  int weekday = 0;  // Sunday is 0
};
DateParts dateParts(int64_t date);
int64_t dateFrom(const DateParts& parts);  // whatever the weekday says; month 14 is February of the next year

// yyyy MM dd, HH (24 hours), hh (12 hours), mm, ss, fff; one letter alone writes no leading zero. A backslash
// or a percent sign stands before what it protects: "mm\\:ss", "%s".
inline constexpr std::string_view standardDate = "yyyy-MM-dd HH:mm:ss";
std::string formatDate(int64_t date, std::string_view format = standardDate);

// The same letters, where d counts the days, HH all hours and hh those beside the whole days. A span below
// zero counts as none.
std::string formatSpan(int64_t span, std::string_view format = "HH:mm:ss");

// "2024-05-01", "2024-05-01 18:30", "2024-05-01T18:30:05.250", also with slashes or dots; or exactly as a
// format says.
std::optional<int64_t> readDate(std::string_view text);
std::optional<int64_t> readDate(std::string_view text, std::string_view format);
int64_t parseDate(std::string_view text);                // throws what was wrong
std::optional<int64_t> readSpan(std::string_view text);  // "05:30:00", "2.05:30:00" with days, "30:00:00"
