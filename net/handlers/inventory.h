// Changes in the account's inventories. Features that mark new items register a function:
//
//   const Gains gains{{Gain::skin, [](int skin) { addTo(skinList, skin); }}};
#pragma once
#include "net/answers.h"

namespace GameManager {

enum class Gain {
  dice,       // a new die; the number is its kind
  skin,       // a skin, even if the player already had it
  rune,       // a new rune; the number is its kind
  bigRune,    // a new big rune; the number is its key
  goods,      // more items in the bag; the number is their row
  usedGoods,  // fewer items in the bag
};

struct Gains {
  using Handler = void (*)(int number);
  Gains(std::initializer_list<std::pair<Gain, Handler>> handlers);
};

// Reads a row as the server sends it: fields joined by #. Ignores extra fields. Throws if one is missing.
template <class Row>
Row readRow(std::string_view text) {
  const auto fields = parts(text, '#', Row::size());
  Row row;
  for (size_t i = 0; i < Row::size(); ++i) row[int(i)] = fields[i];
  return row;
}

}  // namespace GameManager
