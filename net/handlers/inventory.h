// Rows of the account's inventories, as the server writes them: fields between #. Further fields than the row has are
// ignored, missing ones make it malformed.
#pragma once
#include "net/answers.h"

namespace GameManager {

template <class Row>
Row readRow(std::string_view text) {
  const auto fields = parts(text, '#', Row::size());
  Row row;
  for (size_t i = 0; i < Row::size(); ++i) row[int(i)] = fields[i];
  return row;
}

}  // namespace GameManager
