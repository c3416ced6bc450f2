#include "dice_badges.h"

#include "awakening.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "dice_cards.h"
#include "dice_page.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "lobby/shell/lobby.h"
#include "mastery.h"
#include "net/handlers/inventory.h"
#include "skins.h"
#include "ui/loaders.h"

namespace ProcessButton {
namespace {

constexpr const char *diceList = "isDiceList", *skinList = "isSkinList";
PerLogin<bool> isDiceSeen, isSkinSeen;

std::vector<int> readList(const char* name) {
  std::vector<int> numbers;
  const std::string list = preferences::getText(FileManager::perAccount(name));
  for (const auto number : split(list, '#'))
    if (!number.empty()) numbers.push_back(parseInt(number));
  return numbers;
}

void addToList(const char* name, int number) {
  if (std::ranges::count(readList(name), number)) return;
  const std::string key = FileManager::perAccount(name);
  preferences::set(key, preferences::getText(key) + std::to_string(number) + "#");
}

void drawDot(bool on) {
  if (const Node menu = uiRoot().findOptional("base/DiceLobbyMenu")) menu.show("BtnDice/NweNotice", on);
}

void markStale(const GameManager::Record&) { isDiceDotStale = true; }
const GameManager::Records records{{wire::BT_::characterdata_int, markStale},  // more stones may allow an awakening
                                   {wire::BT_::characterdata_inventory_Dice, markStale},
                                   {wire::BT_::characterdata_inventory_SkinDice, markStale}};

bool canUpgradeAnySkin() {
  return std::ranges::any_of(playerinfo::inventory_SkinDice, [](const auto& entry) {
    return GameManager::isListed(entry.first) && GameManager::skinProgress(entry.first).hasEnoughCards();
  });
}

// Marks the starter dice as new when a player sees the lobby for the first time.
void SetRedDotInit(Node) {
  constexpr int firstVisit = 2, starterDice = 5;
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex] != firstVisit) return;
  for (int kind = 1; kind <= starterDice; ++kind) addToList(diceList, kind);
}
const LobbyPage firstDice{UI_STATE::lobby, {.opened = SetRedDotInit}};

const GameManager::Gains gains{{GameManager::Gain::dice, [](int kind) { addToList(diceList, kind); }},
                               {GameManager::Gain::skin, [](int skin) { addToList(skinList, skin); }}};

}  // namespace

std::vector<int> newDice() { return readList(diceList); }
std::vector<int> newSkins() { return readList(skinList); }

void DiceReddotUpdateNew() {
  using enum GameManager::tagDiceSetting;
  if (isDiceSeen && GameManager::SelectedDicesettingTab == TAB_ALL) preferences::remove(FileManager::perAccount(diceList));
  if (isSkinSeen && GameManager::SelectedDicesettingTab == TAB_SKIN) preferences::remove(FileManager::perAccount(skinList));
}

void SetDiceReddotUpdateNewFlag(bool isSeen) {
  if (isDiceSeen) DiceReddotUpdateNew();
  isDiceSeen = isSeen;
}

void SetSkinReddotUpdateNewFlag(bool isSeen) {
  if (isSkinSeen) DiceReddotUpdateNew();
  isSkinSeen = isSeen;
}

int GetLevelUpDiceCount() {
  return int(std::ranges::count_if(
      playerinfo::inventory_Dice, [](const auto& entry) { return GameManager::progressOf(entry.second).hasEnoughCards(); }));
}

void DiceReddotUpdate() {
  isDiceDotStale = false;
  using enum GameManager::tagDiceSetting;
  const bool dice = !newDice().empty() || GetLevelUpDiceCount() > 0,
             awakenings =
                 std::ranges::any_of(playerinfo::inventory_Dice, [](const auto& entry) { return canAwaken(entry.first); }),
             skins = !newSkins().empty() || canUpgradeAnySkin();
  for (const auto& [tab, on] : {std::pair(TAB_ALL, dice), std::pair(TAB_AWAKE, awakenings), std::pair(TAB_SKIN, skins)})
    GameManager::SetDicesettingReddot(tab, on);
  drawDot(dice || awakenings || skins || masteryPointsLeft() > 0);
}
void OnClickDiceUpdateReddot() { drawDot(!newDice().empty() || GetLevelUpDiceCount() > 1); }

}  // namespace ProcessButton
