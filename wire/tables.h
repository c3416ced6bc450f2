// The game's tables, for rules that game and server share: each of them has its own.
#pragma once

#include "columns.h"
#include "goods.h"

namespace wire {

std::string nameOf(columns::Column column, int row);  // of a cell, for messages

class Tables {
 public:
  std::string_view cell(columns::Column column, int row) const { return read(column, row); }
  int64_t number(columns::Column column, int row) const;                               // empty: 0
  virtual int rows(columns::Table table) const = 0;                                    // they count from 1
  int rowWhere(columns::Table table, const std::function<bool(int row)>& fits) const;  // the first; 0: there is none
  int rowWith(std::initializer_list<std::pair<columns::Column, int64_t>> numbers) const;

  // The goods that columns side by side give: type, value, type, value ... Empty pairs are left out.
  std::vector<Goods> goodsIn(columns::Column type, int row, int pairs) const;
  Goods goodsIn(columns::Column type, int row) const;  // none: an empty one

  // A tunable: value 1 to 6 of its row.
  std::string_view cell(systemDataTemplateID_ row, int value) const;
  int64_t number(systemDataTemplateID_ row, int value) const;
  Goods goodsIn(systemDataTemplateID_ row, int value) const;

 protected:
  ~Tables() = default;

 private:
  virtual std::string_view read(columns::Column column, int row) const = 0;
};

}  // namespace wire
