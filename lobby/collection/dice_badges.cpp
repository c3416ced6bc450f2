#include "dice_badges.h"

#include "core/playerinfo.h"
#include "core/util.h"
#include "dice_cards.h"
#include "dice_page.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "net/central_manager.h"
#include "net/handlers/inventory.h"
#include "ui/loaders.h"

namespace ProcessButton {
namespace {

constexpr const char *diceList = "isDiceList", *skinList = "isSkinList";
PerLogin<bool> isDiceSeen, isSkinSeen;

std::vector<int> readList(const char* name) {
  std::vector<int> numbers;
  const std::string list = preferences::getText(name + FileManager::id);
  for (const auto number : split(list, '#'))
    if (!number.empty()) numbers.push_back(parseInt(number));
  return numbers;
}

void addTo(const char* name, int number) {
  if (std::ranges::count(readList(name), number)) return;
  preferences::set(name + FileManager::id, preferences::getText(name + FileManager::id) + std::to_string(number) + "#");
}

void drawDot(bool on) {
  if (const Node menu = uiRoot().findOptional("base/DiceLobbyMenu")) menu.show("BtnDice/NweNotice", on);
}

bool isTabMarked() {
  const Node tabs = GameManager::dicePage().findOptional("DiceInfomation/TapGrid");
  return std::ranges::any_of(tabs.children(), [](Node tab) { return tab.shown("Notice"); });
}

void DiceReddotFirstAdd(int kind) {
  addTo(diceList, kind);
  GameManager::SetDicesettingReddot(GameManager::tagDiceSetting::TAB_ALL, true);
}

void SkinReddotFirstAdd(int skin) {
  addTo(skinList, skin);
  GameManager::SetDicesettingReddot(GameManager::tagDiceSetting::TAB_SKIN, true);
}

const GameManager::Gains gains{{GameManager::Gain::dice, DiceReddotFirstAdd}, {GameManager::Gain::skin, SkinReddotFirstAdd}};

}  // namespace

std::vector<int> newDice() { return readList(diceList); }
std::vector<int> newSkins() { return readList(skinList); }

void DiceReddotUpdateNew() {
  using enum GameManager::tagDiceSetting;
  if (isDiceSeen && GameManager::SelectedDicesettingTab == TAB_ALL) preferences::remove(diceList + FileManager::id);
  if (isSkinSeen && GameManager::SelectedDicesettingTab == TAB_SKIN) preferences::remove(skinList + FileManager::id);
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
  return int(std::ranges::count_if(playerinfo::inventory_Dice,
                                   [](const auto& entry) { return GameManager::progressOf(entry.second).enough(); }));
}

void DiceReddotUpdate() {
  GameManager::session->isDotStale = false;
  drawDot(!newDice().empty() || GetLevelUpDiceCount() > 0 || isTabMarked());
}
void OnClickDiceUpdateReddot() { drawDot(!newDice().empty() || GetLevelUpDiceCount() > 1); }

}  // namespace ProcessButton
