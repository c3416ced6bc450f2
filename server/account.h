// A player's account: numbers, texts and inventories, as the server stores them and the game loads them.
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

// Things that a player can own more than one of, in the order in which they were gained.
struct Inventory {
  size_t key, width;  // key: index of the field that identifies a row; width: number of fields
  std::vector<Row> rows{};

  template <class Field>
  static Inventory of() {
    return {size_t(Field::key), size_t(Field::max)};
  }
  const Row* find(std::string_view id) const;
  Row* find(std::string_view id) { return const_cast<Row*>(std::as_const(*this).find(id)); }
  Row& add(Row row);  // pads the row to full width with "0"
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
  std::map<std::string, std::string> notes;  // for the server only; the game never sees them

  int64_t& operator[](Number slot) { return numbers[size_t(slot)]; }
  std::string& operator[](Text slot) { return texts[size_t(slot)]; }
  int64_t operator[](Number slot) const { return numbers[size_t(slot)]; }
  const std::string& operator[](Text slot) const { return texts[size_t(slot)]; }
  std::string note(const std::string& name) const;  // empty when there is none
  bool operator==(const Account&) const = default;
};

// Returns the records that update a game from one state of an account to the other.
std::vector<wire::Record> changes(const Account& before, const Account& after);

// Each writes a part of the account as one text; writeAccount writes it all. The game receives everything but the notes in
// this form.
std::string joined(const Inventory& inventory);
std::string joinedNumbers(const Account& account);
std::string joinedTexts(const Account& account);
std::string writeAccount(const Account& account);
Account readAccount(std::string id, std::string_view text);  // throws when the text is damaged

// Many text slots hold a list. These functions read and change its items by index. Missing items read as empty; setItem()
// fills a gap with "0".
std::string item(std::string_view list, size_t place, char separator = '#');
Row items(std::string_view list, char separator = '#');  // leaves out empty items
void setItem(std::string& list, size_t place, std::string_view value, char separator = '#');

}  // namespace server
