#include "component.h"

namespace {

float toNumber(std::string_view name, std::string_view text) {
  float value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error(std::string(name) + "=\"" + std::string(text) + "\" is no number");
  return value;
}

}  // namespace

bool Attributes::has(std::string_view name) const {
  return std::ranges::any_of(values_, [&](const auto& value) { return value.first == name; });
}

std::string_view Attributes::text(std::string_view name, std::string_view otherwise) const {
  for (const auto& [key, value] : values_)
    if (key == name) return value;
  return otherwise;
}

float Attributes::number(std::string_view name, float otherwise) const {
  return has(name) ? toNumber(name, text(name)) : otherwise;
}

bool Attributes::flag(std::string_view name, bool otherwise) const {
  if (!has(name)) return otherwise;
  const auto value = text(name);
  if (value != "yes" && value != "no")
    throw std::runtime_error(std::string(name) + "=\"" + std::string(value) + "\" is neither yes nor no");
  return value == "yes";
}

Vec2 Attributes::pair(std::string_view name, Vec2 otherwise) const {
  if (!has(name)) return otherwise;
  const auto value = text(name);
  const size_t blank = value.find(' ');
  if (blank == std::string_view::npos) throw std::runtime_error(std::string(name) + " needs two numbers");
  return {toNumber(name, value.substr(0, blank)), toNumber(name, value.substr(blank + 1))};
}

Color Attributes::color(std::string_view name, Color otherwise) const {
  return has(name) ? parseColor(text(name)) : otherwise;
}
