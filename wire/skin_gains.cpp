#include "skin_gains.h"

#include "engine/format.h"

namespace wire {
namespace {

struct Gain {
  int upTo, value;
};

std::vector<Gain> read(std::string_view gains) {
  std::vector<Gain> list;
  if (gains == "0") return list;
  for (const auto entry : split(gains, '#')) {
    if (entry.empty()) continue;
    const auto parts = split(entry, '*');
    if (parts.size() < 2) throw std::runtime_error("a gain needs a level and a value: " + std::string(gains));
    list.push_back({parseInt(parts[0]), parseInt(parts[1])});
  }
  return list;
}

}  // namespace

int gainsUpTo(int level, std::string_view gains) {
  const auto list = read(gains);
  if (list.empty()) return 0;
  int sum = 0;
  size_t at = 0;
  for (int step = 2; step <= level; ++step) {
    if (list[at].upTo < step && at + 1 < list.size()) ++at;
    sum += list[at].value;
  }
  return sum;
}

int gainAt(int level, std::string_view gains) {
  int value = 0;
  for (const Gain& gain : read(gains)) {
    value = gain.value;
    if (gain.upTo >= level) break;
  }
  return value;
}

}  // namespace wire
