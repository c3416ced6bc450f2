#include "battle_dice_card.h"

#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "core/castle.h"
#include "core/dice_texts.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/text_lookups.h"
#include "engine/format.h"
#include "ui/loaders.h"
#include "ui/screens.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using TextManager::GetString;

namespace GameManager {
namespace {

using Values = std::array<std::string, 5>;  // damage and the four skill values, as in the die's text

struct Bonus {  // in percent
  float attack = 0, speed = 0, critical = 0;
};

Values valuesOf(const Character& die) {
  Values values;
  values[0] = std::to_string(die.GetValue(Character::DiceValueType::damage));
  for (int i = 0; i < 4; ++i) {
    const bool isPause = i == 1 && laysFields(die.kind());  // a pause that gets shorter with each power-up
    values[size_t(i + 1)] = ProcessButton::GetDiceValueString(
        ProcessButton::skillType(die.id, i), isPause ? die.subInterval() : die.GetValue(Character::DiceValueType(i + 1)));
    if (values[size_t(i + 1)] == "0") values[size_t(i + 1)].clear();
  }
  return values;
}

void writeTexts(Node card, const Character& die) {
  using enum systemDataTemplateID_;
  const Values v = valuesOf(die);
  std::string name = GetDiceTemplateData(die.id, diceTemplate_::name);
  std::string text = formatText(GetDiceTemplateData(die.id, diceTemplate_::skill_desc), v[0], v[1], v[2], v[3], v[4]);
  if (isHadver(die.kind()) && die.transformState == 2) {
    name = GetString(cell(HadverSpecialLightSword, 4));
    text = formatText(GetString(cell(HadverSpecialLightSword, 5)), float(number(HadverSpecialLightSword, 2)) / 1000,
                      cell(HadverSpecialLightSword, 3), 50, v[2]);
  }
  card.text("BgDiceName/Name", name);
  const int grade = number(diceTemplate_::grade, die.id);
  card.text("BgDiceName/Rare", std::string(getgradecolorstringbyindex(grade)) + getgradestringbyindex(grade) + "[-]");
  card.text("StatGrid/Type/Label", gettypestringbyindex(number(diceTemplate_::type, die.id)));
  card.text("StatGrid/Target/Label", gettargetstringbyindex(number(diceTemplate_::target, die.id)));
  card.text("DiceLevel/Level", TextManager::levelText(die.diceClass));
  card.text("DiceType/SkillDesc/SkillDesc", text);
  card.text("DiceType/SkillDesc/SpecialSkillDesc", ProcessButton::GetDiceSpecialSkillDesc(die.id));
  BattleManager::instance->SetDiceIcon(card.find("IconDice"), die.id, die.skin.index);
}

// Writes the bonuses of the field rune below the die. Returns its RuneImage, or 0.
int writeRune(Node card, const Character& die, Bonus& rune) {
  int type = 0;
  const std::string colour = die.GetfieldRuneStat(rune.attack, rune.speed, rune.critical, type);
  card.show("BgStat", type == 0);
  card.show("BgStat2", type != 0);
  if (type == 0) return type;
  for (const auto& [row, value] :
       {std::pair("Attack", rune.attack), std::pair("AttackSpeed", rune.speed), std::pair("Critical", rune.critical)})
    card.text("BgStat2/Grid/" + std::string(row) + "/Label", colour + formatText("+{0:0.#}%[-]", value));
  constexpr std::array icons{"RedRune", "BlueRune", "YellowRune"};  // as BattleManager::RuneImage
  for (size_t i = 0; i < icons.size(); ++i) card.show("BgStat2/" + std::string(icons[i]), int(i) == type - 1);
  return type;
}

// Adds the bonuses of castle and skins. Outside battles, the attack bonus is the one that holds in a duel's last waves.
void addCastleAndSkins(Bonus& bonus, const Character& die, Ref<player> side) {
  const int tribe = ProcessButton::tribeOf(die.id, die.skin.index);
  const bool inBattle = side && ProcessButton::inBattle();
  const auto skins = inBattle ? side->SkinStatValue : ProcessButton::GetSkinDiceAllStatInBattle();
  const size_t first = size_t(tribe == 0 ? ProcessButton::SkinDiceBuffType::CASTLE_ATTACK
                                         : ProcessButton::SkinDiceBuffType::GREATHALL_ATTACK);
  bonus.speed += float(skins[first + 1]) / 100;
  if (inBattle) return;  // damageBonus() already includes them
  bonus.attack += float(skins[first]) / 100;
  const int castle = int(playerinfo::Data_int[ST_characterdata_int::selectedCastleType]);
  if (tribe == castle)
    bonus.attack += float(number(systemDataTemplateID_::caslteAttackDefault, castle + 1) +
                          ProcessButton::addCastleBuff(std::to_string(castle), ProcessButton::castleLevel(castle))) /
                    100;
}

void writeStats(Node card, const Character& die) {
  const auto side = die.side();
  Bonus bonus;
  // Colour tags: without a rune, then by the rune's colour.
  constexpr std::array colourTags{"[1D7C45]", "[BE2144]", "[1770CF]", "[A8640A]"};
  const std::string colour = colourTags[size_t(writeRune(card, die, bonus))];
  bonus.attack = float(die.damageBonus()) / 100;
  const int superBonus = die.isSuper() ? die.GetValue(Character::DiceValueType::skill2) : 0;
  bonus.speed += float(die.buff_attackspeed + die.buff_siroAtkSpd + die.skin.speedPer + superBonus) / 100;
  if (side) bonus.speed += float(side->MasteryData_Normal[size_t(MasteryNormalType_::AtkSpd)]) / 100;
  bonus.critical = float(die.criticalBonus()) / 100;
  addCastleAndSkins(bonus, die, side);

  const float damage = float(die.GetValue(Character::DiceValueType::damage) + die.skinDamage());
  const float catFactor =
      side && isSiro(die.kind())
          ? float(die.GetValue(Character::DiceValueType::skill1)) / 10000 * float(side->Siro_ComboCount) + 1
          : 1;
  const int interval = die.getattackspeed();
  const float perSecond = interval < 1 ? 0 : 1000 / float(interval);
  const auto row = [&](const std::string& name, const std::string& value, const std::string& bonusLabel, float more) {
    const std::string path = "StatGrid/" + name + "/";
    card.text(path + "Label", value);
    card.text(path + bonusLabel, colour + formatText("(+{0:0.#}%)[-]", more));
    card.show(path + bonusLabel, more > 0);
    card.show(path + "IconRune", more <= 0);
  };
  const float attack = std::ceil(catFactor * (bonus.attack / 100 + 1) * damage);
  row("Attack", toText(attack, "0"), "RuneAttack", bonus.attack * catFactor);
  row("AttackSpeed", toText(perSecond, "0.##") + GetString("PB_TEXT_ATTACKSPEEDPER"), "RuneAttackSpeed", bonus.speed);
  const float critical = float(number(systemDataTemplateID_::DefaultCharacterCriticalRate, 1)) / 100 + bonus.critical;
  row("Critical", formatText("{0:0.#}%", critical), "RuneAttack", bonus.critical);
  card.text("StatGrid/DPS/Label", toText(perSecond * attack, "N0"));
}

Node placeOf(const Character& die) {
  const bool totalWar = BattleManager::instance->battle_type == BattleManager::battletype::randomtotalwar;
  const auto side = die.side();
  if (!side || (die.isme && !totalWar)) return ProcessButton::uiRoot().find("base");
  return side->screenPart().find(die.isme ? "PlayerStatGrid" : "EnemyStatGrid");
}

Routine open(std::string templateName, Ref<Character> die, float delay, Node parent, bool showBack) {
  if (delay > 0) co_await Seconds(delay);
  if (DetialPopup || !die) co_return;
  const Node card = DetialPopup = ProcessButton::GetPrefabsBase(templateName, parent ? parent : placeOf(*die));
  card.show("Back", showBack);
  writeTexts(card, *die);
  writeStats(card, *die);
}

}  // namespace

RoutineRef OpenDiceInfoPopup(std::string_view templateName, Character& die, float delay, Node parent, bool showBack) {
  return die.start(open(std::string(templateName), &die, delay, parent, showBack));
}

void closeDiceInfo() {
  if (DetialPopup) ProcessButton::destroyobj(DetialPopup, true);
}

}  // namespace GameManager
