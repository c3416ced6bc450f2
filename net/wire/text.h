// Cutting, reading and escaping the texts that game and server exchange.
#pragma once

namespace wire {

// The items between the separators, empty ones too; an empty text is one empty item.
std::vector<std::string_view> split(std::string_view text, char separator);

// A whole decimal number; anything else throws.
template <class Number = int>
Number number(std::string_view text) {
  Number value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error("not a number: \"" + std::string(text.substr(0, 40)) + "\"");
  return value;
}

// Typed text may hold what separates fields: the escapes carry it. A vertical bar can't be carried and is
// dropped.
std::string escape(std::string_view text);
std::string unescape(std::string_view text);

}  // namespace wire
