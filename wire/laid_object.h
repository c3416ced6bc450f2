// An object that a die lays on the path in a live battle, such as a mine. The owner's game sends it to the server, which
// passes it on to both machines.
#pragma once
#include "record.h"

namespace wire {

struct LaidObject {
  std::string effect;  // the name of its template
  bool own = true;
  int die = 0;
  bool isCri = false;
  record::Rounded duration, speed, toX, toY;
  int64_t damage = 0;
  int tick = 0;
  record::Rounded fromX, fromY;
  int rateDamage = 0, runeAttack = 0, runeCritical = 0;
  std::string rune = "0";
  auto fields() {
    return std::tie(own, die, isCri, duration, speed, toX, toY, damage, tick, fromX, fromY, rateDamage, runeAttack,
                    runeCritical, rune);
  }

  std::string text() const { return effect + "#" + record::write(*this, '`') + "`"; }
  static LaidObject read(std::string_view text) {
    const auto parts = split(text, '#');
    LaidObject laid{.effect = std::string(parts[0])};
    if (parts.size() != 2 || !record::readWhole(split(parts[1], '`'), laid))
      throw std::runtime_error("an invalid object on the path");
    return laid;
  }
};

}  // namespace wire
