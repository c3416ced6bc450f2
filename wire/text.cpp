/*
 * Converts text in single passes and keeps no state beyond constant tables. escape() and
 * unescape() share one table of codes, so unescape() knows each code that escape() writes, while
 * plain() just leaves characters out. readable() and onOneLine() rely on characterLength() to
 * decide what is valid UTF-8.
 */
#include "text.h"

namespace wire {
namespace {

struct Escape {
  std::string_view code;
  char character;
};
constexpr Escape escapes[] = {{"[c]", ','},   {"[s_1]", '!'}, {"[s_2]", '@'}, {"[s_3]", '#'}, {"[s_4]", '$'}, {"[s_5]", '%'},
                              {"[s_6]", '^'}, {"[s_7]", '&'}, {"[s_8]", '*'}, {"[s_9]", '('}, {"[s_0]", ')'}};
constexpr Escape readOnly[] = {{"\\n", '\n'}, {"[dq]", '"'}};  // only in texts written by hand, never from escape()

const Escape* findEscape(std::string_view text) {
  for (const Escape& e : escapes)
    if (text.starts_with(e.code)) return &e;
  for (const Escape& e : readOnly)
    if (text.starts_with(e.code)) return &e;
  return nullptr;
}

// Returns the length of the UTF-8 character at the start of the text, or 0 if there is no valid one.
size_t characterLength(std::string_view text) {
  // Past the end this gives 0, which is no continuation byte, so a character cut off by the end of
  // the text counts as invalid.
  const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
  const uint8_t first = byte(0);
  const size_t length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
  for (size_t i = 1; i < length; ++i)
    if ((byte(i) & 0xC0) != 0x80) return 0;
  const bool overlong = (first == 0xE0 && byte(1) < 0xA0) || (first == 0xF0 && byte(1) < 0x90);
  // ED A0 would begin a UTF-16 surrogate, and F4 90 would be U+110000, one past the last code
  // point.
  const bool outside = (first == 0xED && byte(1) > 0x9F) || (first == 0xF4 && byte(1) > 0x8F);
  return overlong || outside ? 0 : length;
}

// True for characters that a terminal doesn't print but obeys: control codes, line breaks and changes of writing direction.
bool isCommand(std::string_view character) {
  constexpr std::pair<std::string_view, std::string_view> commands[] = {
      {"\x01", "\x1F"}, {"\x7F", "\x7F"}, {"\u0080", "\u009F"}, {"\u2028", "\u202E"}, {"\u2066", "\u2069"}};
  // Comparing UTF-8 bytes keeps the order of code points, so U+202A (E2 80 AA) lies between U+2028
  // (E2 80 A8) and U+202E (E2 80 AE).
  return std::ranges::any_of(commands, [&](const auto& range) {
    return character.size() == range.first.size() && range.first <= character && character <= range.second;
  });
}

}  // namespace

bool isBlank(std::string_view text) {
  constexpr std::string_view blanks = " \u3000";  // the wide one comes from Japanese keyboards
  // The search goes by single bytes, 0x20, 0xE3 and 0x80, but in valid UTF-8 these can only spell
  // the two blanks.
  return text.find_first_not_of(blanks) == text.npos;
}

std::string escape(std::string_view text) {
  std::string result;
  for (char c : text) {
    auto found = std::ranges::find(escapes, c, &Escape::character);
    if (found != std::end(escapes)) result += found->code;
    else if (c != '|') result += c;
  }
  return result;
}

std::string unescape(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    // Codes start with one of these two; an unknown one such as "[x]" is copied unchanged.
    const bool mayBeCode = text[0] == '[' || text[0] == '\\';
    if (const Escape* found = mayBeCode ? findEscape(text) : nullptr) {
      result += found->character;
      text.remove_prefix(found->code.size());
    } else {
      result += text[0];
      text.remove_prefix(1);
    }
  }
  return result;
}

std::string plain(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    // These bytes cover U+1F000 to U+1F7FF.
    const bool emoji = text.size() >= 4 && text.starts_with("\xF0\x9F") && uint8_t(text[2]) < 0xA0;
    const bool separates = std::string_view(",#&|$@*_/:'~%").find(text[0]) != std::string_view::npos;
    const bool unreadable = text.starts_with("\xEF\xBF\xBD");
    const size_t length = emoji ? 4 : unreadable ? 3 : 1;
    if (!emoji && !unreadable && !separates) result += text[0];
    text.remove_prefix(length);
  }
  return result;
}

std::string readable(std::string_view bytes) {
  std::string text;
  while (!bytes.empty()) {
    const size_t length = characterLength(bytes);
    if (length == 0) text += '?';
    else if (bytes[0] != 0) text += bytes.substr(0, length);
    // A wrong byte has length 0 but must still be skipped, or the loop would never end. A cut-off
    // E2 82 gives two question marks.
    bytes.remove_prefix(std::max<size_t>(length, 1));
  }
  return text;
}

std::string onOneLine(std::string_view bytes) {
  const std::string text = readable(bytes);
  std::string line;
  // Works only on the result of readable(): a length of 0 would repeat this loop forever.
  for (std::string_view rest = text; !rest.empty(); rest.remove_prefix(characterLength(rest))) {
    const std::string_view character = rest.substr(0, characterLength(rest));
    line += isCommand(character) ? " " : character;
  }
  return line;
}

}  // namespace wire
