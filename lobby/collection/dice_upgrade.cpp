#include "dice_upgrade.h"

#include "core/dice_texts.h"
#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "core/text_lookups.h"
#include "dice_badges.h"
#include "dice_details.h"
#include "dice_page.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/state.h"
#include "engine/tween.h"
#include "lobby/progression/combat_power.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/shortage.h"
#include "net/answers.h"
#include "net/reactions.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;

namespace ProcessButton {
namespace {

PerLogin<bool> isEffectPending;  // the critical damage of an upgrade has yet to fly to the total
PerLogin<int> pendingCritical;   // critical damage of the last upgrade that the total doesn't show yet
Node CriticalEffect;             // the light that flies to the total

// Shows the gain beside a value, if there is one.
void showGain(Node value, double gain, const std::string& text) {
  value.show("upvalue", gain > 0);
  value.text("upvalue", text);
}

void pulse(Node label, bool on) {
  label.get<TweenScale>()->enable(on);
  if (!on) label.scaleTo(1);
}

// Counts damage and speed up to their new values, step by step.
Routine countUp(Node popup, int damage, int newDamage, double speed, double newSpeed) {
  constexpr int steps = 10;
  co_await Seconds(1.1f);
  for (int step = 1; step <= steps && popup; ++step) {
    const bool damageGrows = damage < newDamage, speedGrows = speed < newSpeed;
    damage = step == steps ? newDamage : std::min(damage + 1, newDamage);
    speed = step == steps ? newSpeed : std::min(speed + 0.01, newSpeed);
    if (damageGrows || speedGrows) SoundManager::Play(SoundType::SE_GageUping);
    popup.text("At/At", std::to_string(damage));
    popup.text("Ats/Ats", perSecond(speed));
    pulse(popup.find("At/At"), damage < newDamage);
    pulse(popup.find("Ats/Ats"), speed < newSpeed);
    co_await Seconds(0.1f);
  }
}

void diceclassup(const std::vector<std::string_view>& values) {
  const int kind = parseInt(values[0]), level = parseInt(values.at(1)), last = std::max(level - 2, 0), now = level - 1;
  const int damage = number(diceTemplate_::damage1 + last, kind), newDamage = number(diceTemplate_::damage1 + now, kind);
  const double speed = attacksPerSecond(number(diceTemplate_::attackspeed1 + last, kind));
  const double newSpeed = std::max(speed, attacksPerSecond(number(diceTemplate_::attackspeed1 + now, kind)));

  GetCombatPowerFromServer(playerinfo::CombatPowerType::LevelUp);
  isEffectPending = true;
  DiceInfoPopupUpdate(readInt(playerinfo::GetInventoryDiceByid(kind, ST_Inventory_Dice::index)).value_or(0));
  openWindow(DiceUpgradePopup, "Dice/UpgradeDice", {}, {"button", "Sprite"});
  const Node popup = DiceUpgradePopup;
  SetDiceImage(popup.find("Dice"), cell(diceTemplate_::icon, kind));
  popup.text("Class", TextManager::levelText(level));
  popup.text("Name", GetDiceTemplateData(kind, diceTemplate_::name));
  for (const char* value : {"At", "Ats"}) popup.show(value, newDamage > 0);
  popup.show("Skill", newDamage == 0);
  popup.text("Skill", GetDiceSkillDesc(kind, level, upgrade_show_state::none));
  popup.text("At/At", std::to_string(damage));
  popup.text("Ats/Ats", perSecond(speed));
  showGain(popup.find("At"), newDamage - damage, "+" + std::to_string(newDamage - damage));
  showGain(popup.find("Ats"), newSpeed - speed, "+" + perSecond(newSpeed - speed));
  UIManager::instance->start(countUp(popup, damage, newDamage, speed, newSpeed));
}

const GameManager::Reactions reactions{{wire::ReactionType::diceclassup, diceclassup}};

void updateusercridamage(const GameManager::Record& record) {
  if (curUIState == UI_STATE::dicesetting) pendingCritical = parseInt(record.data);
}
const GameManager::Records records{{wire::BT_::updateusercridamage, updateusercridamage}};

void showTotal(int critical) {
  if (const Node page = GameManager::dicePage()) page.text("Buff/Label", formatText("Cri : {0:N0}%", critical));
}

// Sends a light from the die to the total, which then counts up.
Routine DiceUpgradeEffect() {
  constexpr float timeout = 5, arrivalDistance = 0.1f;
  const Node page = GameManager::dicePage();
  _collectDice.show("Cri_Thunder_a01");
  restartTweens(_collectDice.find("Cri_Thunder_a01"));
  const Vec2 bend1{0, -visualRandom.range(0.f, 1.f)}, bend2{visualRandom.range(-1.f, 1.f), 0}, from = _collectDice.world();
  const Node effect = CriticalEffect = GetFxPrefab("Cri_trail_a01", page);
  const Vec2 target = page.find("Buff/Label/Sprite").world();
  for (float t = 0; effect && t < timeout; t += Clock::tickSeconds) {
    effect.placeWorld(CalculateCubicBezierPoint(std::min(t, 1.f), from, from + bend1, from + bend2, target));
    if (distance(effect.world(), target) < arrivalDistance) break;
    co_await NextTick();
  }
  if (!effect) co_return;
  page.show("Buff/BuffFx");
  restartTweens(page.find("Buff/BuffFx"));
  for (int& left = pendingCritical; left > 0 && effect; --left) {
    CriticalLabelUpdate();
    co_await Seconds(0.1f);
  }
  DestroyCriticalEffect();
}

}  // namespace

void LevelUpgrade(int key) {
  const auto* die = playerinfo::inventory_Dice.find(key);
  if (*isUpgradeProcessing || !die) return;
  const int kind = parseInt((*die)[ST_Inventory_Dice::id]);
  const int level = parseInt((*die)[ST_Inventory_Dice::diceClass]);
  const int costRow = GetUpgradeCostTemplateIndex(number(diceTemplate_::grade, kind), level);
  if (level >= number(diceTemplate_::classmax, kind)) return SimpleMessageBox("PB_TEXT_MAXLEVEL");
  if (playerinfo::Data_int[playerinfo::ST_characterdata_int::money] < number(upgradeCostTemplate_::UpgradeGoldCost, costRow))
    return OnClickGoldMovePage();
  OnClickDiceUpdateReddot();
  SoundManager::Play(SoundType::DeckUpgrade);
  *isUpgradeProcessing = Totalpacket_type::DiceUpgrade;
  sendtotalpacket(Totalpacket_type::DiceUpgrade, key, costRow);
}

void OnClickDiceUpgradeEffect() {
  if (!std::exchange(*isEffectPending, false) || !GameManager::dicePage()) return;
  if (!_collectDice || curUIState != UI_STATE::dicesetting) {
    pendingCritical = 0;
    return CriticalLabelUpdate();
  }
  SoundManager::Play(SoundType::DiceSetting_Critical);
  UIManager::instance->start(DiceUpgradeEffect());
}

void DestroyCriticalEffect() {
  if (!CriticalEffect) return;
  destroy(CriticalEffect);
  pendingCritical = 0;
  CriticalLabelUpdate();
}

void cancelUpgradeEffect() {
  destroy(CriticalEffect);
  isEffectPending = false;
  pendingCritical = 0;
}

void CriticalLabelUpdate() { showTotal(playerinfo::GetTotalCriticalDamage() - pendingCritical); }

}  // namespace ProcessButton
