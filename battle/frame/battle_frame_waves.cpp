// The start and end of waves, for all modes.
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/battle_frame.h"
#include "battle/frame/main_scene.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

using namespace GameDataManager;
using wire::Totalpacket_type;

void BattleFrame::resetForWave() {
  for (const auto& owner : {my_player_me, my_player_you}) {
    if (!owner) continue;
    for (const auto& die : owner->dice()) die->clearControl();
    for (auto& meter : owner->dpsData) meter.Init();
  }
}

void BattleFrame::spawnRunes() {
  const auto battle = BattleManager::instance;
  battle->SpawnFieldRunesCallCount = 0;
  battle->isRuneSpawnComplete = false;
  for (const bool isme : {true, false}) battle->start(SpawnFieldRunes(isme));
}

Routine BattleFrame::startRageMode() {
  constexpr float time = 2;
  monstergenerate::instance->isRageMode = true;
  SoundManager::Play(SoundType::SE_Siren);
  const Node warning =
      ObjectPoolManager::instance->getPrefabOverConsole("Warning", getcombattileobj(true, 7).displayPosition());
  const OnScopeExit over([warning] { warning.hide(); });
  co_await Seconds(time);
}

void BattleFrame::showNextBosses(int first, int second) {
  const Node banner = screen().find("BossSelectFX");
  banner.show("NextBossIcon", !second);
  banner.show("RageModeBossIcon", second);
  if (!second) return banner.sprite("NextBossIcon", Monster::pictureOfBoss(first));
  banner.sprite("RageModeBossIcon/NextBossIcon1", Monster::pictureOfBoss(first));
  banner.sprite("RageModeBossIcon/NextBossIcon2", Monster::pictureOfBoss(second));
}

void BattleFrame::announceBosses() {
  const auto battle = BattleManager::instance;
  const bool isRage = monstergenerate::instance->isRageMode;
  if (isRage) {
    const int other = battle->getrandomnumber(eRandomSeed::globalSeed, 0, 4) + 1;
    battle->nextBosskind2 = other + (other >= battle->nextBosskind);
  }
  showNextBosses(battle->nextBosskind, isRage ? battle->nextBosskind2 : 0);
}

void BattleFrame::releaseSpirits() {
  for (const bool isme : {true, false})
    for (const auto& monster : std::vector(monstergenerate::instance->monsterPool(isme))) {
      if (!monster || !monster.node().shown()) continue;
      monster->fall();
      monster->DeathSpiritEffect = ProcessButton::GetExplosionEffectBase("Mob_EnergytoBoss_a01", monster.node());
      monster->movetype = Monster::spirit;
      monster->isfield = false;
    }
}

Routine BattleFrame::prepareWave() {
  using G = monsterGeneratorTemplate_;
  const auto seconds = [](G column) { return decimal(column, 1) / 1000; };
  const auto battle = BattleManager::instance;
  const auto monsters = monstergenerate::instance;
  const Node banner = screen().find("BossSelectFX");
  const int wave = monsters->WaveCount;
  monsters->InitSpawnTime();
  banner.text("Round", formatText(TextManager::GetString("UI_Battle_Round"), wave));
  banner.hide();
  co_await Until{[this] { return !hasMonstersLeft(); }};

  battle->nextBosskind = battle->getrandomnumber(eRandomSeed::globalSeed, 1, 6);
  battle->PlayBossSound();
  showNextBosses(battle->nextBosskind, 0);
  banner.show();
  SoundManager::Play(SoundType::Battle_Start);
  restartTweens(banner);
  monsters->resetWave(wave > 1);
  WaveTime = std::max(seconds(G::DefaultWaveTime) - float(wave - 1) * seconds(G::DecreaseWaveTime),
                      seconds(G::MaxDecreaseWaveTime));
  resetForWave();
  if (wave == 1) spawnRunes();
  battle->isFirstBoss = wave == 1;
  for (const char* later : {"Time", "NextBossIcon"}) banner.show(later, false);

  if (wave == number(systemDataTemplateID_::PVP_RageMode, 1)) co_await startRageMode();
  announceBosses();
  const Node time = banner.find("Time");
  time.text(formatText("{0:D2}:{1:D2}", int(WaveTime) / 60, int(WaveTime) % 60));
  time.show();
  restartTweens(time);
  co_await Seconds(seconds(G::StartSpawnMonsterTime));
}

bool BattleFrame::advanceWave(float end) {
  const auto battle = BattleManager::instance;
  WaveTime -= Clock::delta();
  WaveProcesstime += Clock::delta();
  monstergenerate::instance->SpawnProcess(WaveTime);
  if (WaveTime > end) {
    battle->WarningSpawnTimer(WaveTime);
    return true;
  }
  battle->WarningSpawnTimerOff();
  return false;
}

void BattleFrame::helpIdlePlayer(bool isFighting) {
  const bool isIdle = isFighting && StartPowUpNoUse && !isAuto;
  const auto delay = [](int value, int minimum) {
    return std::max(readInt(cell(systemDataTemplateID_::autoset, value)).value_or(minimum), minimum);
  };
  if (isIdle && int(WaveProcesstime) > delay(2, 7)) {
    StartPowUpNoUse = false;
    toggleAuto();
  } else if (isIdle && int(WaveProcesstime) > delay(1, 5)) {
    if (!finger_) finger_ = ProcessButton::GetExplosionEffectBase("TutorialFinger", screen().find("Attack"));
    return;
  }
  destroy(std::exchange(finger_, {}));
}

void BattleFrame::updateWaitingNotice(bool bossTime) {
  screen().show("Player/RoadClear", bossTime && !hasMonstersLeft(true) && hasMonstersLeft(false));
}

bool BattleFrame::hasMonstersLeft(bool isme) const {
  return std::ranges::any_of(monstergenerate::instance->monsterList(isme),
                             [](const Ref<Monster>& monster) { return monster && monster.node().shown(); });
}

void BattleFrame::reportKills() {
  if (auto& killed = monstergenerate::instance->KillMonsterDict; !killed.empty()) {
    std::string kinds, counts;
    for (const auto& [kind, count] : killed) kinds += kind + "#", counts += std::to_string(count) + "#";
    killed.clear();
    ProcessButton::sendInBackground(Totalpacket_type::killmonster, kinds, counts);
  }
  std::string damage;
  for (int64_t* sum : {&my_player_me->normalDamage, &my_player_me->criDamage, &my_player_me->runeDamage})
    damage += std::to_string(std::exchange(*sum, 0)) + "#";
  const std::string quests = formatText("{0}#{1}#{2}#", Quest::normaldamage, Quest::cridamage, Quest::runedamage);
  ProcessButton::sendInBackground(Totalpacket_type::questClear, quests, damage);
}

void BattleFrame::reportDamage(std::string_view title) {
  ProcessButton::sendInBackground(wire::PACKETTYPE::PT_ServerLog,
                                  std::string(title) + largestHits(monstergenerate::instance->WaveCount));
}

std::string BattleFrame::largestHits(int wave) {
  const auto battle = BattleManager::instance;
  return formatText("My ID : {0} SP :{1}  Enemy ID : {2}\nWave : {3}\nOverDamageCount : {4}\nMaxDamage : {5}\n",
                    my_player_me->userid, my_player_me->sp_mysp, my_player_you->userid, wave,
                    std::exchange(battle->OverDamageCount, 0), std::exchange(battle->MaxDamage, 0));
}

void BattleFrame::endBattle() {
  stopRoutines();
  endField();
  const auto pool = ObjectPoolManager::instance;
  for (const Node holder : {pool->PoolObject, pool->PoolObjectBack, pool->PoolObjectConsole, pool->MissilePoolObject})
    clear(holder);
  destroy(std::exchange(resultobj, {}));
  current = {};
}

void BattleFrame::abandon() {
  endBattle();
  mainScene::closeBattle();
}
