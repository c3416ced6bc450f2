// Records of a text: fields in a fixed order between separators. What a record consists of is said once, for who writes it
// and for who reads it:
//
//   struct Rune {
//     bool isField = false;
//     int type = 0;
//     auto fields() { return std::tie(isField, type); }
//   };
//   record::write(Rune{true, 2}, '_')        "True_2"
//   record::read<Rune>("True_2", '_')        what is missing at the end keeps its default
//
// A field may be a record itself, or an array: their parts follow one after another. A List has separators of its own.
#pragma once
#include <charconv>

#include "engine/format.h"

namespace record {

inline std::string text(float number) {  // it reads back exactly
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

// A number with 7 digits. That is enough where nobody goes on with the unwritten one.
struct Rounded {
  float value = 0;
  Rounded(float value = 0) : value(value) {}
  operator float() const { return value; }
};
inline std::string text(const Rounded& number) { return toText(number.value); }
inline void parse(std::string_view text, Rounded& number) { number = parseFloat(text); }

template <class Items, char between, char inside = '\0'>  // an array or a vector; the latter separates an item's own fields
struct List : Items {};

template <class T>
constexpr bool isArray = false;
template <class T, size_t size>
constexpr bool isArray<std::array<T, size>> = true;
template <class T>
constexpr bool isTuple = false;
template <class... T>
constexpr bool isTuple<std::tuple<T...>> = true;

// Each field that has a text of its own, in their order.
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

template <class Record>  // or a choice of a record's fields, as std::tie gives it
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

// Where nothing may be missing. False: something is, and nothing was read.
template <class Record>
bool readWhole(std::span<const std::string_view> texts, Record&& record) {
  if (texts.size() < sizeOf(record)) return false;
  readInto(record, texts);
  return true;
}

// The parts that say something.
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
