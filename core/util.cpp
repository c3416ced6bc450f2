#include "util.h"

#include "engine/format.h"
#include "game_data.h"

namespace Util {
std::string GetDataExist(std::string_view data, int index) { return getdataparse(data, index, ','); }

std::string getdataparse(std::string_view data, int index, char separator) {
  const auto items = split(data, separator);
  return index >= 0 && size_t(index) < items.size() ? std::string(items[size_t(index)]) : "";
}

std::string GetGoodsID(int dataIndex) {
  const auto row = GameDataManager::rowWith(GameDataManager::GoodsInfoTemplate_::linkintdata, std::to_string(dataIndex));
  return row ? std::to_string(*row) : "";
}

std::string ToPrice(int64_t value) { return toText(value, "#,##0"); }
std::string medalOf(int64_t grade) { return "Medal" + std::to_string(std::max<int64_t>(grade, 1)); }
std::string medalOf(std::string_view grade) { return medalOf(readLong(grade).value_or(1)); }

}  // namespace Util
