#include "game_data.h"

namespace wire {
namespace {

void writeCell(std::string& text, std::string_view cell) {
  for (char c : cell) {
    if (c == ',') text += "[c]";
    else if (c == '&') text += "[s_7]";
    else if (c != '|' && c != '\r' && c != '\n') text += c;
  }
}

void writeTable(std::string& text, const TableShape& shape, const Rows& table) {
  if (int(table.size()) > shape.rows)
    logs::error(std::string(shape.name) + " has " + std::to_string(table.size()) + " rows, the game reads " +
                std::to_string(shape.rows));
  const size_t rows = std::min(table.size(), size_t(shape.rows));
  for (size_t i = 0; i < rows; ++i) {
    const Row& row = table[i];
    if (i > 0) text += '&';
    if (row.size() < 2) {  // readers skip a row of one cell but count it; an empty row would shift all later ones
      text += '-';
      continue;
    }
    if (int(row.size()) > shape.columns)
      logs::error(std::string(shape.name) + " row " + std::to_string(i) + " has " + std::to_string(row.size()) +
                  " cells, the game reads " + std::to_string(shape.columns));
    for (size_t column = 0; column < std::min(row.size(), size_t(shape.columns)); ++column) {
      if (column > 0) text += ',';
      writeCell(text, row[column]);
    }
  }
}

}  // namespace

std::string writeGameData(const std::array<Rows, tableShapes.size()>& tables, int version) {
  std::string text = "5,True";
  for (size_t i = 0; i < tables.size(); ++i) {
    text += '|';
    writeTable(text, tableShapes[i], tables[i]);
  }
  return text + '|' + std::to_string(version);
}

}  // namespace wire
