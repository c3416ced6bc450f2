// The server's date and time, as players read it from their clocks.
#pragma once

namespace server {

using Date = std::chrono::local_seconds;

Date today(Date date);                 // its midnight
std::string dateText(Date date);       // 2026-01-31 23:59:59
Date readDate(std::string_view text);  // throws when it is none
Date machineClock();

}  // namespace server
