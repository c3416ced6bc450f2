#include "tables.h"

#include "engine/format.h"
#include "game_data.h"

namespace wire {
namespace {

columns::Column column(int value) { return columns::systemDataTemplate_::value1 + (value - 1); }

}  // namespace

std::string nameOf(columns::Column column, int row) {
  return formatText("{0} row {1} column {2}", tableShapes[size_t(column.table)].name, row, column.place);
}

int64_t Tables::number(columns::Column column, int row) const {
  const std::string_view text = cell(column, row);
  if (text.empty()) return 0;
  if (const auto value = readLong(text)) return *value;
  throw std::runtime_error(nameOf(column, row) + " is not a number");
}

int Tables::rowWhere(columns::Table table, const std::function<bool(int row)>& fits) const {
  for (int row = 1; row <= rows(table); ++row)
    if (fits(row)) return row;
  return 0;
}

int Tables::rowWith(std::initializer_list<std::pair<columns::Column, int64_t>> numbers) const {
  return rowWhere(numbers.begin()->first.table, [&](int row) {
    return std::ranges::all_of(numbers,
                               [&](const auto& wanted) { return readLong(cell(wanted.first, row)) == wanted.second; });
  });
}

std::vector<Goods> Tables::goodsIn(columns::Column type, int row, int pairs) const {
  std::vector<Goods> all;
  for (int pair = 0; pair < pairs; ++pair, type = type + 2)
    std::ranges::move(pairGoods(cell(type, row), cell(type + 1, row)), std::back_inserter(all));
  return all;
}

Goods Tables::goodsIn(columns::Column type, int row) const { return firstOf(goodsIn(type, row, 1)); }

std::string_view Tables::cell(systemDataTemplateID_ row, int value) const { return cell(column(value), int(row)); }
int64_t Tables::number(systemDataTemplateID_ row, int value) const { return number(column(value), int(row)); }
Goods Tables::goodsIn(systemDataTemplateID_ row, int value) const { return goodsIn(column(value), int(row)); }

}  // namespace wire
