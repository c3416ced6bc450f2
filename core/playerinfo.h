// The signed-in player's account: what the server told of it last. Every screen and battle reads it; only answers of
// the server write it.
#pragma once
#include "fields.h"
#include "wire/account.h"

namespace playerinfo {

using wire::goodsType;
using wire::ST_characterdata_int;
using wire::ST_characterdata_string;
using wire::ST_Inventory_BigRune;
using wire::ST_Inventory_Dice;
using wire::ST_Inventory_GuardianInfo;
using wire::ST_Inventory_Rune;
using wire::ST_Inventory_SkinDice;

// clang-format off
enum class CombatPowerType {
  CombatPowerAll, Damage, LevelUp, Critical, RuneGrade, BigRune, RuneAttack, SkinCombatPower,
  CastleLevelUp, temp2, temp3, temp4, temp5, temp6, temp7, max,
};
// clang-format on

enum class DiceGrade { none, Normal, Rare, Epic, Legend, Awake, Hidden, Max };

enum class castleBuff { buff_attack, specialskill_damage, specialskill_add };

enum class inven_actiontype { add = 1, update, delete_, awake };

template <class Field>
using Row = Fields<Field, std::string>;
template <class Field>
using Inventory = OrderedMap<int, Row<Field>>;

inline Fields<ST_characterdata_int, int64_t> Data_int;
inline Fields<ST_characterdata_string, std::string> Data_string;

// By their key.
inline Inventory<ST_Inventory_Dice> inventory_Dice;
inline Inventory<ST_Inventory_BigRune> inventory_BigRune;
inline Inventory<ST_Inventory_Rune> inventory_Rune;
inline Inventory<ST_Inventory_GuardianInfo> inventory_Guardian;
inline Inventory<ST_Inventory_SkinDice> inventory_SkinDice;
inline OrderedMap<int, std::string> inventory_Punitive;  // by deck slot, 0 to 2: a wire::SavedDeck
inline OrderedMap<int, std::string> inventory_Punitive_SpecialAblilty;
inline OrderedMap<int, std::string> inventory_Dice_BeforeExp;  // as it was before the last answer that changed it
inline OrderedMap<int, std::string> inventory_SkinDice_BeforeExp;

// Fields of the inventories; empty when there is no such row.
std::string GetInventoryDice(int index, ST_Inventory_Dice field);
std::string GetInventoryDiceByid(int kind, ST_Inventory_Dice field);  // of that kind: the own die before a rented one
bool isRented(const Row<ST_Inventory_Dice>& die);
bool isOfKind(int die, int kind);  // or was, before it awakened; of the player's own kinds
std::string GetInventorySkin(int index, ST_Inventory_SkinDice field);

// The deck has three pages, from 1 on, with five places each, from 0 on: keys of owned dice.
int currentDeckPage();
int deckDie(int place, int page = currentDeckPage());
bool isInDeck(int key);  // of the current page

int GetTotalCriticalDamage();                        // of all dice together, in percent
std::string AIWinRate(int winCount, int loseCount);  // in whole percent
// The way to the player's next class, in trophies. In the last class it ends where it begins.
struct ClassWay {
  int64_t from = 0, to = 0;
  float share() const {
    const int64_t trophies = Data_int[ST_characterdata_int::trophy];
    return to > from ? std::clamp(float(trophies - from) / float(to - from), 0.f, 1.f) : 1;
  }
};
ClassWay classWay();
int64_t combatPower();  // as it is now; highCombatPower is the best so far
int mostCoopTickets();  // of a day, with those of the VIP level

std::string GetPlayerWinRate();
bool IsTutorialPlay(int tutorialIndex);  // is that step still to be played?
int64_t GetUserGoodsInfo(int goodsId);   // how much of these goods the player has

// Of the mastery points spent, those in one node.
int GetMasteryPointUseCount(int line, int node);

void reset();  // nobody is signed in

}  // namespace playerinfo
