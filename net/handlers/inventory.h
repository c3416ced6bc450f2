// The account's inventories. Whoever marks what is new there hears of it:
//
//   const Gains gains{{Gain::skin, [](int skin) { addTo(skinList, skin); }}};
#pragma once
#include "net/answers.h"

namespace GameManager {

enum class Gain {
  dice,       // a new kind
  skin,       // a new one, which the account may hold already
  rune,       // by its kind
  bigRune,    // by its own key
  goods,      // items that lie in the bag, by their row
  usedGoods,  // the opposite
};

struct Gains {
  using Mark = void (*)(int number);
  Gains(std::initializer_list<std::pair<Gain, Mark>> marks);
};

// Rows as the server writes them: fields between #. Further fields than the row has are ignored, missing ones make it
// malformed.
template <class Row>
Row readRow(std::string_view text) {
  const auto fields = parts(text, '#', Row::size());
  Row row;
  for (size_t i = 0; i < Row::size(); ++i) row[int(i)] = fields[i];
  return row;
}

}  // namespace GameManager
