#include "util.h"

#include <fstream>

#include "engine/clock.h"
#include "engine/date.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/state.h"
#include "game_data.h"
#include "resources.h"

namespace LocalLog {

void localLog(std::string_view message) {
  constexpr uintmax_t longest = 2'048'000;
  const files::Path path = files::dataFolder() / "Log/log.txt";
  std::error_code missing;
  std::filesystem::create_directories(path.parent_path(), missing);
  const uintmax_t size = std::filesystem::file_size(path, missing);
  std::ofstream file(path, !missing && size > longest ? std::ios::trunc : std::ios::app);
  file << formatDate(Clock::device(), "yyyyMMdd hh:mm:ss") << ' ' << message << '\n';
  if (!file.flush()) logs::errorOnce(path.string() + " can't be written");
}

}  // namespace LocalLog

namespace Util {
namespace {

const std::vector<std::string>& forbiddenWords() {
  static PerRun<std::optional<std::vector<std::string>>> words;
  if (*words) return **words;
  const auto text = ResourceLoader::Load_Text("ForbidenWord");
  if (!text) {
    logs::errorOnce("the list of forbidden words is missing");
    static const std::vector<std::string> none;  // for now: the next one who asks looks again
    return none;
  }
  words->emplace();
  for (std::string_view line : split(*text, '\n')) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (!line.empty()) (*words)->emplace_back(line);
  }
  return **words;
}

}  // namespace

std::string GetDataExist(std::string_view data, int index) { return getdataparse(data, index, ','); }

std::string getdataparse(std::string_view data, int index, char separator) {
  const auto items = split(data, separator);
  return index >= 0 && size_t(index) < items.size() ? std::string(items[size_t(index)]) : "";
}

bool CheckForbidenWord(std::string_view text) {
  std::string word;
  return CheckForbidenWordWithString(text, word);
}

bool CheckForbidenWordWithString(std::string_view text, std::string& banword) {
  banword.clear();
  for (const std::string& word : forbiddenWords())
    if (text.find(word) != text.npos) return banword = word, true;
  return false;
}

std::string GetGoodsID(int dataIndex) {
  const auto row = GameDataManager::rowWith(GameDataManager::GoodsInfoTemplate_::linkintdata, std::to_string(dataIndex));
  return row ? std::to_string(*row) : "";
}

std::string ToPrice(int64_t value) { return toText(value, "#,##0"); }
std::string medalOf(int64_t grade) { return "Medal" + std::to_string(std::max<int64_t>(grade, 1)); }
std::string medalOf(std::string_view grade) { return medalOf(readLong(grade).value_or(1)); }

}  // namespace Util

namespace ProcessButton {

Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3) {
  const float u = 1 - t;
  return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

}  // namespace ProcessButton
