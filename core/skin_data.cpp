#include "skin_data.h"

#include "core/game_data.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "wire/skins.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;
using playerinfo::ST_Inventory_SkinDice;

namespace ProcessButton {
namespace {

std::optional<int> levelOf(int skin) {  // none if the player doesn't own the skin
  const auto* row = playerinfo::inventory_SkinDice.find(skin);
  return row ? std::optional(readInt((*row)[ST_Inventory_SkinDice::SKIN_LEVEL]).value_or(0)) : std::nullopt;
}

void draw(Node node, std::string_view atlas, std::string_view name) {
  if (const auto sprite = node.get<Sprite>()) sprite->setSprite(atlas, name);
}

}  // namespace

void AddSkinDiceAllStat(SkinStats& stats, const SkinRow& skin) {
  wire::addSkin(stats, tables(), parseInt(skin[ST_Inventory_SkinDice::ID]),
                parseInt(skin[ST_Inventory_SkinDice::SKIN_LEVEL]));
}

void AddLevelUpAllStat(SkinStats& stats, const SkinRow& skin) {
  wire::addSkinLevel(stats, tables(), parseInt(skin[ST_Inventory_SkinDice::ID]),
                     parseInt(skin[ST_Inventory_SkinDice::SKIN_LEVEL]) + 1);
}

int wearerOf(int skin) { return readInt(split(cell(SkinDiceTemplate_::LinkHeroId, skin), '#')[0]).value_or(0); }

std::string GetSkinDiceImage(int skinIndex) {
  const std::string_view icon = cell(SkinDiceTemplate_::Icon, skinIndex);
  const int kind = wearerOf(skinIndex);
  const bool hasForms = kind == 25 || kind == 44 || kind == 48;
  return std::string(hasForms ? split(icon, '#')[0] : icon);
}

void SetDiceImage(Node sprite, std::string_view name) { draw(sprite, "UIDice", name); }
void SetSkinImage(Node sprite, std::string_view name) { draw(sprite, "UIDiceSkin", name); }
void SettingSkinIcon(Node sprite, int skinIndex) { SetSkinImage(sprite, GetSkinDiceImage(skinIndex)); }
void showDie(Node sprite, int kind, int skin) {
  if (skin < 1) SetDiceImage(sprite, cell(diceTemplate_::icon, kind));
  else SettingSkinIcon(sprite, skin);
}

int tribeOf(int kind, int skin) {
  return readInt(skin < 1 ? cell(diceTemplate_::tribe, kind) : cell(SkinDiceTemplate_::Tribetype, skin)).value_or(0);
}

std::string GetCurrentDeckSkinDatas(std::string_view split, std::string_view split2) {
  std::string text;
  for (int slot = 0; slot < 5; ++slot) {
    const int key = playerinfo::deckDie(slot);
    text += playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id);
    text += split;
    text += playerinfo::GetInventoryDice(key, ST_Inventory_Dice::equipSkinId);
    text += split2;
  }
  return text;
}

std::array<int, 3> GetSkinDiceBattleStat(int diceIndex) { return wire::skinsOfKind(tables(), diceIndex, levelOf); }

SkinStats GetSkinDiceAllStatInBattle() {
  SkinStats stats{};
  for (const auto& [key, row] : playerinfo::inventory_SkinDice)
    if (key != 0) AddSkinDiceAllStat(stats, row);
  return stats;
}

wire::DeckSkins GetUserSkinDiceData() {
  wire::DeckSkins skins;
  for (int slot = 0; slot < int(skins.size()); ++slot) {
    const int key = playerinfo::deckDie(slot);
    const int skin = readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::equipSkinId)).value_or(0);
    const auto level = levelOf(skin);
    if (!level) continue;
    const auto stats = GetSkinDiceBattleStat(parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)));
    skins[size_t(slot)] = {skin, *level, stats[0], stats[1], stats[2]};
  }
  return skins;
}

}  // namespace ProcessButton

namespace GameManager {

namespace {

int kindOf(int diceIndex) { return readInt(playerinfo::GetInventoryDice(diceIndex, ST_Inventory_Dice::id)).value_or(0); }

int skinOf(int diceIndex) {
  const int skin = readInt(playerinfo::GetInventoryDice(diceIndex, ST_Inventory_Dice::equipSkinId)).value_or(0);
  return playerinfo::inventory_SkinDice.contains(skin) ? skin : 0;
}

}  // namespace

void SetSkinDiceIcon(Node sprite, int diceIndex) {
  if (const int kind = kindOf(diceIndex)) ProcessButton::showDie(sprite, kind, skinOf(diceIndex));
}

int GetSkinTribe(int diceIndex) { return ProcessButton::tribeOf(kindOf(diceIndex), skinOf(diceIndex)); }

}  // namespace GameManager
