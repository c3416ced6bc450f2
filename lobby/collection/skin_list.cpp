// The list of skins on the dice page.
#include "collection_list.h"
#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "dice_badges.h"
#include "dice_page.h"
#include "engine/format.h"
#include "skins.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_SkinDice;

namespace GameManager {
namespace {

void openPage(int skin) {
  const int wearer = ProcessButton::wearerOf(skin), key = keyOf(wearer);
  const int form = readInt(playerinfo::GetInventoryDice(key, playerinfo::ST_Inventory_Dice::id)).value_or(wearer);
  ProcessButton::SetSkinDicePage(form, key, skin);
}

std::vector<int> ordered() {
  std::vector<int> skins = sortedSkins();
  if (SelectedDicesettingSortType == tagDiceSettingSortType::SKIN_DATE_LEVELABLE)
    std::ranges::stable_partition(skins, [](int skin) { return skinProgress(skin).hasEnoughCards(); });
  return skins;
}

}  // namespace

bool isListed(int skin) {
  const auto use = cell(SkinDiceTemplate_::SkinUse, skin);
  return !use.empty() && use != "0";
}

Progress skinProgress(int skin) {
  const int level = parseInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::SKIN_LEVEL));
  const int row = GetSkinEnhanceIndex(number(SkinDiceTemplate_::SkinGrade, skin), level);
  const int cost = row > 0 ? number(SkinEnhanceTemplate_::ExpCount, row) : 0;
  const bool isLast = cost == 0 || level >= number(systemDataTemplateID_::ActMax, 3);
  return {readInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::EXP)).value_or(0),
          isLast ? std::nullopt : std::optional(cost)};
}

void drawSkin(Node card, int skin, const char* name) {
  ProcessButton::SettingSkinIcon(card.find("Character"), skin);
  card.text(name, GetSkinDiceTemplateData(skin, SkinDiceTemplate_::Name));
  showTribe(card, readInt(cell(SkinDiceTemplate_::Tribetype, skin)).value_or(0));
}

void colorSkinCard(Node card, int skin) {
  constexpr std::array grades{Color{195, 176, 245}, Color{86, 156, 255}, Color{255, 86, 232}, Color{255, 133, 0}};
  const int grade = std::clamp(number(SkinDiceTemplate_::SkinGrade, skin), 1, int(grades.size()));
  card.color("Sprite (1)", keyOf(ProcessButton::wearerOf(skin)) ? grades[size_t(grade - 1)] : Color{0, 0, 0, 160});
}

Node addSkinCard(Node list, std::string_view templateName, int skin) {
  const Node card = ProcessButton::GetPrefabsBase(templateName, list);
  drawSkin(card, skin, "Label (1)");
  colorSkinCard(card, skin);
  card.text("Label", TextManager::levelText(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::SKIN_LEVEL)));
  showProgress(card, skinProgress(skin));
  return card;
}

void UpdateDicesettingSkin() {
  const DiceLists lists;
  const auto newOnes = ProcessButton::newSkins();
  for (const int skin : ordered()) {
    if (!isListed(skin)) continue;
    const Node card = addSkinCard(lists.owned, "Dice/Dice_Collect", skin);
    card.show("SkinBorder", playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::EQUIP) == "1");
    card.show("Notice", std::ranges::count(newOnes, skin) > 0);
    ProcessButton::onClick(card, openPage, skin);
  }
  for (int skin = rows(Table::SkinDiceTemplate) - 1; skin > 0; --skin) {
    if (!isListed(skin) || playerinfo::inventory_SkinDice.contains(skin)) continue;
    const Node card = ProcessButton::GetPrefabsBase("Dice/Dice_Collect2", lists.missing);
    drawSkin(card, skin, "DiceName");
    ProcessButton::onClick(card, openPage, skin);
  }
  lists.stack();
}

}  // namespace GameManager
