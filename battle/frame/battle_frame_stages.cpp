// The stages of co-op, with a computer partner or a live one.
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/battle_frame.h"
#include "core/game_data_lookups.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "wire/battle_pay.h"

using namespace GameDataManager;

namespace {

// Draws the next boss. Used from stage 51 on.
int pickRandomBoss() {
  const int drawn = BattleManager::instance->getrandomnumber(eRandomSeed::globalSeed, 0, 10000);
  const auto weights = split(cell(systemDataTemplateID_::BossSpawnRate, 1), '#');
  int sum = 0;
  for (size_t i = 0; i < weights.size() && i < 5; ++i)
    if ((sum += parseInt(weights[i])) >= drawn) return int(i) + 1;
  return 1;
}

std::string stageName() {
  return formatText(TextManager::GetString("PB_PUNITIVERESULT_STAGE"), monstergenerate::instance->WaveCount);
}

void showStage(Node label) {
  label.text(stageName());
  label.show();
  restartTweens(label);
}

}  // namespace

int BattleFrame::keysFor(int stages) {
  return BattleManager::instance->isLive() && stages < wire::minPaidStage ? 0 : int(GameDataManager::getCoopCard(stages));
}

void BattleFrame::showKeys(int stages) const {
  screen().show("GetKey");
  screen().text("GetKey/Number", std::to_string(keysFor(stages)));
}

bool BattleFrame::isBossStage(int stage) { return stage % (stage > 50 ? 2 : 10) == 0; }
bool BattleFrame::isFirstRageStage(int stage) { return stage == number(systemDataTemplateID_::Coop_RageMode, 1); }

float BattleFrame::prepareStage() {
  const auto monsters = monstergenerate::instance;
  const int stage = monsters->WaveCount;
  monsters->resetWave(stage > 1);
  resetForWave();
  if (stage == 1) {
    monsters->InitSpawnTime();
    spawnRunes();
  }
  showKeys(stage);
  if (needBossSelect) screen().show("BossSelectFX", false);
  monsters->isRageMode |= isFirstRageStage(stage);  // set early, so that snapshots include it
  return decimal(monsterGeneratorTemplate_::StartSpawnMonsterTime, wire::coop) / 1000;
}

Routine BattleFrame::showStageName(float seconds) {
  co_await Seconds(seconds);
  const Node notice = screen().find("Wave");
  screen().show("BossSelectFX/Label", false);  // shown again when the stage begins
  notice.text("Select/WaveNotice", stageName());
  notice.show();
  restartTweens(notice);
}

void BattleFrame::beginStage() {
  showStage(screen().find("BossSelectFX/Label"));
  SoundManager::BGMFadeInOutSoundChange(SoundType::BGM_Battle);
  if (!std::exchange(needBossSelect, false)) return;
  const auto monsters = monstergenerate::instance;
  BattleManager::instance->nextBosskind = monsters->WaveCount > 50 ? pickRandomBoss() : monsters->findCoopBoss();
  announceBosses();
  SoundManager::Play(SoundType::Battle_Start);
  const Node banner = screen().find("BossSelectFX");
  banner.show();
  restartTweens(banner);
}

void BattleFrame::spawnStageBoss() {
  showStage(screen().find("BossSelectFX/Label"));
  const auto monsters = monstergenerate::instance;
  needBossSelect = true;
  SoundManager::PlaySoundStartPoint(SoundType::Battle_Boss_Respawn, 1);
  BattleManager::instance->PlayBossSound();
  monsters->SpawnBossForce_Coop();
}

bool BattleFrame::isStageCleared(bool boss) const {
  const auto monsters = monstergenerate::instance;
  const int share = parseInt(split(cell(monsterGeneratorTemplate_::WaveSpawnGeneralMonsterCount, wire::coop), '#')[0]);
  return (boss || (monsters->SpawnCountList[0] >= share && monsters->SpawnCountList_CoopEnemy[0] >= share)) &&
         !hasMonstersLeft();
}
