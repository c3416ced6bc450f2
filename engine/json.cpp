#include "json.h"

#include <nlohmann/json.hpp>

std::optional<std::string> jsonText(std::string_view json, std::string_view key) {
  const auto object = nlohmann::json::parse(json, nullptr, false);
  if (!object.is_object()) return std::nullopt;
  const auto value = object.find(key);
  return value != object.end() && value->is_string() ? std::optional(value->get<std::string>()) : std::nullopt;
}
