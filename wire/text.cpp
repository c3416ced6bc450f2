#include "text.h"

namespace wire {
namespace {

struct Escape {
  std::string_view code;
  char character;
};
constexpr Escape escapes[] = {{"[c]", ','},   {"[s_1]", '!'}, {"[s_2]", '@'}, {"[s_3]", '#'}, {"[s_4]", '$'}, {"[s_5]", '%'},
                              {"[s_6]", '^'}, {"[s_7]", '&'}, {"[s_8]", '*'}, {"[s_9]", '('}, {"[s_0]", ')'}};
constexpr Escape readOnly[] = {{"\\n", '\n'}, {"[dq]", '"'}};  // written by hand in texts, never by escape()

const Escape* codeAt(std::string_view text) {
  for (const Escape& e : escapes)
    if (text.starts_with(e.code)) return &e;
  for (const Escape& e : readOnly)
    if (text.starts_with(e.code)) return &e;
  return nullptr;
}

}  // namespace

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
    const bool maybe = text[0] == '[' || text[0] == '\\';
    if (const Escape* found = maybe ? codeAt(text) : nullptr) {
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
    const bool emoji = text.size() >= 4 && text.starts_with("\xF0\x9F") && uint8_t(text[2]) < 0xA0;
    const bool separates = std::string_view(",#&|$@*_/:'~%").find(text[0]) != std::string_view::npos;
    const bool unreadable = text.starts_with("\xEF\xBF\xBD");
    const size_t length = emoji ? 4 : unreadable ? 3 : 1;
    if (!emoji && !unreadable && !separates) result += text[0];
    text.remove_prefix(length);
  }
  return result;
}

}  // namespace wire
