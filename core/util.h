// Reads items of lists, and formats numbers and classes for the screen.
#pragma once

namespace Util {

std::string GetDataExist(std::string_view data, int index);  // an item of a list with commas; empty if there is none
std::string getdataparse(std::string_view data, int index, char separator);
std::string GetGoodsID(int dataIndex);  // the goods whose amount the account stores in this field
std::string ToPrice(int64_t value);     // 1,000,000
std::string medalOf(int64_t grade);     // the sprite for a player's class
std::string medalOf(std::string_view grade);

}  // namespace Util
