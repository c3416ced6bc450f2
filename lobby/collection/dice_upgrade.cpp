#include "dice_upgrade.h"

#include "core/game_data_lookups.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/touch.h"
#include "engine/tween.h"
#include "lobby/progression/combat_power.h"
#include "lobby/shell/loaders.h"
#include "lobby/shell/requests.h"
#include "net/reactions.h"
#include "skin_data.h"

using namespace GameDataManager;

namespace ProcessButton {
namespace {

std::string perSecond(double attacks) { return formatText("{0:F2}{1}", attacks, TextManager::GetString("PB_TEXT_ATTACKSPEEDPER")); }

// A value that counts up, and what it gains. Without a gain it rests.
void showGain(Node value, double gain, const std::string& text) {
  value.show("upvalue", gain > 0);
  value.text("upvalue", text);
}

void pulse(Node label, bool on) {
  if (const auto tween = label.get<TweenScale>()) tween->enable(on);
}

// Damage and speed climb to their new values, step by step.
Routine countUp(Node popup, int damage, int newDamage, double speed, double newSpeed) {
  constexpr int steps = 10;
  co_await Seconds(1.1f);
  for (int step = 1; step <= steps && popup; ++step) {
    const bool grows = damage < newDamage, quickens = speed < newSpeed;
    damage = step == steps ? newDamage : std::min(damage + 1, newDamage);
    speed = step == steps ? newSpeed : std::min(speed + 0.01, newSpeed);
    if (grows || quickens) SoundManager::Play(SoundType::SE_GageUping);
    popup.text("At/At", std::to_string(damage));
    popup.text("Ats/Ats", perSecond(speed));
    pulse(popup.find("At/At"), damage < newDamage);
    pulse(popup.find("Ats/Ats"), speed < newSpeed);
    co_await Seconds(0.1f);
  }
}

double attacksPerSecond(int pause) { return pause > 0 ? 1000.0 / pause : 0; }

void diceclassup(const std::vector<std::string_view>& values) {
  const int kind = parseInt(values[0]), level = parseInt(values.at(1)), last = std::max(level - 2, 0), now = level - 1;
  const int damage = number(diceTemplate_::damage1 + last, kind), newDamage = number(diceTemplate_::damage1 + now, kind);
  const double speed = attacksPerSecond(number(diceTemplate_::attackspeed1 + last, kind));
  const double newSpeed = std::max(speed, attacksPerSecond(number(diceTemplate_::attackspeed1 + now, kind)));

  GetCombatPowerFromServer(playerinfo::CombatPowerType::LevelUp, true);
  destryDiceUpgradePopup();
  const Node popup = DiceUpgradePopup = GetPrefabs("Dice/UpgradeDice");
  SetDiceImage(popup.find("Dice"), cell(diceTemplate_::icon, kind));
  popup.text("Class", "Lv " + std::to_string(level));
  popup.text("Name", GetDiceTemplateData(kind, diceTemplate_::name));
  popup.text("At/At", std::to_string(damage));
  popup.text("Ats/Ats", perSecond(speed));
  showGain(popup.find("At"), newDamage - damage, "+" + std::to_string(newDamage - damage));
  showGain(popup.find("Ats"), newSpeed - speed, "+" + perSecond(newSpeed - speed));
  UIManager::instance->start(countUp(popup, damage, newDamage, speed, newSpeed));
  for (const char* button : {"button", "Sprite"}) popup.find(button).get<TouchArea>()->clicks.set([] { destroyobj(DiceUpgradePopup, true); });
}

const GameManager::Reactions reactions{{wire::ReactionType::diceclassup, diceclassup}};

}  // namespace

void destryDiceUpgradePopup() { destroy(DiceUpgradePopup); }

}  // namespace ProcessButton
