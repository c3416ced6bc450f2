// Records in texts: fields in a fixed order, joined by a separator. A record lists its fields once, for writing and reading:
//
//   struct Rune {
//     bool isField = false;
//     int type = 0;
//     auto fields() { return std::tie(isField, type); }
//   };
//   record::write(Rune{true, 2}, '_')        "True_2"
//   record::read<Rune>("True_2", '_')        fields missing at the end keep their defaults
//
// A field may itself be a record or an array: its parts are written one after another. A List has its own separators.
#pragma once
#include <charconv>

#include "engine/format.h"

namespace record {

inline std::string text(float number) {  // has enough digits to read back the same number
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}
std::string text(const auto& value) { return toText(value); }

template <class T>
void parse(std::string_view text, T& value) {
  if constexpr (std::is_same_v<T, std::string>) value = text;
  else if constexpr (std::is_same_v<T, bool>) value = parseBool(text);
  else if constexpr (std::is_same_v<T, float>) value = parseFloat(text);
  else if constexpr (std::is_same_v<T, int64_t>) value = parseLong(text);
  else value = T(parseInt(text));
}

// A number that is written with 7 digits. Use it only if the sender doesn't go on calculating with the exact number.
struct Rounded {
  float value = 0;
  Rounded(float value = 0) : value(value) {}
  operator float() const { return value; }
};
inline std::string text(const Rounded& number) { return toText(number.value); }
inline void parse(std::string_view text, Rounded& number) { number = parseFloat(text); }

// Items: an array or a vector. `between` separates the items, `inside` the fields of an item.
template <class Items, char between, char inside = '\0'>
struct List : Items {};

template <class T>
constexpr bool isArray = false;
template <class T, size_t size>
constexpr bool isArray<std::array<T, size>> = true;
template <class T>
constexpr bool isTuple = false;
template <class... T>
constexpr bool isTuple<std::tuple<T...>> = true;

// Calls `call` with each single field, in order. Goes into tuples, arrays and records.
template <class T>
void forEach(T& value, const auto& call) {
  if constexpr (isTuple<T>) std::apply([&](auto&... part) { (forEach(part, call), ...); }, value);
  else if constexpr (isArray<T>)
    for (auto& part : value) forEach(part, call);
  else if constexpr (requires { value.fields(); }) {
    auto fields = value.fields();
    forEach(fields, call);
  } else call(value);
}

template <class Record>  // a record, or a std::tie of some of its fields
std::string write(Record record, char separator) {
  std::string all;
  forEach(record, [&](const auto& field) { all += text(field) + separator; });
  all.pop_back();
  return all;
}

void readInto(auto& record, std::span<const std::string_view> texts) {
  size_t next = 0;
  forEach(record, [&](auto& field) { next < texts.size() ? parse(texts[next++], field) : void(); });
}

template <class Record>
Record read(std::span<const std::string_view> texts) {
  Record record{};
  readInto(record, texts);
  return record;
}

template <class Record>
Record read(std::string_view text, char separator) {
  return read<Record>(split(text, separator));
}

template <class Record>
size_t sizeOf(Record record) {
  size_t size = 0;
  forEach(record, [&](const auto&) { ++size; });
  return size;
}

// Like readInto(), but returns false and reads nothing if a field is missing.
template <class Record>
bool readWhole(std::span<const std::string_view> texts, Record&& record) {
  if (texts.size() < sizeOf(record)) return false;
  readInto(record, texts);
  return true;
}

// Returns the parts that aren't empty.
inline std::vector<std::string_view> list(std::string_view text, char separator) {
  auto parts = split(text, separator);
  std::erase(parts, "");
  return parts;
}

template <class Items, char between, char inside>
std::string text(const List<Items, between, inside>& list) {
  return join(list, between, [](const auto& item) { return write(item, inside); });
}

template <class Items, char between, char inside>
void parse(std::string_view text, List<Items, between, inside>& list) {
  const auto texts = isArray<Items> && !text.empty() ? split(text, between) : record::list(text, between);
  if constexpr (!isArray<Items>) list.resize(texts.size());
  for (size_t i = 0; i < std::min(texts.size(), list.size()); ++i)
    list[i] = read<typename Items::value_type>(texts[i], inside);
}

}  // namespace record
