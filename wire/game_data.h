// The game data: 78 tables in one text, "ignored|table|...|table|version", rows by &, cells by a comma.
#pragma once

namespace wire {

struct TableShape {
  const char* name;
  int rows, columns;
  bool kept;  // a reload leaves the rows that the new data doesn't have
};

// In the order of the text.
inline constexpr std::array tableShapes{
#define TABLE(name, rows, columns, kept) TableShape{#name, rows, columns, kept},
#include "tables.def"
#undef TABLE
};

using Row = std::vector<std::string>;
using Rows = std::vector<Row>;  // row 0 lies outside the data

// Cells may hold any text but a vertical bar: they are escaped. Rows and columns that the game has no place for
// are left out and reported.
std::string writeGameData(const std::array<Rows, tableShapes.size()>& tables, int version);

}  // namespace wire
