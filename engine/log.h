// The program's log. Tests read it, and fail on messages they don't expect.
#pragma once

namespace logs {

enum class Level { info, warning, error };

void info(std::string_view text);
void warning(std::string_view text);
void error(std::string_view text);
void errorOnce(std::string_view text);  // logs the same text only once per run

// The sink receives every line; the default one writes to standard error. setSink() returns the previous sink.
using Sink = std::function<void(Level, std::string_view)>;
Sink setSink(Sink sink);
void resetErrorOnce();  // for tests: errorOnce() logs each text again

}  // namespace logs
