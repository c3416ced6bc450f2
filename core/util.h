// Items of lists, and how numbers and classes are shown.
#pragma once

namespace Util {

std::string GetDataExist(std::string_view data, int index);  // item of a comma list, or nothing
std::string getdataparse(std::string_view data, int index, char separator);
std::string GetGoodsID(int dataIndex);  // whose amount stands at that place
std::string ToPrice(int64_t value);     // 1,000,000
std::string medalOf(int64_t grade);     // the picture of a player's class
std::string medalOf(std::string_view grade);

}  // namespace Util
