// The game data: 78 tables with all that the game's designers set. Cells are texts, parsed where they are used:
//
//   const int price = number(StoreTemplate_::pricevalue, row);
#pragma once
#include "wire/tables.h"

namespace GameDataManager {

using namespace wire::columns;

// Returns a cell, which stays valid until the next load. Throws if the row or column is outside the table.
std::string_view cell(Column column, int row);
int number(Column column, int row);  // throws if the cell holds no number
float decimal(Column column, int row);

// Settings from SystemDataTemplate: value 1 to 6 of a row.
inline Column tunable(int value) { return systemDataTemplate_::value1 + (value - 1); }
inline std::string_view cell(systemDataTemplateID_ row, int value) { return cell(tunable(value), int(row)); }
inline int number(systemDataTemplateID_ row, int value) { return number(tunable(value), int(row)); }

// Reads goods from adjacent columns: type, value, type, value ... Leaves out empty pairs.
std::vector<wire::Goods> goodsIn(Column type, int row, int pairs);
wire::Goods goodsIn(Column type, int row);
inline wire::Goods goodsIn(systemDataTemplateID_ row, int value) { return goodsIn(tunable(value), int(row)); }

const wire::Tables& tables();  // for the rules that the game shares with the server

int rows(Table table);
std::vector<int> filledRows(Column column);                        // from row 1 up to the first empty cell
std::optional<int> rowWith(Column column, std::string_view text);  // the first row whose cell is exactly this text

// Loads the game data that the server has sent. If it is incomplete or damaged, logs an error and keeps the old data.
bool LoadGameData(std::string data);
inline int dataversion = 0;               // of the last load
void onLoad(std::function<void()> call);  // for code that caches something made from the tables

}  // namespace GameDataManager
