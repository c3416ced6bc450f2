/*
 * Prepares a player's account, edits it by text and compares it with what the game holds. For the
 * comparison, both sides are flattened into maps from names to texts, so that numbers, texts and
 * inventory rows are treated alike. The account's last map is kept between calls, so what is
 * printed depends on the call before.
 */
#include "account.h"

#include <iostream>

#include "core/playerinfo.h"
#include "engine/clock.h"
#include "engine/enum_names.h"
#include "engine/files.h"
#include "engine/format.h"
#include "server/new_account.h"

namespace {

using Text = std::string_view;

using Values = std::map<std::string, std::string>;

// Relies on both containers having the order of the enums: the name at place n gets the element at
// n.
Values valuesOf(const auto& numbers, const auto& texts) {
  Values values;
  for (int i = 0; const Text name : enumNames<server::Number>) values[std::string(name)] = std::to_string(numbers[i++]);
  for (int i = 0; const Text name : enumNames<server::Text>) values[std::string(name)] = texts[i++];
  return values;
}

// A die with key 12 and the fields 12, 12 and 5 becomes "die 12" with the value "12#12#5".
void addRow(Values& values, const char* inventory, int key, const auto& fields) {
  values[inventory + std::string(" ") + std::to_string(key)] = join(fields, '#');
}

}  // namespace

server::Account experiencedPlayer() {
  using enum server::Text;
  auto player = server::newAccount("watcher", server::Content(files::shippedFolder() / "data"), Clock::realDate());
  player[server::Number::tutorialindex] = 20;
  player[nickname] = "Wick";
  std::ranges::replace(player[TutorialProcessData], '0', '1');
  return player;
}

void change(server::Account& account, std::string_view field) {
  using server::Account, server::Inventory;
  static const std::map<Text, Inventory Account::*> inventories{{"dice", &Account::dice},
                                                                {"bigRunes", &Account::bigRunes},
                                                                {"runes", &Account::runes},
                                                                {"guardians", &Account::guardians},
                                                                {"skins", &Account::skins}};
  // "crystal 5000" gives "crystal" and "5000". Without a space the value is empty: min() keeps
  // substr() from starting past the end, where it would throw.
  const Text name = field.substr(0, field.find(' ')), value = field.substr(std::min(name.size() + 1, field.size()));
  if (const auto inventory = inventories.find(name); inventory != inventories.end()) {
    const auto fields = split(value, ' ');
    Inventory& rows = account.*inventory->second;
    // Removes the row with the same key, so that the new one replaces it. Keys are compared as
    // text.
    std::erase_if(rows.rows, [&](const server::Row& row) { return row[rows.key] == fields.at(rows.key); });
    rows.add({fields.begin(), fields.end()});
  } else if (const auto number = enumNamed<server::Number>(name)) {
    account[*number] = parseLong(value);
  } else if (const auto text = enumNamed<server::Text>(name)) {
    account[*text] = value;
  } else if (name == "note") {
    // For "day=20812", end is 3: the note "day" gets "20812".
    const size_t end = std::min(value.find('='), value.size() - 1);
    account.notes[std::string(value.substr(0, end))] = value.substr(end + 1);
  } else {
    throw std::runtime_error("an account has no " + std::string(name));
  }
}

void printChanges(const server::Account& account) {
  using namespace playerinfo;
  Values now = valuesOf(account.numbers, account.texts), gameValues = valuesOf(Data_int, Data_string);
  const auto compare = [&](const char* name, const server::Inventory& rows, const auto& shown) {
    for (const server::Row& row : rows.rows) addRow(now, name, parseInt(row[rows.key]), row);
    for (const auto& [key, row] : shown) addRow(gameValues, name, key, row);
  };
  compare("die", account.dice, inventory_Dice);
  compare("big rune", account.bigRunes, inventory_BigRune);
  compare("rune", account.runes, inventory_Rune);
  compare("guardian", account.guardians, inventory_Guardian);
  compare("skin", account.skins, inventory_SkinDice);

  // Set only by the first call, which therefore finds no changes but still compares with the game.
  static Values previous = now;
  // Only its names matter. They include rows that were removed or that only the game has; [] then
  // gives an empty text for the missing side.
  Values all = previous;
  all.insert(now.begin(), now.end());
  all.insert(gameValues.begin(), gameValues.end());
  for (const auto& [name, _] : all) {
    if (previous[name] != now[name]) std::cout << "  " << name << ": " << previous[name] << " > " << now[name] << '\n';
    if (gameValues[name] != now[name])
      std::cout << "  " << name << " is " << now[name] << ", but the game says " << gameValues[name] << '\n';
  }
  previous = now;
}
