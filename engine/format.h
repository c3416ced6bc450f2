// Numbers and texts, written and read alike in every country.
#pragma once

// What can stand in a text: texts, numbers and truth values.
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

  // Appends the value as the format says: "N2" "F1" "D3" "0.##" "#,##0" ...; numbers are rounded half away
  // from zero. A format that makes no sense counts as none.
  void appendTo(std::string& text, std::string_view format = {}) const;

 private:
  std::variant<std::string_view, int64_t, float, double> value;
};

std::string toText(const TextValue& value, std::string_view format = {});  // 0.5 "0.5", 1e9f "1E+09", true "True"

// Puts the values into the places {0}, {1:N0}, ... of a text. A place without a value stays empty.
std::string formatText(std::string_view pattern, std::span<const TextValue> values);
template <class... Values>
std::string formatText(std::string_view pattern, const Values&... values) {
  const std::initializer_list<TextValue> all{TextValue(values)...};
  return formatText(pattern, std::span<const TextValue>(all.begin(), all.size()));
}

// Whole texts only, blanks around them aside. parse... throws what was wrong with which text, read... gives
// none.
std::optional<int> readInt(std::string_view text);
std::optional<int64_t> readLong(std::string_view text);
std::optional<float> readFloat(std::string_view text);
std::optional<bool> readBool(std::string_view text);  // true and false in any case
int parseInt(std::string_view text);
int64_t parseLong(std::string_view text);
float parseFloat(std::string_view text);
bool parseBool(std::string_view text);

std::string lowerCase(std::string_view text);  // of the letters A to Z
std::string_view trim(std::string_view text);  // without the blanks and line ends around it

// The parts between the separators, empty ones included; always at least one. They point into the text.
std::vector<std::string_view> split(std::string_view text, char separator);
template <std::same_as<std::string> T>
void split(T&&, char) = delete;  // its parts would outlive it

// The other way round: an item more, behind a separator unless the list is empty; or a list of what a member or
// function gives of each item.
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

// Cuts off the decimals. Too large numbers become the largest, and what is no number becomes 0.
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
