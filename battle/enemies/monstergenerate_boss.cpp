// Spawns bosses. In duels, they gain half of the HP that was left on their side's field.
#include "battle/enemies/boss_entrance.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "engine/format.h"

using namespace GameDataManager;
using M = monsterTemplate_;

std::pair<int64_t, int64_t> monstergenerate::ClearFieldMonster_for_BossSpawn() {
  const auto clear = [this](bool isme) {
    int64_t left = 0;
    for (const auto& monster : std::vector(monsterPool(isme))) {
      if (!monster || !monster.node().shown()) continue;
      left += std::max<int64_t>(std::exchange(monster->hp, 0), 0);
      monster->DestroyMonster(true);
      monster.node().hide();
    }
    return left;
  };
  const int64_t mine = clear(true);
  return {mine, clear(false)};
}

void monstergenerate::startBossEntrance(bool isme, Node boss) {
  if (boss) start(BossHPIncreaseReaction(boss, isme));
}

Node monstergenerate::spawnBoss(bool isme, int kind, int serial, int64_t hp, int lives) {
  const Node boss = SpawnMonster(isme, kind + 3, serial, hp, CalculateSP(kind + 2), hp);
  if (const auto monster = boss.get<Monster>()) monster->damage = lives;
  startBossEntrance(isme, boss);
  return boss;
}

void monstergenerate::SpawnBossForce(int64_t addHP, int64_t addEnemyHP) {
  SpawnBossForce(BattleManager::instance->nextBosskind, addHP, addEnemyHP);
  if (isRageMode) spawnLater(1, [=, this] { SpawnBossForce(BattleManager::instance->nextBosskind2, addHP, addEnemyHP); });
}

void monstergenerate::SpawnBossForce(int kind, int64_t addHP, int64_t addEnemyHP) {
  const auto battle = BattleManager::instance;
  const int at = row(kind + 2);
  const int64_t hp = CalculateHP(kind + 2);
  // The opponent's boss comes first: if both castles fall in the same tick, the player wins.
  for (const bool isme : {false, true}) {
    int lives = 2;
    if (battle->battle_type == BattleManager::battletype::pvp) {
      const bool greatHall = battle->side(isme)->hasGreatHall();
      const int minLives = number(greatHall ? M::UnHumanDamageMin : M::HumanDamageMin, at);
      const int maxLives = number(greatHall ? M::UnHumanDamageMax : M::HumanDamageMax, at);
      lives = battle->getrandomnumber(isme ? eRandomSeed::pvpBossHp : eRandomSeed::pvpBossHpEnemy, minLives, maxLives + 1);
    }
    spawnBoss(isme, kind, (kind + 3) * 10000, saturate<int64_t>(double(hp) + double(isme ? addHP : addEnemyHP)), lives);
  }
}

bool monstergenerate::hasBoss() const {
  const auto isThere = [](const Ref<Monster>& monster) { return monster && monster->isBoss() && monster.node().shown(); };
  return std::ranges::any_of(myPool_, isThere) || std::ranges::any_of(theirPool_, isThere);
}

void monstergenerate::finishSpawns() {
  while (!pendingSpawns_.empty()) pendingSpawns_.extract(pendingSpawns_.begin()).mapped()();
  for (const bool isme : {true, false})
    for (const auto& monster : std::vector(monsterPool(isme)))
      if (monster && monster->isBoss() && !monster->isfield && monster.node().shown() &&
          monster->movetype != Monster::spirit)
        monster->enterPath();
}

int monstergenerate::findCoopBoss() const {
  int found = 1;
  for (int j = 0; j < 5; ++j)
    if (number(M::SpawnWave, row(3 + j)) / 10 == WaveCount / 10 + 1) found = j + 1;
  return found;
}

void monstergenerate::SpawnBossForce_Coop() {
  SpawnBossForce_Coop(BattleManager::instance->nextBosskind);
  if (isRageMode) spawnLater(1, [this] { SpawnBossForce_Coop(BattleManager::instance->nextBosskind2); });
}

void monstergenerate::SpawnBossForce_Coop(int kind) {
  constexpr int lives = 2;
  const int64_t hp = CalculateHP_Coop(kind + 2);
  const bool meFirst = BattleManager::instance->mySeedNumber == "1";
  int& counter = meFirst ? SpawnCountList[0] : SpawnCountList_CoopEnemy[0];
  spawnBoss(meFirst, kind, counter++, hp, lives);
  delaySpawnMonster(!meFirst, kind + 3, hp, CalculateSP(kind + 2), lives);
}

void monstergenerate::SpawnBossForce_RandomTotalWar(int kind) {
  spawnBoss(true, kind, SpawnTotalCountPlayer, CalculateHP(kind + 2), 1);
}
