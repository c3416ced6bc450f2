// The list of skins on the dice page.
#include "collection_list.h"
#include "core/game_data_lookups.h"
#include "dice_badges.h"
#include "dice_cards.h"
#include "dice_page.h"
#include "engine/format.h"
#include "lobby/shell/click_binding.h"
#include "lobby/shell/message_box.h"
#include "skin_data.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;
using playerinfo::ST_Inventory_SkinDice;

namespace GameManager {
namespace {

bool isListed(int skin) {
  const auto use = cell(SkinDiceTemplate_::SkinUse, skin);
  return !use.empty() && use != "0";
}

int wearerOf(int skin) { return readInt(split(cell(SkinDiceTemplate_::LinkHeroId, skin), '#')[0]).value_or(0); }

// The player's die of that kind, awakened or not; 0: none.
int keyOf(int kind) {
  for (const auto& [key, die] : playerinfo::inventory_Dice) {
    const int origin = readInt(die[ST_Inventory_Dice::awake]).value_or(0);
    if ((origin > 0 ? origin : parseInt(die[ST_Inventory_Dice::id])) == kind) return key;
  }
  return 0;
}

Progress skinProgress(int skin) {
  const int level = parseInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::SKIN_LEVEL));
  const int row = GetSkinEnhanceIndex(number(SkinDiceTemplate_::SkinGrade, skin), level);
  const int cost = row > 0 ? number(SkinEnhanceTemplate_::ExpCount, row) : 0;
  return {readInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::EXP)).value_or(0), cost > 0 ? std::optional(cost) : std::nullopt};
}

Color groundOf(int skin) {
  if (keyOf(wearerOf(skin)) == 0) return {0, 0, 0, 160};
  const int grade = number(SkinDiceTemplate_::SkinGrade, skin);
  return grade == 2 ? Color{86, 156, 255} : grade == 3 ? Color{255, 86, 232} : grade > 3 ? Color{255, 133, 0} : Color{195, 176, 245};
}

void drawSkin(Node card, int skin, const char* name) {
  ProcessButton::SettingSkinIcon(card.find("Character"), skin);
  card.text(name, GetSkinDiceTemplateData(skin, SkinDiceTemplate_::NameKey));
  showTribe(card, readInt(cell(SkinDiceTemplate_::Tribetype, skin)).value_or(0));
}

void openSkin(int) { ProcessButton::SimpleMessageBox("PB_TEXT_NOTYETOPEN", "", "", true); }

std::vector<int> ordered() {
  std::vector<int> skins = sortedSkins();
  if (SelectedDicesettingSortType == tagDiceSettingSortType::SKIN_DATE_LEVELABLE)
    std::ranges::stable_partition(skins, [](int skin) { return skinProgress(skin).enough(); });
  return skins;
}

}  // namespace

void UpdateDicesettingSkin() {
  const DiceLists lists;
  const auto newOnes = ProcessButton::newSkins();
  bool somethingToDo = false;
  for (const int skin : ordered()) {
    if (!isListed(skin)) continue;
    const Node card = instantiate("Dice/Dice_Collect", lists.owned);
    drawSkin(card, skin, "Label (1)");
    card.text("Label", "Lv " + playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::SKIN_LEVEL));
    card.color("Sprite (1)", groundOf(skin));
    card.show("SkinBorder", playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::EQUIP) == "1");
    showProgress(card, skinProgress(skin));
    const bool isNew = std::ranges::count(newOnes, skin) > 0;
    card.show("Notice", isNew);
    somethingToDo |= isNew || skinProgress(skin).enough();
    ProcessButton::AddOnClickEvent(card, openSkin, skin);
  }
  for (int skin = rows(Table::SkinDiceTemplate) - 1; skin > 0; --skin) {
    if (!isListed(skin) || playerinfo::inventory_SkinDice.contains(skin)) continue;
    const Node card = instantiate("Dice/Dice_Collect2", lists.missing);
    drawSkin(card, skin, "DiceName");
    ProcessButton::AddOnClickEvent(card, openSkin, skin);
  }
  lists.stack();
  SetDicesettingReddot(tagDiceSetting::TAB_SKIN, somethingToDo);
}

}  // namespace GameManager
