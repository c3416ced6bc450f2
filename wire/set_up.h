// The things that a player brings to a battle: dice, runes, skins and so on.
#pragma once
#include "runes.h"

namespace wire {

struct DiceSkin {  // the skin that a die wears, and what all skins of its kind add
  int index = 0, level = 1, attack = 0, attackPer = 0, speedPer = 0;
  auto fields() { return std::tie(index, level, attack, attackPer, speedPer); }
};
using DeckSkins = record::List<std::array<DiceSkin, 5>, '#', '_'>;

// Sent to both machines of a live battle, fields joined by |.
struct SetUp {
  struct Die {
    int kind = 0, diceClass = 1;
    auto fields() { return std::tie(kind, diceClass); }
  };
  struct Runes {  // of one colour, in hundredths of a percent
    int attack = 0, critical = 0, speed = 0;
    auto fields() { return std::tie(attack, critical, speed); }
  };
  std::array<Die, 5> dice;
  std::string criticalDamage = "0";
  std::array<Runes, 3> runes;  // red, yellow, blue
  std::string nickname, trophy, room;
  int grade = 0;
  std::string castle = "0";
  RuneBuffs bigRunes;
  DeckSkins skins;
  std::string combatPower = "0";
  std::array<float, 3> skills{};  // what the runes of each colour add to special skills, in percent
  std::string castleLevel = "0", winRate;
  record::List<std::array<int, 8>, '_'> skinTotals{};  // of all skins that the player owns
  std::string masteries;

  auto fields() {  // as the game sends them to the battle server
    return std::tie(dice, criticalDamage, runes, nickname, trophy, room, grade, castle, bigRunes, skins, combatPower, skills,
                    castleLevel, winRate, skinTotals, masteries);
  }
  auto peerFields() {  // as the battle server passes them on, after the player's name, trophies and castle
    return std::tie(grade, criticalDamage, dice, runes, bigRunes, skins, combatPower, skills, castleLevel, winRate,
                    skinTotals, masteries);
  }
};

// An opponent or partner that the computer plays: fields joined by ^.
struct ComputerPlayer {
  struct Die {
    int kind = 0, diceClass = 1;
    DiceSkin skin;
    auto fields() { return std::tie(kind, diceClass, skin); }
  };
  std::string id, nickname;
  int grade = 0;
  std::string trophy, castle, criticalDamage;
  std::array<Die, 5> dice;
  std::string runePlanes;  // as in accounts
  int runePlane = 1;       // the plane in use
  DeckSkins skins;         // the same as in `dice`
  std::string combatPower;
  int won = 0, lost = 0;
  RuneBuffs bigRunes;
  std::array<float, 3> skills{};
  std::string castleLevel, masteries;
  record::List<std::vector<int>, '#'> skinTotals{{0}};

  auto fields() {
    return std::tie(id, nickname, grade, trophy, castle, criticalDamage, dice, runePlanes, runePlane, skins, combatPower,
                    won, lost, bigRunes, skills, castleLevel, masteries, skinTotals);
  }
};

}  // namespace wire
