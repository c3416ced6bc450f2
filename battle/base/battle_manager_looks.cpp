// What the battle shows beside the field: the waiting sign, the boss countdown, music and pictures of dice.
#include "battle/board/character.h"
#include "battle/board/player.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_Inventory_Dice;
using playerinfo::ST_Inventory_SkinDice;

namespace {

Node indicator;  // the waiting sign, made once

int skinLevel(int skin) {
  return readInt(playerinfo::GetInventorySkin(skin, ST_Inventory_SkinDice::SKIN_LEVEL)).value_or(0);
}

}  // namespace

void BattleManager::SetIndicator(bool on, std::string_view textKey) {
  if (!on && !indicator) return;
  if (!indicator) indicator = ProcessButton::GetPrefabs("GlobalItem/Indicator_Battle");
  indicator.show(on);
  const Node label = indicator.findOptional("Label");
  label.show(on && !textKey.empty());
  if (on && label) label.text(TextManager::GetString(textKey));
}

void BattleManager::WarningSpawnTimer(float remaining) {
  const int seconds = int(remaining);
  const Node time = battleObj.find("BossSelectFX/Time"), flash = battleObj.find("BossSelectFX/countdown");
  if (seconds == WaveRedCount) {
    --WaveRedCount;
    time.scaleTo(1.4f);
    if (seconds <= 5) SoundManager::Play(SoundType::Buttion04);
    flash.show();
    restartTweens(flash);
    for (const Node label : {time, flash}) label.text("[FF9C8C]" + std::to_string(seconds));
  } else if (seconds >= 11) {
    time.show();
    time.scaleTo(1);
    time.text(formatText("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
  }
}

void BattleManager::WarningSpawnTimerOff() {
  battleObj.show("BossSelectFX/Time", false);
  battleObj.show("BossSelectFX/countdown", false);
  WaveRedCount = 10;
}

void BattleManager::SetDiceIcon(Node sprite, int diceIndex, int skinIndex) const {
  if (skinIndex < 1) ProcessButton::SetDiceImage(sprite, cell(diceTemplate_::icon, diceIndex));
  else ProcessButton::SettingSkinIcon(sprite, skinIndex);
}

int BattleManager::GetDiceVoice(int dice) {
  if (dice == int(dicekind::awake_siro)) return 300 + int(dicekind::siro);
  return 300 + (dice > 50 && dice < 73 ? dice - 22 : dice);
}

void BattleManager::PlayBossSound() {
  if (nextBosskind >= 1 && nextBosskind <= 5) SoundManager::BGMFadeInOutSoundChange(SoundType(nextBosskind + 3));
}

void BattleManager::BattleCharacterAttackSpeedReset(Ref<player> me, Ref<player> you) {
  for (const auto& side : {me, you})
    if (side)
      for (const auto& die : side->dice()) die->ResetAttackSpeed();
}

std::array<int, 3> BattleManager::GetSkinDiceBattleStat(int diceIndex) const {
  std::array<int, 3> stats{};
  for (const auto text : split(cell(diceTemplate_::SkinIndex, diceIndex), '#')) {
    const int skin = readInt(text).value_or(0);
    if (!playerinfo::inventory_SkinDice.contains(skin)) continue;
    const int level = skinLevel(skin), attackType = number(SkinDiceTemplate_::AttackType, skin);
    const int attack = number(SkinDiceTemplate_::AttackValue, skin) +
                       ProcessButton::GetAddStat(level, cell(SkinDiceTemplate_::AttackValueUp, skin));
    if (attackType == 1 || attackType == 2) stats[size_t(attackType - 1)] += attack;
    stats[2] += number(SkinDiceTemplate_::ASpeedValue, skin) +
                ProcessButton::GetAddStat(level, cell(SkinDiceTemplate_::ASpeedValueUp, skin));
  }
  return stats;
}

std::array<int, 8> BattleManager::GetSkinDiceAllStatInBattle() const {
  ProcessButton::SkinStats stats{};
  for (const auto& [key, row] : playerinfo::inventory_SkinDice)
    if (key != 0) ProcessButton::AddSkinDiceAllStat(stats, row);
  return stats;
}

std::string BattleManager::GetUserSkinDiceData() const {
  std::string text;
  for (int i = 0; i < 5; ++i) {
    const int key = playerinfo::deckDie(i);
    const int skin = readInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::equipSkinId)).value_or(0);
    if (i) text += '#';
    if (!playerinfo::inventory_SkinDice.contains(skin)) {
      text += "0_1_0_0_0";
      continue;
    }
    const auto stats = GetSkinDiceBattleStat(parseInt(playerinfo::GetInventoryDice(key, ST_Inventory_Dice::id)));
    text += formatText("{0}_{1}_{2}_{3}_{4}", skin, skinLevel(skin), stats[0], stats[1], stats[2]);
  }
  return text;
}
