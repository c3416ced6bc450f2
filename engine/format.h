// Converts numbers to text and back, the same way in every country.
#pragma once

// A value to insert into a text: a text, a number or a bool.
class TextValue {
 public:
  TextValue(std::string_view text) : value(text) {}
  TextValue(const std::string& text) : value(std::string_view(text)) {}
  TextValue(const char* text) : value(std::string_view(text)) {}
  TextValue(bool truth) : value(std::string_view(truth ? "True" : "False")) {}
  TextValue(float number) : value(number) {}
  TextValue(double number) : value(number) {}
  template <class T>
    requires std::integral<T> || std::is_enum_v<T>
  TextValue(T number) : value(int64_t(number)) {}
  TextValue(char) = delete;
  template <class T>
  TextValue(T*) = delete;

  // Appends the value in a format such as "N2", "F1", "D3", "0.##" or "#,##0". Rounds half away from zero. Ignores an
  // invalid format.
  void appendTo(std::string& text, std::string_view format = {}) const;

 private:
  std::variant<std::string_view, int64_t, float, double> value;
};

std::string toText(const TextValue& value, std::string_view format = {});  // 0.5 gives "0.5", 1e9f "1E+09", true "True"

// Replaces the placeholders {0}, {1:N0}, ... in a text by the values. A placeholder without a value becomes empty.
std::string formatText(std::string_view pattern, std::span<const TextValue> values);
template <class... Values>
std::string formatText(std::string_view pattern, const Values&... values) {
  const std::initializer_list<TextValue> all{TextValue(values)...};
  return formatText(pattern, std::span<const TextValue>(all.begin(), all.size()));
}

// These convert a whole text, ignoring blanks around it. If the text is wrong, parse... throws an error that quotes it, and
// read... returns none.
std::optional<int> readInt(std::string_view text);
std::optional<int64_t> readLong(std::string_view text);
std::optional<float> readFloat(std::string_view text);
std::optional<bool> readBool(std::string_view text);  // "true" or "false" in any letter case
int parseInt(std::string_view text);
int64_t parseLong(std::string_view text);
float parseFloat(std::string_view text);
bool parseBool(std::string_view text);

std::string lowerCase(std::string_view text);  // changes only the letters A to Z
std::string_view trim(std::string_view text);  // removes blanks and line ends around the text

// Splits a text and keeps empty parts, so there is always at least one. The parts point into the text.
std::vector<std::string_view> split(std::string_view text, char separator);
template <std::same_as<std::string> T>
void split(T&&, char) = delete;  // the parts would outlive the text

// The opposite of split(). addItem() appends an item, after a separator unless the list is empty. join() lists all items, or
// what `part`, a member or a function, returns for each.
void addItem(std::string& list, char separator, const TextValue& item);
template <std::ranges::range Items, class Part = std::identity>
std::string join(const Items& items, char separator, const Part& part = {}) {
  std::string list;
  bool first = true;
  for (const auto& item : items) {
    if (!std::exchange(first, false)) list += separator;
    TextValue(std::invoke(part, item)).appendTo(list);
  }
  return list;
}

// Cuts off the decimals. A number out of range becomes the nearest possible one, and NaN becomes 0.
template <std::integral T>
T saturate(double number) {
  if (std::isnan(number)) return 0;
  if (number <= double(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
  if (number >= double(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
  return T(number);
}

inline int64_t saturatedSum(int64_t a, int64_t b) {
  int64_t sum;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  return a > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}
inline int64_t saturatedSum(std::span<const int64_t> numbers) {
  int64_t sum = 0;
  for (const int64_t number : numbers) sum = saturatedSum(sum, number);
  return sum;
}
