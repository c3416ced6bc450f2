#include "battle/frame/board_profile.h"

#include "battle/frame/battle_frame.h"
#include "core/castle.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/rune_bonus.h"
#include "core/skin_data.h"
#include "engine/format.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using playerinfo::ST_Inventory_Dice;

namespace {

constexpr std::array colours{&player::RedRune, &player::YellowRune, &player::BlueRune};

int64_t account(ST_characterdata_int field) { return playerinfo::Data_int[field]; }
const std::string& account(ST_characterdata_string field) { return playerinfo::Data_string[field]; }

// The groups of one of the planes, in the order of colours.
std::vector<std::string_view> groupsOf(std::string_view planes, int plane) {
  const auto groups = split(split(planes, '&').at(size_t(plane - 1)), '*');
  if (groups.size() < colours.size()) throw std::runtime_error("a rune plane lacks a colour: " + std::string(planes));
  return groups;
}

player::RuneBonus bonusOf(std::string_view group) {
  player::RuneBonus bonus;
  ProcessButton::SetRunePlaneBonusStat_Type(group, bonus.AtkBonus, bonus.CriDmgBonus, bonus.AtkSpdBonus);
  return bonus;
}

// What the big rune of a group adds: three buffs, each as strong as its level.
void addBigRune(std::string& buffs, std::string_view key) {
  using Field = playerinfo::ST_Inventory_BigRune;
  const auto* rune = key.empty() || key == "0" ? nullptr : playerinfo::inventory_BigRune.find(parseInt(key));
  if (!rune) return;
  for (const auto column : {BigRuneTemplate_::BuffType1, BigRuneTemplate_::BuffType2, BigRuneTemplate_::BuffType3})
    addItem(buffs, '#', formatText("{0}_{1}", cell(column, parseInt((*rune)[Field::id])), (*rune)[Field::level]));
}

DiceSkin readSkin(std::string_view text) {
  const auto values = split(text, '_');
  if (values.size() < 2 || values[0] == "0") return {};
  const auto value = [&](size_t i) { return parseInt(values.at(i)); };
  return {value(0), value(1), value(2), value(3), value(4)};
}

void readSkins(std::string_view text, std::array<BoardProfile::Die, 5>& deck) {
  const auto skins = split(text, '#');
  for (size_t slot = 0; slot < deck.size(); ++slot) deck[slot].skin = readSkin(skins.at(slot));
}

}  // namespace

BoardProfile BoardProfile::ofAccount() {
  BoardProfile mine;
  mine.nickname = account(ST_characterdata_string::nickname);
  mine.trophy = std::to_string(account(ST_characterdata_int::trophy));
  mine.grade = int(account(ST_characterdata_int::grade));
  const auto power = split(account(ST_characterdata_string::CombatPower), '#')[0];
  if (!power.empty()) mine.combatPower = power;
  mine.winRate = playerinfo::GetPlayerWinRate();
  mine.criticalDamage = std::to_string(playerinfo::GetTotalCriticalDamage());
  const auto castle = account(ST_characterdata_int::selectedCastleType);
  mine.castle = std::to_string(castle);
  mine.castleLevel = std::to_string(ProcessButton::castleLevel(int(castle)));

  for (size_t slot = 0; slot < mine.deck.size(); ++slot) {
    const int key = playerinfo::deckDie(int(slot));
    mine.deck[slot].kind = parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id));
    mine.deck[slot].diceClass = parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass));
  }
  readSkins(ProcessButton::GetUserSkinDiceData(), mine.deck);
  mine.skinTotals = ProcessButton::GetSkinDiceAllStatInBattle();

  const auto groups =
      groupsOf(account(ST_characterdata_string::runePlaneData), int(account(ST_characterdata_int::CurrentRunePlane)));
  for (size_t i = 0; i < colours.size(); ++i) {
    mine.runes[i] = bonusOf(groups[i]);
    mine.runes[i].SpecialSkillper = ProcessButton::getRuneSpecialSkillAddDamagePercent(groups[i]);
    addBigRune(mine.bigRunes, split(groups[i], '#')[0]);
  }
  mine.masteries = account(ST_characterdata_string::MasteryData);
  return mine;
}

BoardProfile BoardProfile::ofComputer(std::string_view record) {
  const auto fields = split(record, '^');
  if (fields.size() < 54) throw std::runtime_error("an opponent lacks fields: " + std::string(record));
  const auto number = [&](size_t i) { return parseInt(fields[i]); };
  BoardProfile other;
  other.userid = fields[0];
  other.nickname = fields[1];
  other.grade = number(2);
  other.trophy = fields[3];
  other.castle = fields[4];
  other.criticalDamage = fields[5];
  for (size_t slot = 0, i = 6; slot < other.deck.size(); ++slot, i += 7)
    other.deck[slot] = {
        number(i), number(i + 1), {number(i + 2), number(i + 3), number(i + 4), number(i + 5), number(i + 6)}};
  const auto groups = groupsOf(fields[41], number(42));
  for (size_t i = 0; i < colours.size(); ++i) {
    other.runes[i] = bonusOf(groups[i]);
    other.runes[i].SpecialSkillper = parseFloat(fields[48 + i]);
  }
  other.combatPower = fields[44];
  other.winRate = playerinfo::AIWinRate(number(45), number(46));
  other.bigRunes = fields[47];
  other.castleLevel = fields[51];
  other.masteries = fields[52];
  if (const auto totals = split(fields[53], '#'); totals.size() >= 6)
    for (size_t i = 0; i < 6; ++i) other.skinTotals[i] = parseInt(totals[i]);
  return other;
}

BoardProfile BoardProfile::ofPeer(std::string_view list) {
  const auto items = split(list, '|');
  if (items.size() < 31) throw std::runtime_error("a set-up lacks items: " + std::string(list));
  const auto number = [&](size_t i) { return parseInt(items[i]); };
  BoardProfile peer;
  peer.grade = number(0);
  peer.criticalDamage = items[1];
  for (size_t slot = 0; slot < peer.deck.size(); ++slot) peer.deck[slot] = {number(2 * slot + 2), number(2 * slot + 3), {}};
  for (size_t i = 0; i < colours.size(); ++i)
    peer.runes[i] = {number(3 * i + 12), number(3 * i + 13), number(3 * i + 14), parseFloat(items[24 + i])};
  peer.bigRunes = items[21];
  readSkins(items[22], peer.deck);
  peer.combatPower = items[23];
  peer.castleLevel = items[27];
  peer.winRate = items[28];
  if (const auto totals = split(items[29], '_'); totals.size() == peer.skinTotals.size())
    for (size_t i = 0; i < totals.size(); ++i) peer.skinTotals[i] = parseInt(totals[i]);
  peer.masteries = items[30];
  return peer;
}

std::string BoardProfile::setUp(std::string_view roomData, std::string_view peer) const {
  std::string text;
  const auto add = [&](const TextValue& value) { addItem(text, '|', value); };
  for (const Die& die : deck) {
    add(die.kind);
    add(die.diceClass);
  }
  add(criticalDamage);
  for (const auto& rune : runes)
    for (const int bonus : {rune.AtkBonus, rune.CriDmgBonus, rune.AtkSpdBonus}) add(bonus);
  for (const TextValue& value : {TextValue(nickname), TextValue(trophy), TextValue(roomData), TextValue(grade),
                                 TextValue(castle), TextValue(bigRunes)})
    add(value);
  add(ProcessButton::GetUserSkinDiceData());
  add(peer.empty() ? std::string_view(combatPower) : peer);
  for (const auto& rune : runes) add(rune.SpecialSkillper);
  add(castleLevel);
  add(winRate);
  add(join(skinTotals, '_'));
  add(masteries);
  return text;
}

void BoardProfile::layDeck(player& side) const {
  for (size_t slot = 0; slot < deck.size(); ++slot)
    side.setDeck(int(slot), deck[slot].kind, deck[slot].diceClass, deck[slot].skin);
}

void BoardProfile::giveBonuses(player& side) const {
  side.nickname = nickname;
  side.trophy = trophy;
  side.grade = grade;
  side.castle = castle;
  side.castle_LV = castleLevel;
  side.initcastleBuff();
  side.totalCriticalDamage = criticalDamage;
  side.combatPower = combatPower;
  side.winRate = winRate;
  side.spawnCount = side.CombineCount = side.PowerUpCount = 0;
  side.SkinStatValue = skinTotals;
  for (size_t i = 0; i < colours.size(); ++i) side.*colours[i] = runes[i];
  side.bigRuneBuffDatas.clear();
  for (const auto entry : split(bigRunes, '#')) {
    const auto parts = split(entry, '_');
    if (parts.size() > 1 && !parts[0].empty() && parts[0] != "0")
      side.bigRuneBuffDatas.push_back({parseInt(parts[0]), parseInt(parts[1])});
  }
  side.CheckBigRuneBuffList();
  side.MasteryData_Normal = {};
  side.MasteryData_Special = {};
  GameManager::SetPlayerMasteryBuff(masteries, side);
}
