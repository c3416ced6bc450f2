// All that the game's designers set: 78 tables of texts. Cells are read where they are used.
//
//   const int price = number(StoreTemplate_::pricevalue, row);
#pragma once
#include "wire/tables.h"

namespace GameDataManager {

using namespace wire::columns;

// A cell stays valid until the next load. What the data never filled is empty; a place outside the table throws.
std::string_view cell(Column column, int row);
int number(Column column, int row);  // what is no number throws and names the cell
float decimal(Column column, int row);

// A tunable: value 1 to 6 of its row.
inline Column tunable(int value) { return systemDataTemplate_::value1 + (value - 1); }
inline std::string_view cell(systemDataTemplateID_ row, int value) { return cell(tunable(value), int(row)); }
inline int number(systemDataTemplateID_ row, int value) { return number(tunable(value), int(row)); }

// The goods that columns side by side give: type, value, type, value ... Empty pairs are left out.
std::vector<wire::Goods> goodsIn(Column type, int row, int pairs);
wire::Goods goodsIn(Column type, int row);
inline wire::Goods goodsIn(systemDataTemplateID_ row, int value) { return goodsIn(tunable(value), int(row)); }

const wire::Tables& tables();  // for the rules that the server shares

int rows(Table table);
std::vector<int> filledRows(Column column);                        // from 1 to the first whose cell is empty
std::optional<int> rowWith(Column column, std::string_view text);  // the first from 1 on whose cell is exactly this text

// Takes the server's whole text. A short or damaged one changes nothing and is reported.
bool LoadGameData(std::string data);
inline int dataversion = 0;               // of the last load
void onLoad(std::function<void()> call);  // whoever keeps something made from the tables

}  // namespace GameDataManager
