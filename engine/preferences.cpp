/*
 * Keeps named numbers and texts in one map in memory, which the first access fills from disk.
 * Changes only touch the map and set a flag; write() later puts the whole map into one or both
 * JSON files, each with a checksum. A counter saved among the values tells at the next start which
 * file is newer. A file that can't be read is put aside, and the other one counts.
 */
#include "preferences.h"

#include <nlohmann/json.hpp>

#include "files.h"
#include "hash.h"

namespace preferences {
namespace {

using Value = std::variant<int, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

struct Store {
  Values values;
  bool changed = false;  // since the last save
  bool isSafe = false;   // both files are up to date and survive a power failure
};
std::optional<Store> loaded;

constexpr const char* saveCountKey = "times saved";  // a counter, which is higher in the newer file

// The second file is a backup, in case the disk or a power failure damages the first. Without preferences, nobody knows
// whose device this is.
std::array<files::Path, 2> paths() {
  return {files::dataFolder() / "preferences.json", files::dataFolder() / "preferences.json.copy"};
}

Values read(const files::Path& path) {
  const std::string text = files::read(path);
  const auto content = verifyChecksum(text);
  if (!content) throw std::runtime_error("wrong hash");
  auto json = nlohmann::json::parse(*content);
  // A file without a counter counts as 0. This entry also keeps the map from being empty, which
  // store() relies on.
  Values values{{saveCountKey, 0}};
  for (auto& [name, value] : json.items()) {
    // A float is written with a decimal point or an exponent, so 2.0 comes back as a float and 2
    // as an int. Null, a list or an object throws, and store() rejects the file.
    if (value.is_string()) values[name] = value.get<std::string>();
    else if (value.is_number_float()) values[name] = value.get<float>();
    else values[name] = value.get<int>();
  }
  return values;
}

Store& store() {
  if (loaded) return *loaded;
  Values newest;
  for (const files::Path& path : paths()) {
    if (!exists(path)) continue;
    try {
      Values values = read(path);
      // An empty map means that no file has been read yet. With equal counters, the first file
      // wins.
      if (newest.empty() || values[saveCountKey] > newest[saveCountKey]) newest = std::move(values);
    } catch (const std::exception&) {
      files::quarantine(path);
    }
  }
  return loaded.emplace(std::move(newest));
}

template <class T>
T get(std::string_view name, T fallback) {
  auto& values = store().values;
  auto found = values.find(name);
  const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : fallback;
}

void put(std::string_view name, Value value) {
  auto& values = store().values;
  auto [place, added] = values.try_emplace(std::string(name), value);
  // An equal value of the same type doesn't cause a save.
  if (!added && place->second == value) return;
  place->second = std::move(value);
  loaded->changed = true;
}

// Saves changed values. If the device is full, the game continues, and the next call tries again.
bool write(bool isSafe) {
  // A full save also runs without changes if the last save was quick or there was none since
  // loading, as the backup may be older.
  if (!loaded || !(loaded->changed || (isSafe && !loaded->isSafe))) return true;
  // This also sets `changed`, so if a full save without other changes fails, saveQuickly() tries
  // again too.
  put(saveCountKey, get(saveCountKey, 0) + 1);
  nlohmann::json json = nlohmann::json::object();
  for (auto& [name, value] : loaded->values) std::visit([&](auto& v) { json[name] = v; }, value);
  // Invalid UTF-8 is replaced, as dump() would otherwise throw outside the try block.
  const std::string text = withChecksum(json.dump(1, ' ', false, nlohmann::json::error_handler_t::replace) + "\n");
  try {
    if (!isSafe) files::writeQuickly(paths()[0], text);
    else
      for (const files::Path& path : paths()) files::write(path, text);
  } catch (const std::exception& error) {
    logs::errorOnce(error.what());
    return false;
  }
  loaded->changed = false;
  loaded->isSafe = isSafe;
  return true;
}

}  // namespace

int getInt(std::string_view name, int fallback) { return get(name, fallback); }
float getFloat(std::string_view name, float fallback) { return get(name, fallback); }
std::string getText(std::string_view name, std::string_view fallback) { return get(name, std::string(fallback)); }

void set(std::string_view name, int value) { put(name, value); }
void set(std::string_view name, float value) { put(name, value); }
void set(std::string_view name, std::string_view value) { put(name, std::string(value)); }
void set(std::string_view name, const char* value) { put(name, std::string(value)); }

void remove(std::string_view name) {
  auto& values = store().values;
  auto found = values.find(name);
  if (found == values.end()) return;
  values.erase(found);
  loaded->changed = true;
}

void rename(std::string_view from, std::string_view to) {
  auto& values = store().values;
  const auto found = values.find(from);
  if (found == values.end() || from == to) return;
  auto value = values.extract(found);
  // Moves the entry without copying its value. If `to` already exists, insert() keeps the value
  // there and the moved one is dropped.
  value.key() = to;
  values.insert(std::move(value));
  loaded->changed = true;
}

bool saveQuickly() { return write(false); }
bool save() { return write(true); }
void reload() { loaded.reset(); }

}  // namespace preferences
