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

void writeTable(std::string& text, const Rows& table) {
  for (size_t row = 0; row < table.size(); ++row) {
    if (row > 0) text += '&';
    if (table[row].size() < 2) {  // readers skip a row of one cell but count it; an empty row would shift all later ones
      text += '-';
      continue;
    }
    for (size_t column = 0; column < table[row].size(); ++column) {
      if (column > 0) text += ',';
      writeCell(text, table[row][column]);
    }
  }
}

}  // namespace

std::string writeGameData(const std::array<Rows, tableShapes.size()>& tables, int version) {
  std::string text = "5,True";
  for (const Rows& table : tables) {
    text += '|';
    writeTable(text, table);
  }
  return text + '|' + std::to_string(version);
}

}  // namespace wire
