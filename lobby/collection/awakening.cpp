// Dice of a high level awaken to a stronger form.
#include "collection_list.h"
#include "core/game_data_lookups.h"
#include "dice_cards.h"
#include "dice_page.h"
#include "engine/format.h"
#include "lobby/shell/click_binding.h"
#include "lobby/shell/message_box.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;

namespace GameManager {
namespace {

int awakeningOf(int kind) { return readInt(cell(diceTemplate_::Awake, kind)).value_or(0); }   // its row; 0: it has none
int kindOf(int key) { return parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)); }
bool isAwake(int key) { return readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::awake)).value_or(0) > 0; }

bool isReady(int key) {
  const int row = awakeningOf(kindOf(key));
  return row > 0 && !isAwake(key) &&
         parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass)) >= number(systemDataTemplateID_::possibleAwakenLv, 1) &&
         playerinfo::Data_int[ST_characterdata_int::awakenMeterial] >= number(AwakeHeroTemplate_::CostValue, row);
}

// Awakened dice stand at one end of the list; what is ready stands first when it is asked for.
std::vector<int> ordered() {
  std::vector<int> dice = sortedDice();
  if (SelectedDicesettingSortType == tagDiceSettingSortType::AWAKE_USE) {
    std::ranges::stable_partition(dice, [](int key) { return isAwake(key) == isDescending; });
    return dice;
  }
  const auto rest = std::ranges::stable_partition(dice, isReady);
  std::ranges::reverse(std::ranges::stable_partition(rest, std::not_fn(isAwake)));
  return dice;
}

void notYet(int) { ProcessButton::SimpleMessageBox("PB_TEXT_NOTYETOPEN", "", "", true); }

}  // namespace

void UpdateDicesettingAwake() {
  const DiceLists lists;
  std::set<int> known;
  bool anyReady = false;
  for (const int key : ordered()) {
    const int kind = kindOf(key);
    if (awakeningOf(kind) == 0 && gradeOf(kind) != awakened) continue;
    addDieCard(lists.owned, key, playerinfo::inventory_Dice[key]).show("RedDot", isReady(key));
    anyReady |= isReady(key);
    known.insert(kind);
    if (isAwake(key)) known.insert(parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::awake)));   // what it was before
  }
  for (int row = 1; row < rows(Table::AwakeHeroTemplate); ++row) {
    const auto origin = readInt(cell(AwakeHeroTemplate_::OriginIndex, row));
    if (!origin) break;
    if (known.contains(*origin) || awakeningOf(*origin) == 0) continue;
    ProcessButton::AddOnClickEvent(addMissingCard(lists.missing, *origin), notYet, *origin);
  }
  lists.stack();
  SetDicesettingReddot(tagDiceSetting::TAB_AWAKE, anyReady);
}

}  // namespace GameManager
