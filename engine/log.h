// The program's log. Tests read what was reported and fail on what they did not expect.
#pragma once

namespace logs {

enum class Level { info, warning, error };

void info(std::string_view text);
void warning(std::string_view text);
void error(std::string_view text);
void errorOnce(std::string_view text);  // the same text is reported once a run

// Receives every line; the default writes to standard error. Returns the sink it replaces.
using Sink = std::function<void(Level, std::string_view)>;
Sink setSink(Sink sink);
void forgetOnce();  // a test starts afresh

}  // namespace logs
