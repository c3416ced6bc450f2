#include "account.h"

#include "engine/format.h"
#include "wire/requests.h"

namespace server {
namespace {

using wire::BT_;

constexpr struct {
  Inventory Account::* rows;
  BT_ record;  // tells the game of a change
} inventories[] = {{&Account::dice, BT_::characterdata_inventory_Dice},
                   {&Account::bigRunes, BT_::characterdata_inventory_BigRune},
                   {&Account::runes, BT_::characterdata_inventory_Rune},
                   {&Account::guardians, BT_::characterdata_inventory_Guardian},
                   {&Account::skins, BT_::characterdata_inventory_SkinDice}};

// Throws if an item contains the separator, because that would damage the stored account.
template <class Items>
std::string join(const Items& items, char separator) {
  std::string text;
  bool first = true;
  for (const std::string& item : items) {
    if (item.find(separator) != item.npos) throw std::runtime_error("an account can't hold \"" + item + "\"");
    if (!std::exchange(first, false)) text += separator;
    text += item;
  }
  return text;
}

Row rowOf(std::string_view text, char separator) {
  const auto items = split(text, separator);
  return {items.begin(), items.end()};
}

void readInventory(Inventory& inventory, std::string_view text) {
  if (text.empty()) return;
  for (std::string_view row : split(text, ',')) inventory.add(rowOf(row, '#'));
}

void addChanges(std::vector<wire::Record>& records, BT_ record, const Inventory& before, const Inventory& after) {
  const int type = int(record);
  const auto holds = [&](const Inventory& inventory, const Row& row) {
    return std::ranges::find(inventory.rows, row[inventory.key], [&](const Row& r) { return r[inventory.key]; });
  };
  for (const Row& row : before.rows) {
    if (holds(after, row) != after.rows.end()) continue;
    const bool wholeRow = record == BT_::characterdata_inventory_BigRune;
    records.push_back({type, "3", wholeRow ? join(row, '#') : row[after.key]});
  }
  for (const Row& row : after.rows) {
    const auto old = holds(before, row);
    if (old == before.rows.end()) records.push_back({type, "1", join(row, '#')});
    else if (*old != row) records.push_back({type, "2", join(row, '#')});
  }
}

}  // namespace

const Row* Inventory::find(std::string_view id) const {
  const auto found = std::ranges::find(rows, id, [&](const Row& row) { return std::string_view(row[key]); });
  return found == rows.end() ? nullptr : &*found;
}

Row& Inventory::add(Row row) {
  row.resize(width, "0");
  return rows.emplace_back(std::move(row));
}

std::string Account::note(const std::string& name) const {
  const auto found = notes.find(name);
  return found == notes.end() ? "" : found->second;
}

std::vector<wire::Record> changes(const Account& before, const Account& after) {
  std::vector<wire::Record> records;
  for (size_t i = 0; i < after.numbers.size(); ++i)
    if (before.numbers[i] != after.numbers[i])
      records.push_back({int(BT_::characterdata_int), std::to_string(i), std::to_string(after.numbers[i])});
  for (size_t i = 0; i < after.texts.size(); ++i)
    if (before.texts[i] != after.texts[i])
      records.push_back({int(BT_::characterdata_string), std::to_string(i), after.texts[i]});
  for (const auto& [rows, record] : inventories) addChanges(records, record, before.*rows, after.*rows);
  return records;
}

std::string joined(const Inventory& inventory) {
  std::vector<std::string> rows;
  for (const Row& row : inventory.rows) rows.push_back(join(row, '#'));
  return join(rows, ',');
}

std::string joinedNumbers(const Account& account) {
  std::vector<std::string> items;
  for (int64_t number : account.numbers) items.push_back(number ? std::to_string(number) : "");
  return join(items, ',');
}

std::string joinedTexts(const Account& account) { return join(account.texts, ','); }

std::string writeAccount(const Account& account) {
  std::vector<std::string> fields{joinedNumbers(account), joinedTexts(account)};
  for (const auto& inventory : inventories) fields.push_back(joined(account.*inventory.rows));
  std::vector<std::string> notes;
  for (const auto& [name, value] : account.notes) notes.push_back(name + "=" + value);
  fields.push_back(join(notes, ','));
  return join(fields, '|');
}

// Accounts stored by an older version have shorter lists. The missing fields read as empty.
Account readAccount(std::string id, std::string_view text) {
  Account account{std::move(id)};
  const auto fields = split(text, '|');
  const auto numbers = split(fields[0], ',');
  if (fields.size() < 3) throw std::runtime_error("an account with parts missing");
  for (size_t i = 0; i < std::min(numbers.size(), account.numbers.size()); ++i)
    if (!numbers[i].empty()) account.numbers[i] = parseLong(numbers[i]);
  const auto texts = split(fields[1], ',');
  std::copy_n(texts.begin(), std::min(texts.size(), account.texts.size()), account.texts.begin());
  for (size_t i = 0; i < std::min(std::size(inventories), fields.size() - 3); ++i)
    readInventory(account.*inventories[i].rows, fields[2 + i]);
  if (!fields.back().empty())
    for (std::string_view note : split(fields.back(), ','))
      account.notes.emplace(note.substr(0, note.find('=')), note.substr(note.find('=') + 1));
  return account;
}

std::string item(std::string_view list, size_t place, char separator) {
  const auto items = split(list, separator);
  return place < items.size() ? std::string(items[place]) : "";
}

Row items(std::string_view list, char separator) {
  Row items = rowOf(list, separator);
  std::erase(items, "");
  return items;
}

void setItem(std::string& list, size_t place, std::string_view value, char separator) {
  Row items = rowOf(list, separator);
  if (items.size() <= place) items.resize(place + 1, "0");
  items[place] = value;
  list = join(items, separator);
}

}  // namespace server
