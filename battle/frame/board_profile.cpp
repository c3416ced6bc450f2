#include "battle/frame/board_profile.h"

#include "battle/frame/battle_frame.h"
#include "core/castle.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/rune_bonus.h"
#include "core/skin_data.h"
#include "engine/format.h"

using namespace GameDataManager;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using playerinfo::Data_string, playerinfo::ST_characterdata_string;
using playerinfo::ST_Inventory_Dice;

namespace {

constexpr std::array colours{&player::RedRune, &player::YellowRune, &player::BlueRune};

// Returns the groups of one rune plane, in the order of `colours`.
std::vector<std::string_view> groupsOf(std::string_view planes, int plane) {
  const auto groups = split(split(planes, '&').at(size_t(plane - 1)), '*');
  if (groups.size() < colours.size()) throw std::runtime_error("a rune plane lacks a colour: " + std::string(planes));
  return groups;
}

wire::SetUp::Runes bonusOf(std::string_view group) {
  wire::SetUp::Runes bonus;
  ProcessButton::SetRunePlaneBonusStat_Type(group, bonus.attack, bonus.critical, bonus.speed);
  return bonus;
}

void addBigRune(wire::RuneBuffs& buffs, std::string_view key) {
  using Field = playerinfo::ST_Inventory_BigRune;
  if (const auto* rune = playerinfo::inventory_BigRune.find(readInt(key).value_or(0)))
    wire::addBuffs(buffs, tables(), parseInt((*rune)[Field::id]), parseInt((*rune)[Field::level]));
}

}  // namespace

BoardProfile BoardProfile::ofAccount() {
  BoardProfile mine;
  mine.nickname = Data_string[ST_characterdata_string::nickname];
  mine.trophy = std::to_string(Data_int[ST_characterdata_int::trophy]);
  mine.grade = int(Data_int[ST_characterdata_int::grade]);
  const auto power = split(Data_string[ST_characterdata_string::CombatPower], '#')[0];
  if (!power.empty()) mine.combatPower = power;
  mine.winRate = playerinfo::GetPlayerWinRate();
  mine.criticalDamage = std::to_string(playerinfo::GetTotalCriticalDamage());
  const auto castle = Data_int[ST_characterdata_int::selectedCastleType];
  mine.castle = std::to_string(castle);
  mine.castleLevel = std::to_string(ProcessButton::castleLevel(int(castle)));

  for (size_t slot = 0; slot < mine.dice.size(); ++slot) {
    const int key = playerinfo::deckDie(int(slot));
    mine.dice[slot] = {parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)),
                       parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass))};
  }
  mine.skins = ProcessButton::GetUserSkinDiceData();
  mine.skinTotals = {ProcessButton::GetSkinDiceAllStatInBattle()};

  const auto groups =
      groupsOf(Data_string[ST_characterdata_string::runePlaneData], int(Data_int[ST_characterdata_int::CurrentRunePlane]));
  for (size_t i = 0; i < colours.size(); ++i) {
    mine.runes[i] = bonusOf(groups[i]);
    mine.skills[i] = ProcessButton::getRuneSpecialSkillAddDamagePercent(groups[i]);
    addBigRune(mine.bigRunes, split(groups[i], '#')[0]);
  }
  mine.masteries = Data_string[ST_characterdata_string::MasteryData];
  return mine;
}

BoardProfile BoardProfile::ofComputer(std::string_view record) {
  wire::ComputerPlayer computer;
  if (!record::readWhole(split(record, '^'), computer))
    throw std::runtime_error("an opponent lacks fields: " + std::string(record));
  BoardProfile other;
  other.userid = computer.id;
  other.nickname = computer.nickname;
  other.grade = computer.grade;
  other.trophy = computer.trophy;
  other.castle = computer.castle;
  other.criticalDamage = computer.criticalDamage;
  for (size_t slot = 0; slot < other.dice.size(); ++slot) {
    const auto& [kind, diceClass, skin] = computer.dice[slot];
    other.dice[slot] = {kind, diceClass};
    other.skins[slot] = skin;
  }
  const auto groups = groupsOf(computer.runePlanes, computer.runePlane);
  std::ranges::transform(groups, other.runes.begin(), bonusOf);
  other.skills = computer.skills;
  other.combatPower = computer.combatPower;
  other.winRate = playerinfo::AIWinRate(computer.won, computer.lost);
  other.bigRunes = computer.bigRunes;
  other.castleLevel = computer.castleLevel;
  other.masteries = computer.masteries;
  std::copy_n(computer.skinTotals.begin(), std::min(computer.skinTotals.size(), other.skinTotals.size()),
              other.skinTotals.begin());
  return other;
}

BoardProfile BoardProfile::ofPeer(std::string_view list) {
  BoardProfile peer;
  if (!record::readWhole(split(list, '|'), peer.peerFields()))
    throw std::runtime_error("a set-up lacks items: " + std::string(list));
  return peer;
}

void BoardProfile::setUpDeck(player& side) const {
  for (size_t slot = 0; slot < dice.size(); ++slot)
    side.setDeck(int(slot), dice[slot].kind, dice[slot].diceClass, skins[slot]);
}

void BoardProfile::applyBonuses(player& side) const {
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
  for (size_t i = 0; i < colours.size(); ++i)
    side.*colours[i] = {runes[i].attack, runes[i].critical, runes[i].speed, skills[i]};
  side.CheckBigRuneBuffList(bigRunes);
  side.MasteryData_Normal = {};
  side.MasteryData_Special = {};
  GameManager::SetPlayerMasteryBuff(masteries, side);
}
