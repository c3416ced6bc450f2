#include "log.h"

#include <cstdio>
#include <unordered_set>

namespace logs {
namespace {

std::recursive_mutex mutex;
std::unordered_set<std::string> seen;

void toStandardError(Level level, std::string_view text) {
  const char* name[] = {"", "warning: ", "error: "};
  std::fprintf(stderr, "%s%.*s\n", name[int(level)], int(text.size()), text.data());
}

Sink& sink() {
  static Sink current = toStandardError;
  return current;
}

void write(Level level, std::string_view text) {
  std::lock_guard lock(mutex);
  sink()(level, text);
}

}  // namespace

void info(std::string_view text) { write(Level::info, text); }
void warning(std::string_view text) { write(Level::warning, text); }
void error(std::string_view text) { write(Level::error, text); }

void errorOnce(std::string_view text) {
  std::lock_guard lock(mutex);
  if (seen.insert(std::string(text)).second) write(Level::error, text);
}

Sink setSink(Sink next) {
  std::lock_guard lock(mutex);
  if (!next) next = toStandardError;
  return std::exchange(sink(), std::move(next));
}

void resetErrorOnce() {
  std::lock_guard lock(mutex);
  seen.clear();
}

}  // namespace logs
