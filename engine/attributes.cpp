#include "component.h"

namespace {

float toNumber(std::string_view name, std::string_view text) {
  float value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  constexpr float maxNumber = 1e9f;  // also fits an int
  if (error != std::errc() || end != text.data() + text.size() || !(std::abs(value) <= maxNumber))
    throw std::runtime_error(std::string(name) + "=\"" + std::string(text) + "\" is not a number");
  return value;
}

}  // namespace

const Attributes::Value* Attributes::find(std::string_view name) const {
  const auto found = std::ranges::find(values_, name, &Value::name);
  if (found == values_.end()) return nullptr;
  found->read = true;
  return &*found;
}

bool Attributes::has(std::string_view name) const { return find(name) != nullptr; }

std::string_view Attributes::text(std::string_view name, std::string_view fallback) const {
  const Value* found = find(name);
  return found ? found->text : fallback;
}

float Attributes::number(std::string_view name, float fallback) const {
  return has(name) ? toNumber(name, text(name)) : fallback;
}

bool Attributes::flag(std::string_view name, bool fallback) const {
  if (!has(name)) return fallback;
  const auto value = text(name);
  if (value != "yes" && value != "no")
    throw std::runtime_error(std::string(name) + "=\"" + std::string(value) + "\" is neither yes nor no");
  return value == "yes";
}

Vec2 Attributes::pair(std::string_view name, Vec2 fallback) const {
  if (!has(name)) return fallback;
  const auto value = text(name);
  const size_t blank = value.find(' ');
  if (blank == std::string_view::npos) throw std::runtime_error(std::string(name) + " needs two numbers");
  return {toNumber(name, value.substr(0, blank)), toNumber(name, value.substr(blank + 1))};
}

Vec2 Attributes::both(std::string_view name, Vec2 fallback) const {
  if (!has(name)) return fallback;
  return text(name).find(' ') == std::string_view::npos ? Vec2{number(name), number(name)} : pair(name);
}

Vec2 Attributes::size(Vec2 fallback) const {
  const Vec2 both = pair("size", fallback);
  return {number("width", both.x), number("height", both.y)};
}

Color Attributes::color(std::string_view name, Color fallback) const {
  return has(name) ? parseColor(text(name)) : fallback;
}

int Attributes::position(std::string_view name, std::initializer_list<std::string_view> names) const {
  const auto at = std::ranges::find(names, text(name));
  if (at == names.end()) throw std::runtime_error(std::string(name) + "=\"" + std::string(text(name)) + "\" is unknown");
  return int(at - names.begin());
}

void Attributes::add(std::string_view name, std::string_view value) {
  if (std::ranges::find(values_, name, &Value::name) == values_.end())
    values_.push_back({std::string(name), std::string(value)});
}

std::string Attributes::take(std::string_view name) {
  const auto found = std::ranges::find(values_, name, &Value::name);
  if (found == values_.end()) return "";
  std::string text = std::move(found->text);
  values_.erase(found);
  return text;
}

std::vector<std::string_view> Attributes::unread(size_t first) const {
  std::vector<std::string_view> names;
  for (const Value& value : std::span(values_).first(std::min(first, values_.size())))
    if (!value.read) names.push_back(value.name);
  return names;
}
