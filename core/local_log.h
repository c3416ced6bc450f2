// What happened, for who looks into a fault on this machine.
#pragma once

namespace LocalLog {
void localLog(std::string_view message);  // a line in Log/log.txt, which starts anew when it is full
}
