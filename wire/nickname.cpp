#include "nickname.h"

namespace wire {
namespace {

bool isFirstByte(char c) { return (uint8_t(c) & 0xC0) != 0x80; }

// Returns the bytes of the text's first character.
std::string_view firstCharacter(std::string_view text) {
  size_t length = 1;
  while (length < text.size() && !isFirstByte(text[length])) ++length;
  return text.substr(0, length);
}

bool isAllowed(std::string_view character) {
  if (character.size() == 1) {
    const char c = character[0];
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') ||
           std::string_view("[]-_+").find(c) != std::string_view::npos;
  }
  const auto isBetween = [&](std::string_view from, std::string_view to) { return character >= from && character <= to; };
  return character.size() == 3 && (isBetween("가", "힣") || isBetween("ㄱ", "ㅣ"));
}

}  // namespace

size_t nameWidth(std::string_view text) {
  size_t width = 0;
  for (const char c : text)
    if (isFirstByte(c)) width += uint8_t(c) < 0x80 ? 1 : 2;
  return width;
}

NameFault faultOf(std::string_view name) {
  if (std::ranges::count_if(name, isFirstByte) < 2 || nameWidth(name) > maxNameWidth) return NameFault::length;
  while (!name.empty()) {
    const std::string_view character = firstCharacter(name);
    if (!isAllowed(character)) return NameFault::character;
    name.remove_prefix(character.size());
  }
  return NameFault::none;
}

}  // namespace wire
