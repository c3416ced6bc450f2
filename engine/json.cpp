/*
 * Each call parses the whole text with nlohmann's exceptions turned off, so malformed JSON gives
 * none, just as a missing key does.
 */
#include "json.h"

#include <nlohmann/json.hpp>

std::optional<std::string> jsonText(std::string_view json, std::string_view key) {
  const auto object = nlohmann::json::parse(json, nullptr, false);
  if (!object.is_object()) return std::nullopt;
  const auto value = object.find(key);
  return value != object.end() && value->is_string() ? std::optional(value->get<std::string>()) : std::nullopt;
}

std::optional<std::vector<JsonTexts>> jsonObjects(std::string_view json, std::string_view key) {
  const auto whole = nlohmann::json::parse(json, nullptr, false);
  const auto array = whole.is_object() ? whole.find(key) : whole.end();
  if (array == whole.end() || !array->is_array()) return std::nullopt;
  // An empty array gives an empty list, not none. Elements that aren't objects are skipped, so
  // positions here can differ from those in the array.
  std::vector<JsonTexts> objects;
  for (const auto& object : *array) {
    if (!object.is_object()) continue;
    JsonTexts& texts = objects.emplace_back();
    for (const auto& [name, value] : object.items())
      if (value.is_string() || value.is_number())
        texts.emplace(name, value.is_string() ? value.get<std::string>() : value.dump());
  }
  return objects;
}
