#include "hidden_heroes.h"

#include "engine/date.h"
#include "engine/format.h"

namespace wire {
namespace {
constexpr const char* format = "yyyyMMddHHmm";
}

FreeHeroes readFreeHeroes(std::string_view list) {
  FreeHeroes heroes;
  for (const auto entry : split(list, '*'))
    if (const auto fields = split(entry, '#'); fields.size() > 1)
      heroes[parseInt(fields[0])] = readDate(fields[1], format).value_or(0);
  return heroes;
}

std::string writeFreeHeroes(const FreeHeroes& heroes) {
  return join(heroes, '*',
              [](const auto& hero) { return std::to_string(hero.first) + "#" + formatDate(hero.second, format); });
}

}  // namespace wire
