// Two players for a battle without a server: the owner of the account, and an opponent in the server's format.
#pragma once
#include "core/playerinfo.h"
#include "core/rune_bonus.h"
#include "core/signed_in.h"
#include "engine/format.h"

struct Fighter {
  std::array<int, 5> dice{1, 2, 3, 4, 5}, classes{1, 1, 1, 1, 1};
  int castle = 0;      // type of the castle; 1 is the great hall
  int critical = 150;  // damage of critical hits, in percent
  std::string runes = "0#0#0#0#0#0*0#0#0#0#0#0*0#0#0#0#0#0";
};

inline void makeAccount(const Fighter& owner = {}) {
  using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
  playerinfo::reset();
  FileManager::id = "me";
  for (int i = 0; i < 5; ++i) {
    const int key = i + 1;
    auto& row = playerinfo::inventory_Dice[key];
    row[playerinfo::ST_Inventory_Dice::id] = std::to_string(owner.dice[size_t(i)]);
    row[playerinfo::ST_Inventory_Dice::diceClass] = std::to_string(owner.classes[size_t(i)]);
    row[playerinfo::ST_Inventory_Dice::criticalDamage] = i ? "0" : std::to_string(owner.critical - 100);
    playerinfo::Data_int[10 + i] = key;
  }
  for (const auto one :
       {ST_characterdata_int::grade, ST_characterdata_int::currentSelectDeckPage, ST_characterdata_int::CurrentRunePlane,
        ST_characterdata_int::castleLv, ST_characterdata_int::greatHallLv, ST_characterdata_int::curguidequestindex})
    playerinfo::Data_int[one] = 1;
  playerinfo::Data_int[ST_characterdata_int::selectedCastleType] = owner.castle;
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 20;
  playerinfo::Data_int[ST_characterdata_int::PvPCount] = 9;
  playerinfo::Data_string[ST_characterdata_string::runePlaneData] = owner.runes;
  playerinfo::Data_string[ST_characterdata_string::nickname] = "Me";
  playerinfo::Data_string[ST_characterdata_string::trophyreward] = "0#0";
}

inline std::string opponent(const Fighter& other = {}) {
  std::string text = "ai1^Ember^1^100^" + std::to_string(other.castle) + "^" + std::to_string(other.critical) + "^";
  for (size_t i = 0; i < 5; ++i)
    text += std::to_string(other.dice[i]) + "^" + std::to_string(other.classes[i]) + "^0^1^0^0^0^";
  std::string skills;  // the runes' bonuses to skills
  for (const auto colour : split(other.runes, '*'))
    skills += formatText("^{0}", ProcessButton::getRuneSpecialSkillAddDamagePercent(colour));
  return text + other.runes + "^1^^100^7^3^" + skills + "^1^####^0";
}
