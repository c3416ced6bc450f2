#include "content.h"

#include "engine/files.h"
#include "engine/format.h"
#include "wire/game_data.h"

namespace server {
namespace {

wire::Table readRows(const std::filesystem::path& path, char separator) {
  wire::Table rows;
  const std::string content = files::read(path);
  for (std::string_view line : split(content, '\n')) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    const auto cells = split(line, separator);
    rows.emplace_back(cells.begin(), cells.end());
  }
  while (!rows.empty() && rows.back().size() == 1 && rows.back()[0].empty()) rows.pop_back();
  return rows;
}

bool isTextTable(std::string_view name) { return name.starts_with("StringTable_"); }

wire::Table readTable(const std::filesystem::path& folder, const std::string& name) {
  const bool texts = isTextTable(name);
  const auto path = folder / (texts ? "texts" : "tables") / (name + (texts ? ".tsv" : ".csv"));
  return std::filesystem::exists(path) ? readRows(path, texts ? '\t' : ',') : wire::Table{};
}

int versionOf(std::string_view text) {  // FNV-1a: another content has another version
  uint32_t hash = 2166136261u;
  for (char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
  return int(hash >> 1);
}

}  // namespace

Content::Content(const std::filesystem::path& folder) {
  std::array<wire::Table, wire::tableShapes.size()> all;
  std::string missing;
  for (size_t i = 0; i < all.size(); ++i) {
    const std::string name = wire::tableShapes[i].name;
    all[i] = readTable(folder, name);
    if (all[i].empty()) missing += " " + name;
    if (isTextTable(name))
      for (const auto& line : all[i]) texts.emplace(line[0], line);
    if (isTextTable(name) || all[i].empty()) continue;
    Sheet& sheet = sheets[name];
    for (size_t column = 0; column < all[i][0].size(); ++column) sheet.columns.emplace(all[i][0][column], column);
    all[i][0].clear();  // readers of row 0 find it empty
    sheet.rows = all[i];
  }
  if (!missing.empty()) logs::errorOnce("tables are missing:" + missing);
  const auto words = folder / "texts/ForbidenWord.txt";
  if (std::filesystem::exists(words))
    for (const auto& line : readRows(words, '\t'))
      if (!line[0].empty()) forbidden.push_back(line[0]);
  textVersion = versionOf(wire::writeGameData(all, 0));
  text = wire::writeGameData(all, textVersion);
}

const Content::Sheet& Content::sheet(const std::string& table) const {
  static const Sheet none;
  const auto found = sheets.find(table);
  return found == sheets.end() ? none : found->second;
}

std::string Content::say(const std::string& key, int language) const {
  const auto found = texts.find(key);
  const auto column = size_t(language) + 1;
  return found == texts.end() || found->second.size() <= column ? "" : found->second[column];
}

int Content::rows(const std::string& table) const { return std::max(int(sheet(table).rows.size()) - 1, 0); }

const std::string& Content::cell(const std::string& table, int row, const std::string& column) const {
  static const std::string empty;
  const Sheet& found = sheet(table);
  const auto place = found.columns.find(column);
  if (place == found.columns.end()) {
    if (!found.rows.empty()) logs::errorOnce("the table " + table + " has no column " + column);
    return empty;
  }
  if (row < 1 || row >= int(found.rows.size()) || place->second >= found.rows[row].size()) return empty;
  return found.rows[row][place->second];
}

int64_t Content::number(const std::string& table, int row, const std::string& column) const {
  const std::string& text = cell(table, row, column);
  return text.empty() ? 0 : parseLong(text);
}

}  // namespace server
