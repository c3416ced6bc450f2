#include "playerinfo.h"

#include "engine/format.h"
#include "engine/state.h"
#include "game_data.h"

namespace playerinfo {
namespace {

const bool resets = (onReset(Lifetime::login, reset), true);

template <class Rows, class Name>
std::string fieldOf(const Rows& rows, int key, Name field) {
  const auto* row = rows.find(key);
  return row ? (*row)[field] : "";
}

}  // namespace

void reset() {
  Data_int = {};
  Data_string = {};
  inventory_Dice.clear();
  inventory_BigRune.clear();
  inventory_Rune.clear();
  inventory_Guardian.clear();
  inventory_SkinDice.clear();
  inventory_Punitive.clear();
  inventory_Punitive_SpecialAblilty.clear();
  inventory_Dice_BeforeExp.clear();
  inventory_SkinDice_BeforeExp.clear();
}

std::string GetInventoryDice(int index, ST_Inventory_Dice field) { return fieldOf(inventory_Dice, index, field); }
std::string GetInventorySkin(int index, ST_Inventory_SkinDice field) { return fieldOf(inventory_SkinDice, index, field); }

int currentDeckPage() { return std::max(int(Data_int[ST_characterdata_int::currentSelectDeckPage]), 1); }
int deckDie(int place, int page) { return int(Data_int[5 * page + 5 + place]); }

bool isInDeck(int key) {
  for (int place = 0; place < 5; ++place)
    if (deckDie(place) == key) return true;
  return false;
}

std::string GetInventoryDiceByid(int kind, ST_Inventory_Dice field) {
  const std::string id = std::to_string(kind);
  std::string value;
  for (const auto& [key, die] : inventory_Dice) {
    if (die[ST_Inventory_Dice::id] != id) continue;
    if (!isRented(die)) return die[field];
    value = die[field];
  }
  return value;
}

bool isRented(const Row<ST_Inventory_Dice>& die) {
  const std::string& end = die[ST_Inventory_Dice::period];
  return !end.empty() && end != "0";
}

bool isOfKind(int currentKind, int kind) {
  return kind > 0 &&
         (currentKind == kind || GetInventoryDiceByid(currentKind, ST_Inventory_Dice::awake) == std::to_string(kind));
}

int GetTotalCriticalDamage() {
  int sum = 100;
  for (const auto& [key, row] : inventory_Dice) sum += readInt(row[ST_Inventory_Dice::criticalDamage]).value_or(0);
  return sum;
}

std::string AIWinRate(int winCount, int loseCount) {
  const int games = winCount + loseCount;
  if (games == 0) return "0";
  if (games < winCount) return "100";
  return formatText("{0:N0}", float(winCount) / float(games) * 100);
}

std::string GetPlayerWinRate() {
  return AIWinRate(int(Data_int[ST_characterdata_int::wincount]), int(Data_int[ST_characterdata_int::losecount]));
}

ClassProgress classProgress() {
  const auto trophies = [](int64_t grade) {
    return grade < 1 ? 0 : GameDataManager::number(GameDataManager::UserClassDataTemplate_::NeedNextTrophy, int(grade));
  };
  const int64_t grade = Data_int[ST_characterdata_int::grade];
  return {trophies(grade - 1), trophies(grade)};
}

int64_t combatPower() { return readLong(split(Data_string[ST_characterdata_string::CombatPower], '#')[0]).value_or(0); }

int maxCoopTickets() {
  const int vip = int(Data_int[ST_characterdata_int::vip]);
  const int more = vip > 0 ? GameDataManager::number(GameDataManager::vip_::BenefitValue2, vip) : 0;
  return int(Data_int[ST_characterdata_int::coop_enter_Max]) + more;
}

bool IsTutorialPlay(int tutorialIndex) {
  if (tutorialIndex < 0 || tutorialIndex > 13) return false;
  const auto steps = split(Data_string[ST_characterdata_string::TutorialProcessData], '#');
  return size_t(tutorialIndex) < steps.size() && steps[size_t(tutorialIndex)] == "0";
}

int64_t GetUserGoodsInfo(int goodsId) {
  using GameDataManager::GoodsInfoTemplate_;
  const auto place = GameDataManager::cell(GoodsInfoTemplate_::linkintdata, goodsId);
  return place.empty() ? 0 : Data_int[parseInt(place)];
}

int GetMasteryPointUseCount(int line, int node) {
  const auto lines = split(Data_string[ST_characterdata_string::MasteryData], '#');
  if (line < 0 || size_t(line) >= lines.size()) return 0;
  return int(std::ranges::count(split(lines[size_t(line)], '&'), std::string_view(std::to_string(node))));
}

}  // namespace playerinfo
