#include "awakening.h"

#include "collection_list.h"
#include "core/dice_texts.h"
#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "core/util.h"
#include "dice_cards.h"
#include "dice_page.h"
#include "engine/format.h"
#include "net/reactions.h"
#include "ui/click_binding.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;

namespace GameManager {
namespace {

int awakeningOf(int kind) { return readInt(cell(diceTemplate_::Awake, kind)).value_or(0); }  // row of its awakening; 0: none
int kindOf(int key) { return parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)); }
bool isAwake(int key) { return readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::awake)).value_or(0) > 0; }

// Returns the player's dice. One order puts all awakened dice at one end, the other one puts dice that can awaken first.
std::vector<int> ordered() {
  std::vector<int> dice = sortedDice();
  if (SelectedDicesettingSortType == tagDiceSettingSortType::AWAKE_USE) {
    std::ranges::stable_partition(dice, [](int key) { return isAwake(key) == isDescending; });
    return dice;
  }
  const auto rest = std::ranges::stable_partition(dice, ProcessButton::canAwaken);
  std::ranges::reverse(std::ranges::stable_partition(rest, std::not_fn(isAwake)));
  return dice;
}

}  // namespace

void UpdateDicesettingAwake() {
  const DiceLists lists;
  std::set<int> known;
  for (const int key : ordered()) {
    const int kind = kindOf(key);
    if (awakeningOf(kind) == 0 && gradeOf(kind) != awakened) continue;
    addDieCard(lists.owned, key, playerinfo::inventory_Dice[key]).show("RedDot", ProcessButton::canAwaken(key));
    known.insert(kind);
    if (isAwake(key))
      known.insert(parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::awake)));  // the kind it was before
  }
  for (int row = 1; row < rows(Table::AwakeHeroTemplate); ++row) {
    const auto origin = readInt(cell(AwakeHeroTemplate_::OriginIndex, row));
    if (!origin) break;
    if (known.contains(*origin) || awakeningOf(*origin) == 0) continue;
    ProcessButton::onClick(addMissingCard(lists.missing, *origin), ProcessButton::ClickDice_Awake, *origin);
  }
  lists.stack();
}

}  // namespace GameManager

namespace ProcessButton {
namespace {

constexpr Color lackingColor{0xEE, 0x3A, 0x52}, betterColor{0x1D, 0x7C, 0x45};

void drawForm(std::string_view icon, std::string_view stats, int kind, int level) {
  const Node picture = diceHeroAwake.find(icon), values = diceHeroAwake.find(stats);
  SetDiceImage(picture.find("Character"), cell(diceTemplate_::icon, kind));
  picture.text("HeroName", GetDiceTemplateData(kind, diceTemplate_::name));
  values.text("Level", TextManager::levelText(level));
  values.text("Attack", cell(diceTemplate_::damage1 + (level - 1), kind));
  values.text("AttackSpeed", perSecond(attacksPerSecond(number(diceTemplate_::attackspeed1 + (level - 1), kind))));
}

void requestAwakening(int key) {
  const int row = GameManager::awakeningOf(GameManager::kindOf(key)),
            minLevel = number(systemDataTemplateID_::possibleAwakenLv, 1);
  if (parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass)) < minLevel)
    return SimpleMessageBox("UI_POSSIBLEAWAKEN", "", std::to_string(minLevel));
  if (playerinfo::GetUserGoodsInfo(number(AwakeHeroTemplate_::CostType, row)) < number(AwakeHeroTemplate_::CostValue, row))
    return SimpleMessageBox("PB_TEXT_WARINGAWAKE");
  sendtotalpacket(Totalpacket_type::AwakeDice, key, row);
}

void AwakeDicePopup(const std::vector<std::string_view>& values) {
  destroyobj(diceHeroAwake, true);
  const int row = parseInt(values[0]);
  static Window popup{Lasts::page};
  openWindow(popup, "PopUp/AwakeDice", {}, {"button"});
  popup.text("Class", TextManager::levelText(values.at(1)));
  const int kind = number(AwakeHeroTemplate_::TargetIndex, row);
  SetDiceImage(popup.find("Dice"), cell(diceTemplate_::icon, kind));
  popup.text("Name", GetDiceTemplateData(kind, diceTemplate_::name));
}

const GameManager::Reactions reactions{{wire::ReactionType::AwakeDice, AwakeDicePopup}};

}  // namespace

bool hasAwakening(int kind) { return GameManager::awakeningOf(kind) > 0; }

bool canAwaken(int key) {
  const int row = GameManager::awakeningOf(GameManager::kindOf(key));
  return row > 0 && !GameManager::isAwake(key) &&
         parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass)) >=
             number(systemDataTemplateID_::possibleAwakenLv, 1) &&
         playerinfo::Data_int[ST_characterdata_int::awakenMeterial] >= number(AwakeHeroTemplate_::CostValue, row);
}

void ClickDice_Awake(int kind, int key) {
  constexpr int levelIfMissing = 9;
  const int row = GameManager::awakeningOf(kind), target = number(AwakeHeroTemplate_::TargetIndex, row);
  const int level = key ? parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::diceClass)) : levelIfMissing;
  openWindow(diceHeroAwake, "DiceAwake/DiceHeroAwake");
  drawForm("IconDiceBefore", "DiceStat/BeforeGrid", kind, level);
  drawForm("IconDiceAfter", "DiceStat/AfterGrid", target, level);
  const auto gain = [=](diceTemplate_ first) {
    return number(first + (level - 1), target) - number(first + (level - 1), kind);
  };
  if (gain(diceTemplate_::damage1) > 0) diceHeroAwake.color("DiceStat/AfterGrid/Attack", betterColor);
  if (gain(diceTemplate_::damage1) < 0)
    diceHeroAwake.text("SkilExplainText", TextManager::GetString("UI_DiceHeroAwake_Weaker"));
  if (gain(diceTemplate_::attackspeed1) < 0) diceHeroAwake.color("DiceStat/AfterGrid/AttackSpeed", betterColor);
  GameManager::DiceFXOn(diceHeroAwake.find("IconDiceAfter"), GameManager::gradeOf(target), level);
  diceHeroAwake.text("SkillDesc_none", GetDiceSkillDesc(target, level, upgrade_show_state::none, true));
  diceHeroAwake.text("SpecialSkillDesc", GetDiceSpecialSkillDesc(target, true));

  const int goods = number(AwakeHeroTemplate_::CostType, row);
  const int64_t owned = playerinfo::GetUserGoodsInfo(goods), cost = number(AwakeHeroTemplate_::CostValue, row);
  const bool hasMinLevel = level >= number(systemDataTemplateID_::possibleAwakenLv, 1);
  const Node button = diceHeroAwake.find("BtnArousal");
  button.show(key != 0);
  button.sprite("Sprite", cell(GoodsInfoTemplate_::icon, goods));
  button.text("Price", Util::ToPrice(owned) + "/" + Util::ToPrice(cost));
  button.show("ButtonFX", hasMinLevel && owned >= cost);
  if (owned < cost) button.color("Price", lackingColor);
  if (!hasMinLevel)
    for (const char* label : {"DiceStat/BeforeGrid/Level", "DiceStat/AfterGrid/Level"})
      diceHeroAwake.color(label, lackingColor);
  onClick(button, requestAwakening, key);
}

}  // namespace ProcessButton
