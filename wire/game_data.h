// The game data: 78 tables in one text, "ignored|table|...|table|version". Rows are joined by &, cells by commas.
#pragma once

namespace wire {

struct TableShape {
  const char* name;
  int rows, columns;
  bool kept;  // a reload keeps rows that the new data lacks
};

// In the same order as the tables in the text.
inline constexpr std::array tableShapes{
#define TABLE(name, rows, columns, kept) TableShape{#name, rows, columns, kept},
#include "tables.def"
#undef TABLE
};

using Row = std::vector<std::string>;
using Rows = std::vector<Row>;  // row 0 holds the names of the columns

// Escapes the cells, which may hold any text except a vertical bar. No table may exceed its size in tables.def.
std::string writeGameData(const std::array<Rows, tableShapes.size()>& tables, int version);

}  // namespace wire
