/*
 * Turns values into text and back. A number first becomes a Decimal, a sign with decimal digits,
 * and append() writes it by a Layout, which comes from a named format, a pattern or the general
 * format. formatText() sends its placeholders down the same path. In the other direction, the read
 * functions return an optional, and the parse functions turn a missing value into an exception.
 */
#include "format.h"

#include <cstring>

namespace {

// A number's decimal digits: 0.DIGITS times ten to the power of `point`.
struct Decimal {
  bool negative = false;
  int point = 0;
  int count = 0;
  char digits[24];

  // Positions outside the stored digits read as 0, which supplies append() with leading and
  // trailing zeros.
  int at(int i) const { return i >= 0 && i < count ? digits[i] - '0' : 0; }

  void round(int decimals) {  // half away from zero
    // `keep` counts the digits that stay. 12.345 with 2 decimals has point 2, so 4 digits stay and
    // the fifth, a 5, rounds up to 12.35.
    int keep = point + decimals;
    if (keep >= count) return;
    bool up = at(keep) >= 5;
    // A 9 that is rounded up becomes 0 and carries, so trailing nines are dropped. For 9.99 with 1
    // decimal none is left: a single 1 remains and the point moves from 1 to 2, giving 10.
    count = std::max(keep, 0);
    while (up && count > 0 && digits[count - 1] == '9') --count;
    if (up && count > 0) {
      ++digits[count - 1];
    } else if (up) {
      digits[count++] = '1';
      ++point;
    }
    while (count > 0 && digits[count - 1] == '0') --count;
    // -0.4 without decimals becomes 0, not -0.
    if (count == 0) negative = false, point = 0;
  }
};

Decimal decimal(int64_t number) {
  Decimal result;
  result.negative = number < 0;
  // Negating the smallest int64_t would overflow, so the sign is removed in unsigned arithmetic.
  uint64_t size = number < 0 ? 0 - uint64_t(number) : uint64_t(number);
  result.count = result.point =
      size == 0 ? 0 : int(std::to_chars(result.digits, std::end(result.digits), size).ptr - result.digits);
  return result;
}

// Uses 7 digits of a float and 15 of a double. Further digits are only noise of the binary format.
template <std::floating_point T>
Decimal decimal(T number) {
  Decimal result;
  // The loop below that drops trailing zeros needs a digit other than 0 to stop at.
  if (number == 0) return result;
  char text[32];
  auto end =
      std::to_chars(text, std::end(text), std::abs(number), std::chars_format::scientific, std::is_same_v<T, float> ? 6 : 14)
          .ptr;
  char* exponent = std::find(text, end, 'e') + 1;
  result.negative = number < 0;
  result.digits[result.count++] = text[0];
  for (char* c = text + 2; c < exponent - 1; ++c) result.digits[result.count++] = *c;
  while (result.digits[result.count - 1] == '0') --result.count;
  std::from_chars(exponent + (*exponent == '+'), end, result.point);
  // Scientific notation has one digit before the point, a Decimal none: 123 is 1.23e+02, but 0.123
  // times ten to the power of 3.
  ++result.point;
  return result;
}

struct Layout {
  int minWholeDigits = 1;
  int minDecimals = 0, maxDecimals = 0;
  bool grouped = false;
};

void append(std::string& text, Decimal number, const Layout& layout) {
  number.round(layout.maxDecimals);
  if (number.negative) text += '-';
  // `left` counts the whole digits still to write. A comma follows if a multiple of 3 remains
  // after this one: in 1234567 at 7 and 4.
  for (int left = std::max(number.point, layout.minWholeDigits); left > 0; --left) {
    text += char('0' + number.at(number.point - left));
    if (layout.grouped && left > 1 && left % 3 == 1) text += ',';
  }
  // count - point is how many decimals the digits need: 0.05 has one digit and point -1, so 2. It
  // is negative for a float of 1500, stored as 15 with point 4.
  int decimals = std::max(layout.minDecimals, std::min(layout.maxDecimals, number.count - number.point));
  if (decimals > 0) text += '.';
  for (int i = 0; i < decimals; ++i) text += char('0' + number.at(number.point + i));
}

// The default format: all digits, and an exponent for very large and very small numbers.
void appendGeneral(std::string& text, const Decimal& number, int precision) {
  int exponent = number.count == 0 ? 0 : number.point - 1;
  // Numbers from 0.0001 up to `precision` whole digits are written out. They need at most 18
  // decimals, so 24 never rounds.
  if (exponent > -5 && exponent < precision) return append(text, number, {.maxDecimals = 24});
  Decimal mantissa = number;
  mantissa.point = 1;
  append(text, mantissa, {.maxDecimals = 24});
  text += exponent < 0 ? "E-" : "E+";
  append(text, decimal(int64_t(std::abs(exponent))), {.minWholeDigits = 2});
}

// The layout for a format such as "N2", "F1" or "D3"; none for any other.
std::optional<Layout> namedLayout(std::string_view format) {
  int size = -1;
  const char* end = format.data() + format.size();
  // If the rest isn't one whole number, as in "0.00", the caller tries the format as a pattern.
  if (format.size() > 1 && std::from_chars(format.data() + 1, end, size).ptr != end) return {};
  if (size > 99) return {};
  int decimals = size < 0 ? 2 : size;
  switch (format[0]) {
    case 'N':
    case 'n': return Layout{.minDecimals = decimals, .maxDecimals = decimals, .grouped = true};
    case 'F':
    case 'f': return Layout{.minDecimals = decimals, .maxDecimals = decimals};
    case 'D':
    case 'd': return Layout{.minWholeDigits = std::max(size, 1)};
    default: return {};
  }
}

// Appends a number in a format such as "#,##0.0#", with any text around it. False if the format has no digits.
bool appendPattern(std::string& text, const Decimal& number, std::string_view format) {
  size_t first = format.find_first_of("0#");
  if (first == format.npos) return false;
  size_t end = std::min(format.find_first_not_of("0#,.", first), format.size());
  // A # demands no digit: "#.##" writes 0.5 as .5, and "#" writes 0 as nothing.
  Layout layout{.minWholeDigits = 0};
  bool decimals = false;
  for (char c : format.substr(first, end - first)) {
    if (c == '.') decimals = true;
    else if (c == ',') layout.grouped = true;
    else if (decimals) {
      // Each place allows one more decimal, and a 0 also requires all up to it. "0.0#" writes 2 as
      // 2.0 and 1.234 as 1.23.
      ++layout.maxDecimals;
      if (c == '0') layout.minDecimals = layout.maxDecimals;
    } else if (c == '0' || layout.minWholeDigits > 0) ++layout.minWholeDigits;
  }
  text += format.substr(0, first);
  append(text, number, layout);
  text += format.substr(end);
  return true;
}

template <class T>
std::optional<T> readNumber(std::string_view text) {
  text = trim(text);
  // from_chars() accepts no plus sign, so one is dropped, but "+-5" stays wrong.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T number;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  // from_chars() also accepts "inf" and "nan".
  if constexpr (std::is_floating_point_v<T>)
    if (!std::isfinite(number)) return {};
  return number;
}

template <class T>
T required(std::optional<T> value, std::string_view text, const char* kind) {
  if (!value) throw std::runtime_error("\"" + std::string(text.substr(0, 60)) + "\" is not a " + kind);
  return *value;
}

}  // namespace

void TextValue::appendTo(std::string& text, std::string_view format) const {
  if (auto* part = std::get_if<std::string_view>(&value)) {
    text += *part;
    return;
  }
  double size = std::visit(
      [](auto number) {
        if constexpr (std::is_arithmetic_v<decltype(number)>) return double(number);
        else return 0.;
      },
      value);
  if (!std::isfinite(size)) {
    text += std::isnan(size) ? "NaN" : size < 0 ? "-Infinity" : "Infinity";
    return;
  }
  auto* whole = std::get_if<int64_t>(&value);
  auto* single = std::get_if<float>(&value);
  // Each type has its own conversion: a large int64_t would lose digits as a double, and 0.1f
  // would become 0.100000001490116.
  Decimal number = whole ? decimal(*whole) : single ? decimal(*single) : decimal(size);
  if (!format.empty()) {
    if (auto layout = namedLayout(format)) return append(text, number, *layout);
    if (appendPattern(text, number, format)) return;
  }
  // An int64_t has at most 19 digits, so 20 keeps whole numbers free of exponents.
  appendGeneral(text, number, whole ? 20 : single ? 7 : 15);
}

std::string toText(const TextValue& value, std::string_view format) {
  std::string text;
  value.appendTo(text, format);
  return text;
}

std::string formatText(std::string_view pattern, std::span<const TextValue> values) {
  std::string text;
  for (size_t i = 0; i < pattern.size(); ++i) {
    char c = pattern[i];
    // A doubled brace stands for a single one, so {{0}} becomes {0} and isn't filled in.
    if ((c == '{' || c == '}') && pattern.substr(i + 1).starts_with(c)) {
      text += pattern[i++];
      continue;
    }
    size_t end = c == '{' ? pattern.find('}', i) : pattern.npos, index;
    const char* last = pattern.data() + std::min(end, pattern.size());
    auto [next, error] = std::from_chars(pattern.data() + i + 1, last, index);
    // Without a closing brace or a plain index, only this character is copied and the loop goes on
    // after it, so {x} stays as it is.
    if (end == pattern.npos || error != std::errc() || (next != last && *next != ':')) {
      text += c;
      continue;
    }
    // For {1:N0}, `next` points to the colon and N0 becomes the format.
    if (index < values.size()) values[index].appendTo(text, next == last ? "" : std::string_view(next + 1, last));
    i = end;
  }
  return text;
}

std::optional<int> readInt(std::string_view text) { return readNumber<int>(text); }
std::optional<int64_t> readLong(std::string_view text) { return readNumber<int64_t>(text); }
std::optional<float> readFloat(std::string_view text) { return readNumber<float>(text); }

std::optional<bool> readBool(std::string_view text) {
  text = trim(text);
  for (std::string_view word : {"true", "false"})
    if (lowerCase(text) == word) return word == "true";
  return {};
}

int parseInt(std::string_view text) { return required(readInt(text), text, "whole number"); }
int64_t parseLong(std::string_view text) { return required(readLong(text), text, "whole number"); }
float parseFloat(std::string_view text) { return required(readFloat(text), text, "number"); }
bool parseBool(std::string_view text) { return required(readBool(text), text, "truth value"); }

std::string_view trim(std::string_view text) {
  const auto blank = [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; };
  while (!text.empty() && blank(text.front())) text.remove_prefix(1);
  while (!text.empty() && blank(text.back())) text.remove_suffix(1);
  return text;
}

std::string lowerCase(std::string_view text) {
  std::string result(text);
  for (char& c : result)
    if (c >= 'A' && c <= 'Z') c = char(c + 32);
  return result;
}

void addItem(std::string& list, char separator, const TextValue& item) {
  if (!list.empty()) list += separator;
  item.appendTo(list);
}

std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  parts.reserve(size_t(std::ranges::count(text, separator)) + 1);
  const char* end = text.data() + text.size();
  for (const char* start = text.data();;) {
    // An empty text may have a null pointer, which memchr() must not get. After a final separator,
    // this adds the empty last part.
    auto* next = start == end ? nullptr : static_cast<const char*>(std::memchr(start, separator, size_t(end - start)));
    parts.emplace_back(start, next ? next : end);
    if (!next) return parts;
    start = next + 1;
  }
}
