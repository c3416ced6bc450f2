/*
 * Loads the game's tables from a folder, answers lookups by column and row, and keeps all tables
 * as one text for games, plain and gzipped. The constructor reads and trims the tables, indexes
 * the translations and ends with publish(). A lookup outside a table reads as empty instead of
 * failing. set() changes only the table, so publish() must follow before the text shows the
 * change.
 */
#include "content.h"

#include "engine/files.h"
#include "engine/format.h"
#include "http.h"
#include "wire/text.h"

namespace server {
namespace {

wire::Rows readRows(const std::filesystem::path& path, char separator) {
  wire::Rows rows;
  const std::string content = files::read(path);
  for (std::string_view line : split(content, '\n')) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    const auto cells = split(line, separator);
    rows.emplace_back(cells.begin(), cells.end());
  }
  // Blank rows in the middle must stay, because rows are found by their number.
  const auto isBlank = [](const wire::Row& row) { return std::ranges::all_of(row, &std::string::empty); };
  while (!rows.empty() && isBlank(rows.back())) rows.pop_back();  // spreadsheet programs leave empty rows at the end
  return rows;
}

bool isTextTable(std::string_view name) { return name.starts_with("StringTable_"); }

wire::Rows readTable(const std::filesystem::path& folder, const std::string& name) {
  const bool texts = isTextTable(name);
  const auto path = folder / (texts ? "texts" : "tables") / (name + (texts ? ".tsv" : ".csv"));
  return std::filesystem::exists(path) ? readRows(path, texts ? '\t' : ',') : wire::Rows{};
}

// Cuts off rows and cells that games have no room for. Otherwise, games couldn't load any table. A common cause is an amount
// such as "1,000", which counts as two cells.
void cutToSize(wire::Rows& rows, const wire::TableShape& shape) {
  if (rows.size() > size_t(shape.rows)) {
    logs::errorOnce(formatText("{0} has {1} rows instead of {2} at most", shape.name, rows.size(), shape.rows));
    rows.resize(size_t(shape.rows));
  }
  for (size_t row = 0; row < rows.size(); ++row)
    if (rows[row].size() > size_t(shape.columns)) {
      logs::errorOnce(
          formatText("{0} row {1} has {2} cells instead of {3}", shape.name, row, rows[row].size(), shape.columns));
      rows[row].resize(size_t(shape.columns));
    }
}

// Row 0 holds the column names and is refused, so it reads as empty like a row that doesn't exist.
// Rows may be shorter than their table, hence the check against the row's own size.
bool holds(const wire::Rows& rows, Column column, int row) {
  return row > 0 && row < int(rows.size()) && size_t(column.place) < rows[size_t(row)].size();
}

int versionOf(std::string_view text) {  // FNV-1a hash
  uint32_t hash = 2166136261u;
  for (char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
  // Drops one bit, so that the result fits into an int without becoming negative.
  return int(hash >> 1);
}

}  // namespace

Content::Content(const std::filesystem::path& folder) {
  std::string missing;
  // The same index is used for a Table value, so tableShapes must have the order of that enum.
  for (size_t i = 0; i < tables.size(); ++i) {
    const std::string name = wire::tableShapes[i].name;
    tables[i] = readTable(folder, name);
    cutToSize(tables[i], wire::tableShapes[i]);
    if (tables[i].empty()) missing += " " + name;
    if (isTextTable(name))
      for (const auto& line : tables[i]) texts.emplace(line[0], line);
    else if (!tables[i].empty()) tables[i][0].clear();  // clears the column names: row 0 must read as empty
  }
  if (!missing.empty()) logs::errorOnce("tables are missing:" + missing);
  const auto words = folder / "texts/ForbidenWord.txt";
  // Empty cells must be left out: each text contains the empty string, so one such entry would
  // forbid them all.
  if (std::filesystem::exists(words))
    for (const auto& line : readRows(words, '\t'))
      if (!line[0].empty()) forbidden.push_back(line[0]);
  publish();
}

void Content::set(Column column, int row, std::string value) {
  wire::Rows& rows = tables[size_t(column.table)];
  if (holds(rows, column, row)) rows[size_t(row)][size_t(column.place)] = std::move(value);
}

bool Content::forbids(std::string_view text) const {
  const std::string read = wire::unescape(text);
  return std::ranges::any_of(forbidden, [&](const std::string& word) { return read.find(word) != read.npos; });
}

std::string Content::translation(std::string_view key, int language) const {
  const auto found = texts.find(key);
  // Column 0 is the key, so language 0 is in column 1.
  const auto column = size_t(language) + 1;
  return found == texts.end() || found->second.size() <= column ? "" : found->second[column];
}

void Content::publish() {
  // The text contains its own version, so the hash is taken from a copy with version 0. Equal
  // tables therefore get an equal version.
  textVersion = versionOf(wire::writeGameData(tables, 0));
  text = wire::writeGameData(tables, textVersion);
  packedText = gzipped(text);
}

// Doesn't count the row of column names. The size becomes an int before 1 is subtracted, so an
// empty table gives 0 instead of wrapping round.
int Content::rows(Table table) const { return std::max(int(tables[size_t(table)].size()) - 1, 0); }

std::string_view Content::read(Column column, int row) const {
  const wire::Rows& rows = tables[size_t(column.table)];
  return holds(rows, column, row) ? rows[size_t(row)][size_t(column.place)] : std::string_view();
}

}  // namespace server
