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

template <class Record>
std::string write(Record record, char separator) {
  std::string all;
  std::apply([&](const auto&... field) { ((all += text(field) + separator), ...); }, record.fields());
  all.pop_back();
  return all;
}

template <class Record>
Record read(std::span<const std::string_view> texts) {
  Record record;
  size_t next = 0;
  std::apply([&](auto&... field) { ((next < texts.size() ? parse(texts[next++], field) : void()), ...); }, record.fields());
  return record;
}

template <class Record>
Record read(std::string_view text, char separator) {
  return read<Record>(split(text, separator));
}

// The parts that say something.
inline std::vector<std::string_view> list(std::string_view text, char separator) {
  auto parts = split(text, separator);
  std::erase(parts, "");
  return parts;
}

}  // namespace record
