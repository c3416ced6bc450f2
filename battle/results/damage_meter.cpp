#include "battle/results/damage_meter.h"

#include "battle/board/character.h"
#include "core/game_data.h"
#include "core/text_lookups.h"
#include "core/util.h"
#include "engine/button.h"
#include "engine/format.h"
#include "engine/touch.h"
#include "ui/click_binding.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"
#include "ui/windows.h"

using namespace GameDataManager;

namespace {

int64_t normalDamageOf(const Character& die) {
  return saturatedSum(std::span(die.totalDamage).first(Character::redRunes));  // all sources but runes
}
int64_t totalDamageOf(const Character& die) { return saturatedSum(die.totalDamage); }

std::string line(const char* key, int64_t value) {
  return formatText(TextManager::GetString(key), ProcessButton::LongToSI(value, 2));
}

// Shows at the end of a bar which sources its damage comes from.
void showSources(Node bar, bool runes, const Character& die) {
  const Node note = ProcessButton::GetPrefabsBase("PopUp/DamageMeter_Item", bar);
  const Rect touched = bar.get<TouchArea>()->box();
  note.place({touched.x + touched.w, 0});
  const Node text = note.find(runes ? "RuneDamage" : "NormalDamage");
  text.show();
  text.text("Desc", runes ? line("DamageMetterMiniPopup_R_rune", die.totalDamage[Character::redRunes]) + "\n" +
                                line("DamageMetterMiniPopup_B_rune", die.totalDamage[Character::blueRunes]) + "\n" +
                                line("DamageMetterMiniPopup_Y_rune", die.totalDamage[Character::yellowRunes])
                          : line("DamageMetterMiniPopup_N", die.totalDamage[Character::normalHits]) + "\n" +
                                line("DamageMetterMiniPopup_Cri", die.totalDamage[Character::criticalHits]));
  ProcessButton::onClick(note.find("Back"), ProcessButton::destroyobj, note);
}

void setBar(Node gauge, const char* name, float share, bool runes, Ref<Character> die) {
  const Node bar = gauge.find(name);
  bar.fill("", share);
  const auto area = bar.get<TouchArea>();
  const Rect whole = area->box();
  area->size = {whole.w * share, whole.h};  // only the filled part: the other bar lies behind
  area->middle.x = whole.x + area->size.x / 2;
  ProcessButton::onClick(bar, [bar, runes, die] {
    if (die) showSources(bar, runes, *die);
  });
}

void show(const player& side, Node part, int64_t maxTotal) {
  const Node detail = part.find("DetailInfo/UserInfo");
  detail.text("id", side.nickname);
  detail.sprite("Class", Util::medalOf(side.grade));
  for (int slot = 0; slot < 5; ++slot) {
    const auto die = side.deck_character[size_t(slot)];
    if (!die) continue;
    const Node icon = part.find("Dicegrid").child(slot), gauge = detail.find("Guage").child(slot);
    for (const Node picture : {icon, detail.find("Dice").child(slot)})
      BattleManager::instance->SetDiceIcon(picture, die->id, die->skin.index);
    part.find("DiceLevel").child(slot).text(TextManager::levelText(die->diceClass));
    const bool nature = cell(diceTemplate_::tribe, die->id) == "1";
    icon.show("IconUnHuman", nature);
    icon.show("IconHuman", !nature);
    icon.show("LegendDiceBorder", die->grade == 4);
    icon.show("BannedBorder", die->grade == 6);
    GameManager::DiceFXOn(icon, die->grade, die->diceClass);

    const int64_t total = totalDamageOf(*die), normal = normalDamageOf(*die);
    gauge.text("Meter/NormalMeter", ProcessButton::LongToSI(total, 2));
    gauge.show("MVP", maxTotal > 0 && total == maxTotal);
    if (total > normal) setBar(gauge, "Runes", float(double(total) / double(maxTotal)), true, die);
    if (normal > 0) setBar(gauge, "Normal", float(double(normal) / double(maxTotal)), false, die);
  }
}

}  // namespace

void ProcessButton::CreateDamageMeterPopup() {
  const auto me = GetPlayerbyBattle(true), you = GetPlayerbyBattle(false);
  if (DamageMeterPopUp || !me || !you) return;
  openWindow(DamageMeterPopUp, "PopUp/DamageMeterPopUp");
  int64_t maxTotal = 0;
  for (const auto& side : {me, you})
    for (const auto& die : side->deck_character)
      if (die) maxTotal = std::max(maxTotal, totalDamageOf(*die));
  show(*me, DamageMeterPopUp.find("Player"), maxTotal);
  show(*you, DamageMeterPopUp.find("Enemy"), maxTotal);
}

std::string ProcessButton::LongToSI(int64_t value, int decimals) {
  if (value < 1000) return std::to_string(value);
  int64_t rest = 0;
  char unit = 0;
  for (const char next : {'K', 'M', 'G', 'T'}) {
    if (unit && value < 1000) break;
    rest = value % 1000;
    value /= 1000;
    unit = next;
  }
  const std::string digits = formatText("{0:D3}", rest).substr(0, size_t(std::clamp(decimals, 0, 3)));
  const bool whole = digits.find_first_not_of('0') == std::string::npos;
  return std::to_string(value) + (whole ? "" : "." + digits) + unit;
}
