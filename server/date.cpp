#include "date.h"

#include <ctime>

#include "net/wire/text.h"

namespace server {
namespace {

using namespace std::chrono;

Date dateOf(int y, int m, int d, int hour, int minute, int second) {
  const year_month_day day{year(y), month(unsigned(m)), std::chrono::day(unsigned(d))};
  return local_days(day) + hours(hour) + minutes(minute) + seconds(second);
}

}  // namespace

Date today(Date date) { return floor<days>(date); }

std::string dateText(Date date) {
  const year_month_day day(floor<days>(date));
  const hh_mm_ss time(date - today(date));
  char text[32];
  std::snprintf(text, sizeof text, "%04d-%02u-%02u %02d:%02d:%02d", int(day.year()), unsigned(day.month()),
                unsigned(day.day()), int(time.hours().count()), int(time.minutes().count()),
                int(time.seconds().count()));
  return text;
}

Date readDate(std::string_view text) {
  if (text.size() != 19) throw std::runtime_error("not a date: \"" + std::string(text.substr(0, 40)) + "\"");
  const auto part = [&](size_t start, size_t size) { return wire::number(text.substr(start, size)); };
  return dateOf(part(0, 4), part(5, 2), part(8, 2), part(11, 2), part(14, 2), part(17, 2));
}

Date machineClock() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return dateOf(local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min,
                local.tm_sec);
}

}  // namespace server
