// The signed-in player's account, as the server last sent it. Screens and battles only read it: messages from the server
// change it.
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

// The player's items by their keys.
inline Inventory<ST_Inventory_Dice> inventory_Dice;
inline Inventory<ST_Inventory_BigRune> inventory_BigRune;
inline Inventory<ST_Inventory_Rune> inventory_Rune;
inline Inventory<ST_Inventory_GuardianInfo> inventory_Guardian;
inline Inventory<ST_Inventory_SkinDice> inventory_SkinDice;
inline OrderedMap<int, std::string> inventory_Punitive;  // by deck slot, 0 to 2: a wire::SavedDeck
inline OrderedMap<int, std::string> inventory_Punitive_SpecialAblilty;
inline OrderedMap<int, std::string> inventory_Dice_BeforeExp;  // the experience of each item before its last change
inline OrderedMap<int, std::string> inventory_SkinDice_BeforeExp;

// These return a field of an item, or an empty text if the player doesn't own it.
std::string GetInventoryDice(int index, ST_Inventory_Dice field);
std::string GetInventoryDiceByid(int kind, ST_Inventory_Dice field);  // prefers an owned die to a rented one
bool isRented(const Row<ST_Inventory_Dice>& die);
bool isOfKind(int currentKind, int kind);  // true if they are equal, or the player has awakened `kind` to `currentKind`
std::string GetInventorySkin(int index, ST_Inventory_SkinDice field);

// The deck has pages 1 to 3, each with places 0 to 4. A place holds the key of an owned die.
int currentDeckPage();
int deckDie(int place, int page = currentDeckPage());
bool isInDeck(int key);  // on the current page

int GetTotalCriticalDamage();                        // of all dice together, in percent
std::string AIWinRate(int winCount, int loseCount);  // in whole percent
// The trophies at which the player's class and the next class begin. In the last class, both numbers are equal.
struct ClassProgress {
  int64_t from = 0, to = 0;
  float share() const {
    const int64_t trophies = Data_int[ST_characterdata_int::trophy];
    return to > from ? std::clamp(float(trophies - from) / float(to - from), 0.f, 1.f) : 1;
  }
};
ClassProgress classProgress();
int64_t combatPower();  // the current value; the account's highCombatPower is the highest so far
int maxCoopTickets();   // per day, including those for the VIP level

std::string GetPlayerWinRate();
bool IsTutorialPlay(int tutorialIndex);  // true if the player still has to play this step
int64_t GetUserGoodsInfo(int goodsId);   // how much of these goods the player has

// Returns the number of mastery points that the player has spent on one node.
int GetMasteryPointUseCount(int line, int node);

void reset();  // clears everything, as when nobody is signed in

}  // namespace playerinfo
