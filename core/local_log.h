// A log file on this device, for finding faults.
#pragma once

namespace LocalLog {
void localLog(std::string_view message);  // adds a line to Log/log.txt; empties the file first if it is full
}
