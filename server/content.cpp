#include "content.h"

#include "engine/files.h"
#include "engine/format.h"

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
  std::string missing;
  for (size_t i = 0; i < tables.size(); ++i) {
    const std::string name = wire::tableShapes[i].name;
    tables[i] = readTable(folder, name);
    if (tables[i].empty()) missing += " " + name;
    if (isTextTable(name))
      for (const auto& line : tables[i]) texts.emplace(line[0], line);
    if (isTextTable(name) || tables[i].empty()) continue;
    Sheet& sheet = sheets[name] = {i};
    wire::Row& head = tables[i][0];
    for (size_t column = 0; column < head.size(); ++column) sheet.columns.emplace(head[column], column);
    head.clear();  // readers of row 0 find it empty
  }
  if (!missing.empty()) logs::errorOnce("tables are missing:" + missing);
  const auto words = folder / "texts/ForbidenWord.txt";
  if (std::filesystem::exists(words))
    for (const auto& line : readRows(words, '\t'))
      if (!line[0].empty()) forbidden.push_back(line[0]);
  publish();
}

void Content::set(const std::string& table, int row, const std::string& column, std::string value) {
  if (const auto* found = find(table, row, column)) const_cast<std::string&>(*found) = std::move(value);
}

std::string Content::say(const std::string& key, int language) const {
  const auto found = texts.find(key);
  const auto column = size_t(language) + 1;
  return found == texts.end() || found->second.size() <= column ? "" : found->second[column];
}

void Content::publish() {
  textVersion = versionOf(wire::writeGameData(tables, 0));
  text = wire::writeGameData(tables, textVersion);
}

int Content::rows(const std::string& table) const {
  const auto sheet = sheets.find(table);
  return sheet == sheets.end() ? 0 : int(tables[sheet->second.place].size()) - 1;
}

const std::string* Content::find(const std::string& table, int row, const std::string& column) const {
  const auto sheet = sheets.find(table);
  if (sheet == sheets.end()) return nullptr;
  const auto place = sheet->second.columns.find(column);
  if (place == sheet->second.columns.end()) {
    logs::errorOnce("the table " + table + " has no column " + column);
    return nullptr;
  }
  const wire::Table& rows = tables[sheet->second.place];
  const bool exists = row > 0 && row < int(rows.size()) && place->second < rows[size_t(row)].size();
  return exists ? &rows[size_t(row)][place->second] : nullptr;
}

const std::string& Content::cell(const std::string& table, int row, const std::string& column) const {
  static const std::string empty;
  const std::string* found = find(table, row, column);
  return found ? *found : empty;
}

int Content::rowWhere(const std::string& table, const std::function<bool(int row)>& fits) const {
  for (int row = 1; row <= rows(table); ++row)
    if (fits(row)) return row;
  return 0;
}

int64_t Content::number(const std::string& table, int row, const std::string& column) const {
  const std::string& text = cell(table, row, column);
  return text.empty() ? 0 : parseLong(text);
}

}  // namespace server
