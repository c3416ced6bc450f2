#include "preferences.h"

#include <nlohmann/json.hpp>

#include "files.h"
#include "hash.h"

namespace preferences {
namespace {

using Value = std::variant<int, float, std::string>;

struct Store {
  std::map<std::string, Value, std::less<>> values;
  bool changed = false;
};
std::optional<Store> loaded;

// The second one is there for the day on which the disk has damaged the first: without them nobody knows whose device this
// is.
std::array<files::Path, 2> paths() {
  return {files::dataFolder() / "preferences.json", files::dataFolder() / "preferences.json.copy"};
}

void read(const files::Path& path, Store& store) {
  const std::string text = files::read(path);
  const auto content = unsealed(text);
  if (!content) throw std::runtime_error("wrong hash");
  auto json = nlohmann::json::parse(*content);
  for (auto& [name, value] : json.items()) {
    if (value.is_string()) store.values[name] = value.get<std::string>();
    else if (value.is_number_float()) store.values[name] = value.get<float>();
    else store.values[name] = value.get<int>();
  }
}

Store& store() {
  if (loaded) return *loaded;
  loaded.emplace();
  for (const files::Path& path : paths()) {
    if (!exists(path)) continue;
    try {
      read(path, *loaded);
      break;
    } catch (const std::exception&) {
      loaded->values.clear();
      files::keepAside(path);
    }
  }
  return *loaded;
}

template <class T>
T get(std::string_view name, T none) {
  auto& values = store().values;
  auto found = values.find(name);
  const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : none;
}

void put(std::string_view name, Value value) {
  auto& values = store().values;
  auto [place, added] = values.try_emplace(std::string(name), value);
  if (!added && place->second == value) return;
  place->second = std::move(value);
  loaded->changed = true;
}

}  // namespace

int getInt(std::string_view name, int none) { return get(name, none); }
float getFloat(std::string_view name, float none) { return get(name, none); }
std::string getText(std::string_view name, std::string_view none) { return get(name, std::string(none)); }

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

void save() {
  if (!loaded || !loaded->changed) return;
  nlohmann::json json = nlohmann::json::object();
  for (auto& [name, value] : loaded->values) std::visit([&](auto& v) { json[name] = v; }, value);
  const std::string text = sealed(json.dump(1, ' ', false, nlohmann::json::error_handler_t::replace) + "\n");
  for (const files::Path& path : paths()) files::write(path, text);
  loaded->changed = false;
}

void forget() { loaded.reset(); }

}  // namespace preferences
