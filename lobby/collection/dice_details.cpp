#include "dice_details.h"

#include "awakening.h"
#include "battle/board/character.h"
#include "core/dice_texts.h"
#include "core/game_data_lookups.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "deck_panel.h"
#include "dice_cards.h"
#include "dice_upgrade.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "hidden_cave.h"
#include "hidden_heroes.h"
#include "lobby/shell/busy.h"
#include "rental.h"
#include "skins.h"
#include "ui/back_key.h"
#include "ui/click_binding.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/rewards.h"
#include "ui/screens.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;
using TextManager::GetString;

namespace ProcessButton {
namespace {

constexpr std::array descriptions{"none", "classup", "powerup", "all"};  // in the order of upgrade_show_state

// The die that the card shows: a kind at a level.
struct Die {
  int kind, level, grade;
  bool isLast() const { return level >= number(diceTemplate_::classmax, kind); }
};

void showDescription(upgrade_show_state state) {
  for (size_t i = 0; i < descriptions.size(); ++i)
    diceMonsterInfo.show("SkillDesc/" + std::string(descriptions[i]), i == size_t(state));
}
bool isDescriptionShown(upgrade_show_state state) {
  return diceMonsterInfo.shown("SkillDesc/" + std::string(descriptions[size_t(state)]));
}

struct Stat {
  const char *title, *icon;
  std::string value, classUp, powerUp;
};

std::array<Stat, 4> statsOf(const Die& die) {
  const int damage = number(diceTemplate_::damage1 + (die.level - 1), die.kind),
            interval = number(diceTemplate_::attackspeed1 + (die.level - 1), die.kind);
  const double speed = attacksPerSecond(interval);
  Stat attack{"PB_TEXT_DICE_DAMAGE", "IconAttackPoint", std::to_string(damage)};
  Stat rate{"PB_TEXT_DICE_SPEED", "IconAttackSpeed", perSecond(speed)};
  if (!die.isLast()) {
    attack.classUp = "+" + std::to_string(std::abs(number(diceTemplate_::damage1 + die.level, die.kind) - damage));
    const int next = number(diceTemplate_::attackspeed1 + die.level, die.kind);
    if (next != interval) rate.classUp = "+" + perSecond(attacksPerSecond(next) - speed);
  }
  if (const auto damageGain = cell(diceTemplate_::damage_powerupvalue, die.kind); !damageGain.empty())
    attack.powerUp = "+" + std::string(damageGain);
  if (const int intervalReduction = readInt(cell(diceTemplate_::attackspeed_powerupvalue, die.kind)).value_or(0))
    rate.powerUp = "+" + perSecond(attacksPerSecond(interval - intervalReduction) - speed);
  return {Stat{"PB_TEXT_DICE_TYPE", "IconDiceType", gettypestringbyindex(number(diceTemplate_::type, die.kind))}, attack,
          rate, Stat{"PB_TEXT_DICE_TARGET", "IconTarget", gettargetstringbyindex(number(diceTemplate_::target, die.kind))}};
}

// Shows or hides the bubbles with gains beside the values.
void showGains(bool classUp, bool powerUp) {
  for (const Node row : diceMonsterInfo.find("StatGrid").children())
    for (const auto& [bubble, on] : {std::pair("ClassUp", classUp), std::pair("PowerUp", powerUp)})
      row.show(bubble, on && !row.textOf(std::string(bubble) + "/Label").empty());
}

void writeStats(const Die& die) {
  const Node grid = diceMonsterInfo.find("StatGrid");
  clear(grid);
  for (const Stat& stat : statsOf(die)) {
    const Node row = GetPrefabsBase("DiceSetting/DiceType_Item", grid);
    row.text("Title", GetString(stat.title));
    row.sprite("Icon", stat.icon);
    row.text("Value", stat.value);
    row.text("ClassUp/Label", stat.classUp);
    row.text("PowerUp/Label", stat.powerUp);
  }
  grid.get<Grid>()->reposition();
}

void drawTribe(int tribe) {
  diceMonsterInfo.show("Tribe/Union", tribe == 0);
  diceMonsterInfo.show("Tribe/Empire", tribe != 0);
  diceMonsterInfo.text("Tribe/Label", GetString(tribe == 0 ? "PB_TEXT_UNION" : "PB_TEXT_EMFIRE"));
  diceMonsterInfo.color("Tribe", tribe == 0 ? Color{23, 93, 255, 136} : Color{255, 6, 15, 136});
}

// Fills in what the card shows for any die, owned or not.
void describe(const Die& die) {
  const Node card = diceMonsterInfo, picture = card.find("Picture");
  card.text("Name", GetDiceTemplateData(die.kind, diceTemplate_::name));
  card.text("Desc", GetDiceTemplateData(die.kind, diceTemplate_::desc));
  card.text("Grade", std::string(getgradecolorstringbyindex(die.grade)) + getgradestringbyindex(die.grade) + "[-]");
  card.text("Dps/Label", cell(diceTemplate_::DpsLever1 + (die.level - 1), die.kind));
  for (size_t i = 0; i < descriptions.size(); ++i)
    card.text("SkillDesc/" + std::string(descriptions[i]), GetDiceSkillDesc(die.kind, die.level, upgrade_show_state(i)));
  card.text("SkillDesc/special", GetDiceSpecialSkillDesc(die.kind));
  SetDiceImage(picture.find("Character"), cell(diceTemplate_::icon, die.kind));
  GameManager::DiceFXOn(picture, die.grade, die.level);
  picture.show("CrimyFX", GameManager::isShimmering(die.kind));
  picture.show("LegendDiceBorder", die.grade == GameManager::legendary);
  picture.show("BannedBorder", die.grade == GameManager::hiddenHero);
  drawTribe(readInt(cell(diceTemplate_::tribe, die.kind)).value_or(0));
  writeStats(die);
  showDescription(upgrade_show_state::none);
}

// Holding one of two buttons shows what the next level or a power-up would add.
void previewClassUp(bool isPressed) {
  showDescription(isPressed ? upgrade_show_state::classup : upgrade_show_state::none);
  showGains(isPressed, false);
}

void previewPowerUp(bool isPressed) {
  using enum upgrade_show_state;
  const bool withClassUp = isDescriptionShown(classup) || isDescriptionShown(all);
  if (isPressed) showDescription(withClassUp ? all : powerup);
  else showDescription(withClassUp ? classup : none);
  showGains(!isPressed && withClassUp, isPressed);
}

void explainDps() {
  static Window box{Lasts::page};
  openWindow(box, "PopUp/DpsMessageBox");
}

void openAwakening(int kind, int key) {
  destroyobj(diceMonsterInfo, true);
  OnClickDiceUpgradeEffect();
  ClickDice_Awake(kind, key);
}

void open(int kind) {
  playDiceVoice(kind);
  openWindow(diceMonsterInfo, "DiceSetting/DiceMonsterInfo", OnClickDiceUpgradeEffect);
  onClick(diceMonsterInfo.find("Dps/Info"), explainDps);
  for (const char* help : {"BtnUgrade/Notice", "Buff/Btn"})
    onClick(diceMonsterInfo.find(help), ShowHelpShortPopUp, "UI_DicePoup_Critical_HelpTitle",
            "UI_DicePoup_Critical_HelpDesc");
  diceMonsterInfo.find("BtnUpgrade").get<Button>()->onPress = previewClassUp;
  diceMonsterInfo.find("BtnPowerUp").get<Button>()->onPress = previewPowerUp;
}

bool hasSkins(int kind) {
  const auto skins = cell(diceTemplate_::SkinIndex, kind);
  return !skins.empty() && skins != "0";
}

void showLevel(const Die& die, const GameManager::DiceRow& row) {
  const Node card = diceMonsterInfo;
  const auto progress = GameManager::progressOf(row);
  const bool canUpgrade = progress.hasEnoughCards() && !die.isLast(), rented = playerinfo::isRented(row);
  const std::string level = TextManager::levelText(die.level) + " · ";
  card.text("DiceNumb", level + (die.isLast() || !progress.cost
                                     ? GetString("PB_TEXT_MAXLEVEL2")
                                     : std::to_string(progress.cards) + "/" + std::to_string(*progress.cost)));
  card.fill("Gage/Bar", die.isLast() || !progress.cost ? 1 : float(progress.cards) / float(*progress.cost));
  card.show("Gage/Arrow", !canUpgrade);
  card.show("Gage/ArrowUp", canUpgrade);
  for (const char* part : {"Gage", "DiceNumb"}) card.show(part, !rented);
  card.show("PeriodHero", rented);
  if (rented) GameManager::showRental(card.find("PeriodHero/LastTime"), _collectDiceIndex);

  const Node use = card.find("BtnUse"), upgrade = card.find("BtnUgrade");
  upgrade.show(canUpgrade && !rented && (curUIState == UI_STATE::dicesetting || hiddenHeroWakeObj));
  use.place({upgrade.shown() ? -upgrade.position().x : 0, use.position().y});
  card.text("BtnUgrade/Price", formatText("{0:N0}", progress.gold));
  card.text("BtnUgrade/Critical", formatText("+{0} %", cell(criDmg_by_upgradeTemplate_::Increase_criDmg, die.level)));
  const Node nextLevel = card.find("BtnUpgrade"), powerUp = card.find("BtnPowerUp");
  nextLevel.show(!die.isLast() && !canUpgrade);
  powerUp.place({nextLevel.shown() ? -nextLevel.position().x : 0, powerUp.position().y});
  if (!canUpgrade) return;
  showDescription(upgrade_show_state::classup);  // what the player is about to buy
  showGains(true, false);
}

// Draws the card of an owned die.
void drawOwn(int key) {
  const GameManager::DiceRow& row = playerinfo::inventory_Dice[key];
  const int kind = parseInt(row[ST_Inventory_Dice::id]);
  const Die die{kind, parseInt(row[ST_Inventory_Dice::diceClass]), GameManager::gradeOf(kind)};
  const Node card = diceMonsterInfo;
  describe(die);
  GameManager::SetSkinDiceIcon(card.find("Picture/Character"), key);
  drawTribe(GameManager::GetSkinTribe(key));
  const int perLevel = readInt(cell(systemDataTemplateID_::CombatPower_LevelUp, die.grade)).value_or(0);
  card.text("CombatPower/Label", std::to_string(perLevel * die.level));
  const bool isOnDicePage = curUIState == UI_STATE::dicesetting;
  card.show("BtnUse", isOnDicePage);
  card.show("BtnSkin", isOnDicePage && !playerinfo::isRented(row));
  card.show("BtnSkin/Cover", !hasSkins(kind));
  card.show("BtnAwake", isOnDicePage && hasAwakening(kind) && row[ST_Inventory_Dice::awake] == "0");
  const int condition = readInt(row[ST_Inventory_Dice::hiddenConditionIndex]).value_or(0);
  card.show("BtnExtension", die.grade == GameManager::hiddenHero && isWoken(condition));
  onClick(card.find("BtnExtension"), OpenHiddenHeroExtension, condition);
  showLevel(die, row);
}

void openSkins(int kind) {
  if (!hasSkins(kind)) return SimpleMessageBox("UI_Diceskin_Toast_2");
  SetSkinDicePage(kind, _collectDiceIndex, 0);
}

const bool registered = onRewardTap(wire::goodsType::dice, clickgetabledice);

}  // namespace

void diceinfo_collect_usedice(int key, Node parentobj) {
  const auto* row = playerinfo::inventory_Dice.find(key);
  if (!row) return;
  DestroyCriticalEffect();
  _collectDice = parentobj;
  _collectDiceIndex = key;
  const int kind = parseInt((*row)[ST_Inventory_Dice::id]);
  open(kind);
  isUpgradeProcessing->reset();
  const Node card = diceMonsterInfo;
  card.text("BtnUse/Label", GetString(playerinfo::isInDeck(key) ? "UI_DiceBigPopUp_MonsterInformation_Move"
                                                                : "UI_DiceBigPopUp_MonsterInformation_Use"));
  card.show("BtnUse/Tutorial", isDiceLesson());
  if (isDiceLesson()) BackKeyManager::ignore(card.find("BtnClose"));
  onClick(card.find("BtnUse"), choicedice_collect_usedice, key);
  onSilentClick(card.find("BtnUgrade"), [key] { LevelUpgrade(key); });
  onClick(card.find("BtnAwake"), openAwakening, kind, key);
  onClick(card.find("BtnSkin"), openSkins, kind);
  drawOwn(key);
}

void clickgetabledice(int kind) {
  open(kind);
  const Node card = diceMonsterInfo;
  for (const char* part : {"BtnAwake", "BtnSkin", "BtnUse", "DiceNumb", "BtnUgrade", "Gage", "CombatPower"})
    card.show(part, false);
  describe({kind, 1, GameManager::gradeOf(kind)});
  card.show("Buff");
  card.text("Buff/Name", card.textOf("Name"));
  card.text("Name", GetString("UI_DiceBigPopUp_MonsterInformation_title"));
  card.text("Buff/Label", formatText("+{0} %", cell(criDmg_by_upgradeTemplate_::Increase_criDmg, 1)));
  card.show("BtnAwake2", hasAwakening(kind));
  onClick(card.find("BtnAwake2"), openAwakening, kind);
}

void DiceInfoPopupUpdate(int key) {
  if (!diceMonsterInfo || !playerinfo::inventory_Dice.contains(key)) return;
  _collectDiceIndex = key;
  drawOwn(key);
}

}  // namespace ProcessButton
