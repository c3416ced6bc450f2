// All that the game's designers set: 78 tables of texts. Cells are read where they are used.
//
//   const int price = number(StoreTemplate_::pricevalue, row);
#pragma once
#include "columns.h"
#include "wire/goods.h"

namespace GameDataManager {

// A cell stays valid until the next load. What the data never filled is empty; a place outside the table throws.
std::string_view cell(Table table, int row, int column);
template <class Column>
std::string_view cell(Column column, int row) {
  return cell(*tableOf<Column>, row, int(column));
}

// As numbers. What is no number throws and names the cell.
int number(Table table, int row, int column);
template <class Column>
int number(Column column, int row) {
  return number(*tableOf<Column>, row, int(column));
}
float decimal(Table table, int row, int column);
template <class Column>
float decimal(Column column, int row) {
  return decimal(*tableOf<Column>, row, int(column));
}

// A tunable: value 1 to 6 of its row.
inline std::string_view cell(systemDataTemplateID_ row, int value) {
  return cell(Table::SystemDataTemplate, int(row), value + 1);
}
inline int number(systemDataTemplateID_ row, int value) { return number(Table::SystemDataTemplate, int(row), value + 1); }

// Columns that stand side by side: damage1 + 4 is damage5.
template <class Column>
  requires(tableOf<Column>.has_value())
constexpr Column operator+(Column column, int further) {
  return Column(int(column) + further);
}

// The goods that columns side by side give: type, value, type, value ... Empty pairs are left out.
std::vector<wire::Goods> goodsIn(Table table, int row, int column, int pairs);
template <class Column>
std::vector<wire::Goods> goodsIn(Column type, int row, int pairs) {
  return goodsIn(*tableOf<Column>, row, int(type), pairs);
}
inline wire::Goods firstOf(const std::vector<wire::Goods>& goods) { return goods.empty() ? wire::Goods() : goods[0]; }
template <class Column>
wire::Goods goodsIn(Column type, int row) {
  return firstOf(goodsIn(type, row, 1));
}
inline wire::Goods goodsIn(systemDataTemplateID_ row, int value) {
  return firstOf(goodsIn(Table::SystemDataTemplate, int(row), value + 1, 1));
}

int rows(Table table);

// The first row from 1 on whose cell is exactly this text; none: nothing.
std::optional<int> rowWith(Table table, int column, std::string_view text);
template <class Column>
std::optional<int> rowWith(Column column, std::string_view text) {
  return rowWith(*tableOf<Column>, int(column), text);
}

// Takes the server's whole text. A short or damaged one changes nothing and is reported.
bool LoadGameData(std::string data);
inline int dataversion = 0;               // of the last load
void onLoad(std::function<void()> call);  // whoever keeps something made from the tables

}  // namespace GameDataManager
