// Dates and time spans as text. A date is the number of milliseconds since 1970 in its own time zone. A span is a number of
// milliseconds.
#pragma once

constexpr int64_t secondMs = 1000, minuteMs = 60 * secondMs, hourMs = 60 * minuteMs, dayMs = 24 * hourMs;
constexpr int64_t midnightAfter(int64_t date) { return (date / dayMs + 1) * dayMs; }

struct DateParts {
  int year = 1970, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0, millisecond = 0;
  int weekday = 0;  // Sunday is 0
};
DateParts dateParts(int64_t date);
int64_t dateFrom(const DateParts& parts);  // ignores the weekday; month 14 is February of the next year

// Formats use yyyy MM dd, HH (24 hours), hh (12 hours), mm, ss and fff; a single letter writes no leading zero. A backslash
// makes the next character literal ("mm\\:ss"). A percent sign before a letter has no effect ("%s").
inline constexpr std::string_view standardDate = "yyyy-MM-dd HH:mm:ss";
std::string formatDate(int64_t date, std::string_view format = standardDate);

// Uses the same letters, but d counts days, HH all hours, and hh the hours beyond whole days. Negative spans count as 0.
std::string formatSpan(int64_t span, std::string_view format = "HH:mm:ss");

// Reads "2024-05-01", "2024-05-01 18:30" or "2024-05-01T18:30:05.250", also with slashes or dots; or exactly the given
// format. None if the text isn't a date.
std::optional<int64_t> readDate(std::string_view text);
std::optional<int64_t> readDate(std::string_view text, std::string_view format);
int64_t parseDate(std::string_view text);                // throws if it isn't a date
std::optional<int64_t> readSpan(std::string_view text);  // "05:30:00", "2.05:30:00" with days, "30:00:00"
