// Records that update the account: its numbers, texts and inventories.
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/registry.h"
#include "inventory.h"
#include "net/network_manager.h"
#include "ui/screens.h"

namespace GameManager {
namespace {

using namespace playerinfo;
using GameDataManager::GoodsInfoTemplate_;

Registry<Gains::Handler>& handlers() {
  static Registry<Gains::Handler> all("gain");
  return all;
}

void notifyGain(Gain what, int number) {
  if (const auto* handler = handlers().find(int(what))) (*handler)(number);
}

void characterdata_int(const Record& record) {
  int64_t& number = Data_int[parseInt(record.key)];
  const int64_t gained = parseLong(record.data) - std::exchange(number, parseLong(record.data));
  const std::string row = Util::GetGoodsID(parseInt(record.key));
  if (row.empty() || readInt(GameDataManager::cell(GoodsInfoTemplate_::inventype, parseInt(row))).value_or(0) < 1) return;
  notifyGain(gained > 0 ? Gain::goods : Gain::usedGoods, parseInt(row));
}

void characterdata_string(const Record& record) {
  const int place = parseInt(record.key);
  if (place >= 0 && place < int(Data_string.size())) Data_string[place] = record.data;
}

bool isNew(const Record& record) { return parseInt(record.key) == int(inven_actiontype::add); }

// Adds, changes or removes a row. A new row replaces an old one with the same key.
template <class Field>
void changeRow(Inventory<Field>& rows, const Record& record) {
  constexpr Field key = Field::key;
  const int action = parseInt(record.key);
  if (action == int(inven_actiontype::delete_))
    return rows.erase(parseInt(parts(record.data, '#', size_t(key) + 1)[size_t(key)]));
  if (action != int(inven_actiontype::add) && action != int(inven_actiontype::update)) return;
  const auto row = readRow<Row<Field>>(record.data);
  const int id = parseInt(row[key]);
  if (id != 0 && (action == int(inven_actiontype::add) || rows.contains(id))) rows[id] = row;
}

// Also stores the experience before a change, for screens that count up from there.
void characterdata_inventory_Dice(const Record& record) {
  const int action = parseInt(record.key);
  if (action == int(inven_actiontype::delete_)) return inventory_Dice.erase(parseInt(record.data));
  if (action < int(inven_actiontype::add) || action > int(inven_actiontype::awake)) return;
  const auto row = readRow<Row<ST_Inventory_Dice>>(record.data);
  const int index = parseInt(row[ST_Inventory_Dice::key]);
  const std::string exp = GetInventoryDice(index, ST_Inventory_Dice::exp);
  if (action == int(inven_actiontype::update)) inventory_Dice_BeforeExp[index] = exp.empty() ? "0" : exp;
  const bool isOwned = inventory_Dice.contains(index), isAdded = action == int(inven_actiontype::add);
  if (isAdded != isOwned) inventory_Dice[index] = row;
  if (isAdded && !isOwned) notifyGain(Gain::dice, parseInt(row[ST_Inventory_Dice::id]));
}

void characterdata_inventory_Rune(const Record& record) {
  changeRow(inventory_Rune, record);
  if (isNew(record)) notifyGain(Gain::rune, parseInt(parts(record.data, '#', 1)[0]));
}

void characterdata_inventory_BigRune(const Record& record) {
  changeRow(inventory_BigRune, record);
  if (isNew(record)) notifyGain(Gain::bigRune, parseInt(parts(record.data, '#', 2)[1]));
}

void characterdata_inventory_Guardian(const Record& record) { changeRow(inventory_Guardian, record); }

void characterdata_inventory_SkinDice(const Record& record) {
  const int id = parseInt(parts(record.data, '#', 1)[0]), action = parseInt(record.key);
  const bool isOwned = inventory_SkinDice.contains(id);
  if (action == int(inven_actiontype::delete_)) return inventory_SkinDice.erase(id);
  if (action == int(inven_actiontype::update) && isOwned)
    inventory_SkinDice_BeforeExp[id] = std::to_string(readInt(GetInventorySkin(id, ST_Inventory_SkinDice::EXP)).value_or(0));
  if (action == int(inven_actiontype::update) || (action == int(inven_actiontype::add) && !isOwned))
    inventory_SkinDice[id] = readRow<Row<ST_Inventory_SkinDice>>(record.data);
  if (action == int(inven_actiontype::add)) notifyGain(Gain::skin, id);
}

void characterdata_inventory_Punitive(const Record& record) {
  const auto texts = parts(record.data, '@', 3);
  const int slot = parseInt(texts[0]);
  if (std::string* deck = inventory_Punitive.find(slot)) *deck = texts[1];
  if (std::string* ability = inventory_Punitive_SpecialAblilty.find(slot)) *ability = texts[2];
}

// Reloads the game data, then the account, which depends on it. In a battle, this can wait: the server sends the record
// again every minute.
void updatefulldata(const Record&) {
  if (ProcessButton::inBattle()) return;
  NetworkManager::SetOnReceivePacket(wire::PACKETTYPE::PT_GET_GAMEDATA, NetworkManager::SendGetUserData);
  NetworkManager::SendGetGameData();
}

void updateuserdata(const Record&) { NetworkManager::markAccountOutdated(); }

const Records records{{BT_::characterdata_int, characterdata_int},
                      {BT_::characterdata_string, characterdata_string},
                      {BT_::characterdata_inventory_Dice, characterdata_inventory_Dice},
                      {BT_::characterdata_inventory_Rune, characterdata_inventory_Rune},
                      {BT_::characterdata_inventory_BigRune, characterdata_inventory_BigRune},
                      {BT_::characterdata_inventory_Guardian, characterdata_inventory_Guardian},
                      {BT_::characterdata_inventory_SkinDice, characterdata_inventory_SkinDice},
                      {BT_::characterdata_inventory_Punitive, characterdata_inventory_Punitive},
                      {BT_::updatefulldata, updatefulldata},
                      {BT_::updateuserdata, updateuserdata}};

}  // namespace

Gains::Gains(std::initializer_list<std::pair<Gain, Handler>> all) {
  for (const auto& [gain, handler] : all) handlers().add(int(gain), handler);
}

}  // namespace GameManager
