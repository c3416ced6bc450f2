/*
 * Cuts one long text into tables and hands out their cells as views, without copying them. The
 * cells of all tables lie in one vector, and Layout says where each table begins, so a read is a
 * range check and an index. LoadGameData fills a separate Data, puts it in place only after
 * everything has been parsed, and then calls the listeners. Views from cell end with the next load
 * or reset, so callers that keep a text must copy it.
 */
#include "game_data.h"

#include "engine/format.h"
#include "engine/state.h"
#include "wire/game_data.h"

namespace GameDataManager {
namespace {

constexpr auto& shapes = wire::tableShapes;

struct Data {
  // Data stays behind a unique_ptr because moving a short string would move its characters and
  // leave the views dangling.
  std::string text, kept;               // `cells` points into these
  std::vector<std::string_view> cells;  // table after table, row after row
};

struct Layout {
  std::array<size_t, shapes.size() + 1> begin{};  // the index of each table's first cell
  constexpr Layout() {
    // A table with 10 rows of 4 columns that begins at 40 makes the next one begin at 80. The
    // extra last entry is the total number of cells.
    for (size_t i = 0; i < shapes.size(); ++i) begin[i + 1] = begin[i] + size_t(shapes[i].rows * shapes[i].columns);
  }
};
constexpr Layout layout;

// The cells exist but are empty, so cell also works before the first load.
std::unique_ptr<const Data> empty() {
  auto data = std::make_unique<Data>();
  data->cells.resize(layout.begin.back());
  return data;
}

std::unique_ptr<const Data> data = empty();

// A static inside a function is created at its first use, so onLoad may be called while other
// files still initialize their globals.
std::vector<std::function<void()>>& listeners() {
  static std::vector<std::function<void()>> listeners;
  return listeners;
}

// Copies the old rows of the tables that keep them, before a reload replaces some of these rows.
void keepRows(Data& next) {
  size_t size = 0;
  for (size_t t = 0; t < shapes.size(); ++t)
    if (shapes[t].kept)
      for (size_t i = layout.begin[t]; i < layout.begin[t + 1]; ++i) size += data->cells[i].size();
  next.kept.reserve(size);  // cells point into it, so it must not be reallocated
  for (size_t t = 0; t < shapes.size(); ++t)
    if (shapes[t].kept)
      for (size_t i = layout.begin[t]; i < layout.begin[t + 1]; ++i) {
        // The new view covers just the piece appended here. The text has to be copied because the
        // old Data is freed when the new one takes its place.
        const size_t at = next.kept.size();
        next.kept += data->cells[i];
        next.cells[i] = std::string_view(next.kept).substr(at);
      }
}

// Treats && as one &. Skips a row without a comma but counts it, so that later rows keep their numbers.
void readTable(Data& next, size_t table, std::string_view text) {
  const auto& shape = shapes[table];
  for (int row = 0; !text.empty(); ++row) {
    const size_t end = text.find('&');
    const std::string_view line = text.substr(0, end);
    text = end == text.npos ? std::string_view() : text.substr(end + (text.substr(end).starts_with("&&") ? 2 : 1));
    // Comes before the check of the row number, so lines without commas after the last row do no
    // harm.
    if (line.find(',') == line.npos) continue;
    if (row >= shape.rows) throw std::runtime_error(std::string(shape.name) + " has too many rows");
    // A row with fewer values than columns leaves its other cells as they were: empty, or with the
    // kept old value.
    std::string_view* to = &next.cells[layout.begin[table] + size_t(row * shape.columns)];
    size_t from = 0;
    for (int column = 0;; ++column) {
      // Checked before writing, as a value too many would land in the next row or table.
      if (column >= shape.columns) throw std::runtime_error(wire::nameOf({Table(table), column}, row) + " does not exist");
      const size_t comma = line.find(',', from);
      to[column] = line.substr(from, comma == line.npos ? comma : comma - from);
      if (comma == line.npos) break;
      from = comma + 1;
    }
  }
}

const bool resets = (onReset(Lifetime::run,
                             [] {
                               data = empty();
                               dataversion = 0;
                             }),
                     true);

}  // namespace

std::string_view cell(Column column, int row) {
  const auto& shape = shapes[size_t(column.table)];
  // As unsigned, -1 becomes a huge number, so one comparison catches negative and too large
  // values.
  if (unsigned(row) >= unsigned(shape.rows) || unsigned(column.place) >= unsigned(shape.columns))
    throw std::out_of_range(wire::nameOf(column, row) + " does not exist");
  return data->cells[layout.begin[size_t(column.table)] + size_t(row * shape.columns + column.place)];
}

int number(Column column, int row) {
  if (const auto value = readInt(cell(column, row))) return *value;
  throw std::runtime_error(wire::nameOf(column, row) + " is not a number");
}

float decimal(Column column, int row) {
  if (const auto value = readFloat(cell(column, row))) return *value;
  throw std::runtime_error(wire::nameOf(column, row) + " is not a number");
}

const wire::Tables& tables() {
  struct Loaded : wire::Tables {
    // A table with 79 rows reports 78, which is also the number of its last row. The full name is
    // needed, because plain rows would call this method again.
    int rows(Table table) const override { return GameDataManager::rows(table) - 1; }
    std::string_view read(Column column, int row) const override { return GameDataManager::cell(column, row); }
  };
  static const Loaded loaded;
  return loaded;
}

std::vector<wire::Goods> goodsIn(Column type, int row, int pairs) { return tables().goodsIn(type, row, pairs); }
wire::Goods goodsIn(Column type, int row) { return tables().goodsIn(type, row); }

int rows(Table table) { return shapes[size_t(table)].rows; }

// Starts at row 1 and ends at the first empty cell, so filled rows after a gap are left out.
std::vector<int> filledRows(Column column) {
  std::vector<int> filled;
  for (int row = 1; row < rows(column.table) && !cell(column, row).empty(); ++row) filled.push_back(row);
  return filled;
}

std::optional<int> rowWith(Column column, std::string_view text) {
  for (int row = 1; row < rows(column.table); ++row)
    if (cell(column, row) == text) return row;
  return std::nullopt;
}

bool LoadGameData(std::string text) {
  try {
    auto next = std::make_unique<Data>();
    // The text must be in its final place before it is split, because the cells will point into
    // it.
    next->text = std::move(text);
    next->cells.resize(layout.begin.back());
    const auto sections = split(next->text, '|');
    // Part 0 is not read, the tables follow from part 1, and the version comes after the last
    // table, so two parts more than tables are needed.
    if (sections.size() < shapes.size() + 2)
      throw std::runtime_error("only " + std::to_string(sections.size()) + " of its parts arrived");
    const int version = parseInt(sections[shapes.size() + 1]);
    // Must run before readTable, so that new rows replace kept ones and not the other way round.
    keepRows(*next);
    for (size_t table = 0; table < shapes.size(); ++table) readTable(*next, table, sections[table + 1]);
    data = std::move(next);
    dataversion = version;
  } catch (const std::exception& error) {
    logs::error(std::string("the new game data is damaged, so the old data stays: ") + error.what());
    return false;
  }
  // Outside the try block, so an exception from a listener reaches the caller and isn't reported
  // as damaged data. The listeners already see the new tables.
  for (const auto& listener : listeners()) listener();
  return true;
}

void onLoad(std::function<void()> call) { listeners().push_back(std::move(call)); }

}  // namespace GameDataManager
