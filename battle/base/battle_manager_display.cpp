// The waiting sign, the boss countdown, the boss music and the pictures of dice.
#include "battle/base/battle_manager.h"
#include "battle/base/kinds.h"
#include "core/game_data.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/loaders.h"

using namespace GameDataManager;

namespace {

Node indicator;  // the waiting sign; created on first use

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
    time.scaleTo(1.25f);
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
  ProcessButton::showDie(sprite, diceIndex, skinIndex);
}

int BattleManager::GetDiceVoice(int dice) {
  if (dice == int(dicekind::awake_siro)) return 300 + int(dicekind::siro);
  return 300 + (dice > 50 && dice < 73 ? dice - 22 : dice);
}

void BattleManager::PlayBossSound() {
  if (nextBosskind >= 1 && nextBosskind <= 5) SoundManager::BGMFadeInOutSoundChange(SoundType(nextBosskind + 3));
}
