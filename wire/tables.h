// Access to the game's tables for rules that game and server share. Each of the two has its own tables.
#pragma once

#include "columns.h"
#include "goods.h"

namespace wire {

std::string nameOf(columns::Column column, int row);  // names a cell in error messages

class Tables {
 public:
  std::string_view cell(columns::Column column, int row) const { return read(column, row); }
  int64_t number(columns::Column column, int row) const;                               // 0 for an empty cell
  virtual int rows(columns::Table table) const = 0;                                    // rows count from 1
  int rowWhere(columns::Table table, const std::function<bool(int row)>& fits) const;  // the first row that fits, or 0
  int rowWith(std::initializer_list<std::pair<columns::Column, int64_t>> numbers) const;

  // Reads goods from adjacent columns: type, value, type, value ... Leaves out empty pairs.
  std::vector<Goods> goodsIn(columns::Column type, int row, int pairs) const;
  Goods goodsIn(columns::Column type, int row) const;  // of type `none` if the columns are empty

  // These read a setting from SystemDataTemplate: value 1 to 6 of its row.
  std::string_view cell(systemDataTemplateID_ row, int value) const;
  int64_t number(systemDataTemplateID_ row, int value) const;
  Goods goodsIn(systemDataTemplateID_ row, int value) const;

 protected:
  ~Tables() = default;

 private:
  virtual std::string_view read(columns::Column column, int row) const = 0;
};

}  // namespace wire
