// A player's account as the server keeps it and as the game loads it: numbers, texts and inventories.
#pragma once

#include "wire/account.h"
#include "wire/http_text.h"

namespace server {

using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;
using Dice = wire::ST_Inventory_Dice;
using BigRunes = wire::ST_Inventory_BigRune;
using Runes = wire::ST_Inventory_Rune;
using Guardians = wire::ST_Inventory_GuardianInfo;
using Skins = wire::ST_Inventory_SkinDice;

struct Row : std::vector<std::string> {
  using vector::vector;
  using vector::operator[];
  template <class Field>
    requires std::is_enum_v<Field>
  std::string& operator[](Field field) {
    return at(size_t(field));
  }
  template <class Field>
    requires std::is_enum_v<Field>
  const std::string& operator[](Field field) const {
    return at(size_t(field));
  }
};

// What a player owns several of, in the order in which it was gained.
struct Inventory {
  size_t key, width;  // the field that identifies a row, and the number of fields
  std::vector<Row> rows{};

  template <class Field>
  static Inventory of() {
    return {size_t(Field::key), size_t(Field::max)};
  }
  const Row* find(std::string_view id) const;
  Row* find(std::string_view id) { return const_cast<Row*>(std::as_const(*this).find(id)); }
  Row& add(Row row);  // fills it up to its width with "0"
  bool operator==(const Inventory&) const = default;
};

struct Account {
  std::string id;
  std::array<int64_t, size_t(Number::max)> numbers{};
  std::array<std::string, size_t(Text::max)> texts;
  Inventory dice = Inventory::of<Dice>();
  Inventory bigRunes = Inventory::of<BigRunes>();
  Inventory runes = Inventory::of<Runes>();
  Inventory guardians = Inventory::of<Guardians>();
  Inventory skins = Inventory::of<Skins>();
  std::map<std::string, std::string> notes;  // what only the server knows

  int64_t& operator[](Number slot) { return numbers[size_t(slot)]; }
  std::string& operator[](Text slot) { return texts[size_t(slot)]; }
  int64_t operator[](Number slot) const { return numbers[size_t(slot)]; }
  const std::string& operator[](Text slot) const { return texts[size_t(slot)]; }
  std::string note(const std::string& name) const;  // empty when there is none
  bool operator==(const Account&) const = default;
};

// The records that turn one state of an account into the other.
std::vector<wire::Record> changes(const Account& before, const Account& after);

// One text for an account; everything but the notes goes to the game in this form.
std::string joined(const Inventory& inventory);
std::string joinedNumbers(const Account& account);
std::string joinedTexts(const Account& account);
std::string writeAccount(const Account& account);
Account readAccount(std::string id, std::string_view text);  // throws when the text is damaged

// A text slot often holds a list; items are read and changed by their place, missing ones are empty.
std::string item(std::string_view list, size_t place, char separator = '#');
Row items(std::string_view list, char separator = '#');  // without those that are empty
void setItem(std::string& list, size_t place, std::string_view value, char separator = '#');

}  // namespace server
