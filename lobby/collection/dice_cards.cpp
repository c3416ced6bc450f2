#include "dice_cards.h"

#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "dice_details.h"
#include "dice_page.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "hidden_heroes.h"
#include "rental.h"
#include "ui/click_binding.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;

namespace GameManager {
namespace {

constexpr std::string_view cardNamePrefix = "Die";

Node list(const char* section) { return dicePage().find("DiceInfomation/Scroll/Grid/" + std::string(section) + "/Grid"); }

}  // namespace

DiceLists::DiceLists() : owned(list("CurrentDice")), missing(list("GetableDice")), hidden(list("BannedDice")) {
  for (const Node grid : {owned, missing, hidden}) clear(grid);
}

void DiceLists::stack() const {
  float top = 0;
  for (const Node grid : {owned, missing, hidden}) {
    const int count = grid.childCount();
    const auto layout = grid.get<Grid>();
    const Node section = grid.parent();
    section.show(count > 0);
    if (count == 0) continue;
    layout->reposition();
    section.place({section.position().x, top});
    top += grid.position().y - layout->cell.y * float((count - 1) / layout->perLine + 1);
  }
}

int gradeOf(int kind) { return readInt(cell(diceTemplate_::grade, kind)).value_or(0); }

int keyOf(int kind) {
  for (const auto& [key, die] : playerinfo::inventory_Dice) {
    const int origin = readInt(die[ST_Inventory_Dice::awake]).value_or(0);
    if ((origin > 0 ? origin : parseInt(die[ST_Inventory_Dice::id])) == kind && !playerinfo::isRented(die)) return key;
  }
  return 0;
}

Progress progressOf(const DiceRow& die) {
  const int grade = gradeOf(parseInt(die[ST_Inventory_Dice::id]));
  const int row = GetUpgradeCostTemplateIndex(grade, readInt(die[ST_Inventory_Dice::diceClass]).value_or(0));
  return {readInt(die[ST_Inventory_Dice::exp]).value_or(0), readInt(cell(upgradeCostTemplate_::UpgradeDiceCost, row)),
          readInt(cell(upgradeCostTemplate_::UpgradeGoldCost, row)).value_or(0)};
}

void showProgress(Node card, const Progress& progress) {
  const bool canUpgrade = progress.hasEnoughCards();
  card.text("NeedPiece", progress.cost ? std::to_string(progress.cards) + "/" + std::to_string(*progress.cost)
                                       : TextManager::GetString("PB_TEXT_MAXLEVEL2"));
  card.fill("Gage/Bar", progress.cost ? float(progress.cards) / float(*progress.cost) : 1);
  for (const char* part : {"Arrow", "Gage"}) card.show(part, !canUpgrade);
  for (const char* part : {"ArrowUp", "UpgradeGage", "UpgradePossibleFX"}) card.show(part, canUpgrade);
}

bool isAvailable(const DiceRow& hero) {
  const int condition = readInt(hero[ST_Inventory_Dice::hiddenConditionIndex]).value_or(-1);
  return ProcessButton::isWoken(condition) || ProcessButton::battlesLeft(condition) > 0;
}

void showTribe(Node card, int tribe) {
  card.show("IconHuman", tribe == 0);
  card.show("IconUnHuman", tribe != 0);
  if (card.findOptional("Sprite (1)"))
    card.color("Sprite (1)", tribe == 0 ? Color{23, 93, 255, 136} : Color{255, 6, 15, 136});
}

void drawFace(Node place, int key, const DiceRow& die) {
  const int kind = parseInt(die[ST_Inventory_Dice::id]), grade = gradeOf(kind), tribe = GetSkinTribe(key);
  const Node picture = place.find("Character");
  SetSkinDiceIcon(picture, key);
  for (const auto& [part, on] :
       {std::pair("IconHuman", tribe == 0), std::pair("IconUnHuman", tribe != 0), std::pair("CrimyFX", isShimmering(kind)),
        std::pair("LegendDiceBorder", grade == legendary)})
    place.findOptional(part).show(on);
  DiceFXOn(place, grade, parseInt(die[ST_Inventory_Dice::diceClass]));
}

Node addDieCard(Node list, int key, const DiceRow& die) {
  const int kind = parseInt(die[ST_Inventory_Dice::id]);
  const Node card = ProcessButton::GetPrefabsBase("Dice/Dice_Collect", list);
  card.rename(std::string(cardNamePrefix) + std::to_string(key));
  if (key == ProcessButton::_collectDiceIndex) ProcessButton::_collectDice = card;
  ProcessButton::onClick(card, ProcessButton::diceinfo_collect_usedice, key, card);
  drawFace(card, key, die);
  card.show("BannedBorder", gradeOf(kind) == hiddenHero);
  card.text("Label", TextManager::levelText(die[ST_Inventory_Dice::diceClass]));
  card.text("Label (1)", GetDiceTemplateData(kind, diceTemplate_::name));
  showTribe(card, GetSkinTribe(key));
  showProgress(card, progressOf(die));
  if (!playerinfo::isRented(die)) return card;
  for (const char* part : {"Arrow", "ArrowUp", "Gage", "UpgradeGage", "UpgradePossibleFX", "NeedPiece"})
    card.show(part, false);
  card.show("PeriodHero");
  showRental(card.find("PeriodHero/LastTime"), key);
  return card;
}

Node addMissingCard(Node list, int kind) {
  const int grade = gradeOf(kind);
  const Node card = ProcessButton::GetPrefabsBase("Dice/Dice_Collect2", list);
  ProcessButton::SetDiceImage(card.find("Character"), cell(diceTemplate_::icon, kind));
  card.text("DiceName", GetDiceTemplateData(kind, diceTemplate_::name));
  showTribe(card, readInt(cell(diceTemplate_::tribe, kind)).value_or(0));
  card.show("LegendDiceBorder", grade == legendary);
  card.show("BannedBorder", grade == hiddenHero);
  return card;
}

}  // namespace GameManager
