/*
 * Converts between millisecond counts, calendar fields and text. Reading takes pieces off the
 * front of a string_view: takeNumber(), take() and takeTime() shorten their caller's text, and the
 * readers accept it only if nothing is left over at the end. takePiece() splits formats for both
 * write() and the readDate() with a format, so the two share one syntax. dateParts() and
 * dateFrom() lead from milliseconds to fields and back, without applying a time zone.
 */
#include "date.h"

namespace {

using namespace std::chrono;

int daysIn(int year, int month) { return int(unsigned((std::chrono::year(year) / month / last).day())); }

// The month is checked before daysIn() uses it. Hours, minutes and seconds need no lower limit
// here, because takeNumber() reads no minus sign.
bool isValid(const DateParts& date) {
  return date.year >= 1 && date.month >= 1 && date.month <= 12 && date.day >= 1 &&
         date.day <= daysIn(date.year, date.month) && date.hour < 24 && date.minute < 60 && date.second < 60;
}

// Removes a number of 1 to `maxDigits` digits from the front of the text, and returns it.
std::optional<int> takeNumber(std::string_view& text, size_t maxDigits) {
  // find_first_not_of() returns npos if the text is all digits, so the length is also limited by
  // the text's size.
  size_t length = std::min(std::min(text.find_first_not_of("0123456789"), text.size()), maxDigits);
  if (length == 0) return {};
  int number = 0;
  std::from_chars(text.data(), text.data() + length, number);
  text.remove_prefix(length);
  return number;
}

bool take(std::string_view& text, std::string_view anyOf) {
  if (text.empty() || anyOf.find(text[0]) == anyOf.npos) return false;
  text.remove_prefix(1);
  return true;
}

// hours:minutes[:seconds[.fraction]] in milliseconds
std::optional<int64_t> takeTime(std::string_view& text) {
  auto hours = takeNumber(text, 6);
  if (!hours || !take(text, ":")) return {};
  auto minutes = takeNumber(text, 2);
  if (!minutes || *minutes > 59) return {};
  int64_t time = *hours * hourMs + *minutes * minuteMs;
  // Seconds are optional. What follows the minutes stays in the text, and the callers reject it.
  if (!take(text, ":")) return time;
  auto seconds = takeNumber(text, 2);
  if (!seconds || *seconds > 59) return {};
  time += *seconds * secondMs;
  // Each digit counts a tenth of the one before: ".25" adds 200 + 50 ms. From the fourth digit on,
  // `unit` is 0, so further digits are consumed but add nothing.
  if (take(text, "."))
    for (int64_t unit = 100; !text.empty() && std::isdigit(static_cast<unsigned char>(text[0]));
         unit /= 10, text.remove_prefix(1))
      time += (text[0] - '0') * unit;
  return time;
}

// A piece of a format: a run of one format letter, such as "yyyy", or a literal character.
struct Piece {
  char letter = 0;  // 0: `text` is literal
  std::string_view text;
};
// Needs a format that isn't empty. The piece points into the caller's format and doesn't copy it.
Piece takePiece(std::string_view& format) {
  // A backslash at the very end has nothing to escape and becomes a literal itself, as does a
  // percent sign there.
  if (format.size() > 1 && format[0] == '\\') {
    Piece piece{0, format.substr(1, 1)};
    format.remove_prefix(2);
    return piece;
  }
  if (format.size() > 1 && format[0] == '%') format.remove_prefix(1);
  char letter = format[0];
  bool known = std::string_view("yMdHhmsf").find(letter) != std::string_view::npos;
  size_t length = known ? std::min(format.find_first_not_of(letter), format.size()) : 1;
  Piece piece{known ? letter : char(0), format.substr(0, length)};
  format.remove_prefix(length);
  return piece;
}

std::string write(const DateParts& date, int shortHour, std::string_view format) {
  std::string text;
  while (!format.empty()) {
    auto [letter, piece] = takePiece(format);
    int number = 0;
    switch (letter) {
      // Three or more letters write the whole year; one or two write its last two digits, so 2024
      // becomes "24".
      case 'y': number = piece.size() > 2 ? date.year : date.year % 100; break;
      case 'M': number = date.month; break;
      case 'd': number = date.day; break;
      case 'H': number = date.hour; break;
      case 'h': number = shortHour; break;
      case 'm': number = date.minute; break;
      case 's': number = date.second; break;
      case 'f': number = date.millisecond; break;
      // Continues the outer loop, so a literal skips the number code below.
      default: text += piece; continue;
    }
    std::string digits = std::to_string(number);
    // Milliseconds are padded to three digits and then cut from the right, as a fraction must be:
    // 50 ms is "050", and "ff" writes "05". Other numbers are padded but never cut, so "HH" can
    // write 123 hours.
    size_t width = letter == 'f' ? 3 : piece.size();
    if (digits.size() < width) digits.insert(0, width - digits.size(), '0');
    text += letter == 'f' ? digits.substr(0, piece.size()) : digits;
  }
  return text;
}

}  // namespace

DateParts dateParts(int64_t date) {
  local_time<milliseconds> time{milliseconds(date)};
  // Rounds down, not towards zero, so times before 1970 work: -1 ms falls on 1969-12-31, and the
  // clock part is 23:59:59.999.
  auto day = floor<days>(time);
  year_month_day calendar(day);
  hh_mm_ss clock(time - day);
  return {int(calendar.year()),
          int(unsigned(calendar.month())),
          int(unsigned(calendar.day())),
          int(clock.hours().count()),
          int(clock.minutes().count()),
          int(clock.seconds().count()),
          int(clock.subseconds().count()),
          int(weekday(day).c_encoding())};
}

int64_t dateFrom(const DateParts& parts) {
  // Adding months carries into the year. The day is then added as a plain count from the first of
  // the month, so January 32 becomes February 1.
  year_month month = year(parts.year) / January + months(parts.month - 1);
  int64_t day = local_days(month / 1).time_since_epoch().count() + parts.day - 1;
  return day * dayMs + parts.hour * hourMs + parts.minute * minuteMs + parts.second * secondMs + parts.millisecond;
}

std::string formatDate(int64_t date, std::string_view format) {
  DateParts parts = dateParts(date);
  // Maps 0 to 12, 12 to 12 and 13 to 1.
  return write(parts, (parts.hour + 11) % 12 + 1, format);
}

std::string formatSpan(int64_t span, std::string_view format) {
  span = std::max<int64_t>(span, 0);
  // Days and hours both count the whole span, so 30 hours give day 1, hour 30 and, through the
  // argument below, a short hour of 6.
  DateParts parts{.year = 0,
                  .month = 0,
                  .day = int(span / dayMs),
                  .hour = int(span / hourMs),
                  .minute = int(span / minuteMs % 60),
                  .second = int(span / secondMs % 60),
                  .millisecond = int(span % secondMs)};
  return write(parts, parts.hour % 24, format);
}

std::optional<int64_t> readDate(std::string_view text) {
  DateParts date;
  for (int* part : {&date.year, &date.month, &date.day}) {
    auto number = takeNumber(text, part == &date.year ? 4 : 2);
    // A separator must follow the year and the month, but not the day.
    if (!number || (part != &date.day && !take(text, "-/."))) return {};
    *part = *number;
  }
  if (!isValid(date)) return {};
  int64_t time = 0;
  if (take(text, " T")) {
    auto clock = takeTime(text);
    // takeTime() also serves spans and allows more than 23 hours, so "24:00" must be rejected
    // here.
    if (!clock || *clock >= dayMs) return {};
    time = *clock;
  }
  if (!text.empty()) return {};
  return dateFrom(date) + time;
}

std::optional<int64_t> readDate(std::string_view text, std::string_view format) {
  // Fields that the format doesn't mention keep their defaults: "HH:mm" gives a time on
  // 1970-01-01.
  DateParts date;
  while (!format.empty()) {
    auto [letter, piece] = takePiece(format);
    if (!letter) {
      if (!text.starts_with(piece)) return {};
      text.remove_prefix(piece.size());
      continue;
    }
    size_t before = text.size();
    auto number = takeNumber(text, std::max<size_t>(piece.size(), 2));
    // A single letter takes one or two digits; a longer run needs exactly as many digits as it has
    // letters, so "MM" rejects "5".
    if (!number || (piece.size() > 1 && before - text.size() != piece.size())) return {};
    switch (letter) {
      case 'y': date.year = *number; break;
      case 'M': date.month = *number; break;
      case 'd': date.day = *number; break;
      case 'm': date.minute = *number; break;
      case 's': date.second = *number; break;
      case 'f': date.millisecond = *number; break;
      default: date.hour = *number;
    }
  }
  if (!text.empty() || !isValid(date)) return {};
  return dateFrom(date);
}

int64_t parseDate(std::string_view text) {
  if (auto date = readDate(text)) return *date;
  throw std::runtime_error("\"" + std::string(text.substr(0, 60)) + "\" is not a date");
}

std::optional<int64_t> readSpan(std::string_view text) {
  int64_t days = 0;
  // A dot before the first colon ends the days; a later one starts a fraction of a second.
  // "2.05:30:00" gives 2 days and 5.5 hours, or 192,600,000 ms. Without any dot, `dot` is npos and
  // the test fails.
  if (size_t dot = text.find('.'); dot < text.find(':')) {
    auto number = takeNumber(text, 6);
    if (!number || !take(text, ".")) return {};
    days = *number;
  }
  auto time = takeTime(text);
  if (!time || !text.empty()) return {};
  return days * dayMs + *time;
}
