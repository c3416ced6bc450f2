// The names of enumerators, as the source spells them: enumNames<UI_STATE, 30>[3] is "lobby".
#pragma once

template <auto value>
consteval std::string_view enumName() {
  const std::string_view text = __PRETTY_FUNCTION__;  // "... [value = ProcessButton::UI_STATE::lobby]"
  const size_t from = text.rfind(':') + 1;
  return text.substr(from, text.rfind(']') - from);
}

// The names of the values 0 to count - 1; by default, of all before the one called max. A value without an enumerator gets a
// text that isn't a name.
template <class Enum, int count = int(Enum::max)>
inline constexpr auto enumNames = []<int... value>(std::integer_sequence<int, value...>) {
  return std::array<std::string_view, size_t(count)>{enumName<Enum(value)>()...};
}(std::make_integer_sequence<int, count>());

template <class Enum, int count = int(Enum::max)>
std::optional<Enum> enumNamed(std::string_view name) {
  const auto& names = enumNames<Enum, count>;
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? std::nullopt : std::optional(Enum(found - names.begin()));
}
