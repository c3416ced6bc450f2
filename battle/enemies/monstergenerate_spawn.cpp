// When monsters are spawned, how much HP they have, and how much SP a kill pays.
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "engine/clock.h"
#include "engine/format.h"

using namespace GameDataManager;
using M = monsterTemplate_;
using G = monsterGeneratorTemplate_;

namespace {

constexpr int lives = 1;  // that a normal monster takes

float seconds(int milliseconds) { return float(milliseconds) / 1000; }

int firstNumber(std::string_view list) { return parseInt(split(list, '#')[0]); }

}  // namespace

int monstergenerate::row(int offset) const {
  const auto first = rowWith(M::MonsterGroup, std::to_string(CurrentMode));
  if (!first) throw std::runtime_error("no monsters for mode " + std::to_string(CurrentMode));
  return *first + offset;
}

float monstergenerate::interval(int offset) const {
  const int at = row(offset);
  return std::max(seconds(number(M::Spawn_Interval_Second, at) - number(M::NextSpawnDecreaseTime, at) * (WaveCount - 1)),
                  decimal(M::MaxNextSpawnDecreaseTime, at) / 1000);
}

int64_t monstergenerate::CalculateHP(int offset, int count) const {
  const float ratio = decimal(M::HPRatio, row(offset));
  if (offset > 2) {  // a boss's HP grows with the wave; in total war it doubles with each wave
    const bool totalWar = BattleManager::instance->battle_type == BattleManager::battletype::randomtotalwar;
    return saturate<int64_t>(double(ratio) * (totalWar ? std::pow(2.0, std::max(WaveCount, 0)) : double(WaveCount)));
  }
  const auto steps = split(cell(M::Spawn_Increase_HP, row(0)), '#');
  const int64_t step = parseLong(steps[size_t(std::clamp(WaveCount, 1, int(steps.size())) - 1)]);
  const int64_t base = step * (count - 1 + (WaveCount > 1 ? 1 : 0)) + WaveDefaultHP;
  return std::max<int64_t>(saturate<int64_t>(double(ratio) * double(base) / 10000), 1);
}

// Every co-op spawn raises the total, so each monster is stronger than the one before it.
int64_t monstergenerate::CalculateHP_Coop(int offset) {
  const int64_t step = firstNumber(cell(M::Spawn_Increase_HP, row(0)));
  const int64_t tens = (WaveCount - 1) / 10, rest = WaveCount % 10 ? WaveCount % 10 : 10;
  LastSpawndMonsterHP = saturate<int64_t>(double(LastSpawndMonsterHP) +
                                          double(10 * step * (tens * (tens + 1) / 2) + rest * step * (tens + 1)));
  const double total = double(LastSpawndMonsterHP), ratio = decimal(M::HPRatio, row(offset)) / 10000.0;
  const int decade = WaveCount / 10;
  if (offset > 2) return saturate<int64_t>(total * 10 + (decade - 1) * 1.5 * total);
  return std::max<int64_t>(saturate<int64_t>((offset == 2 ? decade * 1.5 + ratio : ratio) * total), 1);
}

int monstergenerate::CalculateSP(int offset) const {
  const int at = row(offset), every = number(M::SP_Interval_Wave, at), maxSP = number(M::Max_SP, at);
  const int sp = number(M::Default_DropSP, at) + (every ? (WaveCount - 1) / every * number(M::Wave_Increase_SP, at) : 0);
  return maxSP ? std::min(sp, maxSP) : sp;
}

Node monstergenerate::SpawnMonster(bool isme, int id, int indexid, int64_t hp, int rewardsp, int64_t maxHp) {
  const auto monster = GetMonsterPrefab(isme);
  if (!monster) return {};
  monster->SpawnMonster(isme, id, hp, rewardsp, indexid, maxHp);
  monster->damage = lives;
  AddMonsterList(isme, monster);
  monster.node().show();
  // Only monsters that use the next free number advance it. Scheduled monsters have their own numbers, because they may come
  // a moment earlier on one machine than on the other.
  if (int& next = isme ? SpawnTotalCountPlayer : SpawnTotalCountEnemy; indexid == next) ++next;
  return monster.node();
}

void monstergenerate::SpawnProcess(float waveTimeLeft) {
  const float length = std::max(seconds(number(G::DefaultWaveTime, 1) - number(G::DecreaseWaveTime, 1) * (WaveCount - 1)),
                                seconds(number(G::MaxDecreaseWaveTime, 1)));
  const float elapsed = length - waveTimeLeft;
  const auto battle = BattleManager::instance;
  // In live battles both machines fill the boards in the same order. In other battles the opponent's board comes first: if
  // both castles fall in the same tick, the player wins.
  const bool meFirst = battle->isLive() && battle->mySeedNumber == "1";
  for (int k = 0; k < 3; ++k) {
    if (elapsed + StartSpawnTime < std::trunc(SpawnMonsterTime[size_t(k)])) continue;
    const int count = ++SpawnCountList[size_t(k)];
    SpawnMonsterTime[size_t(k)] += interval(k);
    const int64_t hp = CalculateHP(k);
    if (k == 0) LastSpawndMonsterHP = hp;
    const int wave = number(M::SpawnWave, row(k)), id = number(M::MonsterID, row(k));
    if (wave != 0 && wave != WaveCount) continue;
    for (const bool isme : {meFirst, !meFirst}) SpawnMonster(isme, id, (k + 1) * 10000 + count, hp, CalculateSP(k), hp);
    if (id == 1) ++SpawnCount;
  }
  for (const bool isme : {meFirst, !meFirst}) spawnOwed(isme);
}

void monstergenerate::spawnOwed(bool isme) {
  int& owed = isme ? iSpawnStackCount_me : iSpawnStackCount_you;
  float& delay = isme ? fSpawnDealyTime_me : fSpawnDealyTime_you;
  if (owed < 1) return;
  if (delay > 0) {
    delay -= Clock::delta();
    return;
  }
  SpawnForce(isme);
  --owed;
}

// Spawns a monster in place of one that has left the other side's field.
void monstergenerate::SpawnForce(bool isme) {
  (isme ? fSpawnDealyTime_me : fSpawnDealyTime_you) =
      seconds(number(WaveBalance_::MonsterSpawnDelayTime, std::clamp(WaveCount, 1, 20)));
  const int64_t hp = CalculateHP(0);
  SpawnMonster(isme, number(M::MonsterID, row(0)), isme ? SpawnTotalCountPlayer : SpawnTotalCountEnemy, hp, CalculateSP(0),
               hp);
}

void monstergenerate::SpawnProcess_Coop() {
  const int maxCount = firstNumber(cell(G::WaveSpawnGeneralMonsterCount, CurrentMode));
  if (SpawnCountList[0] >= maxCount || SpawnCountList_CoopEnemy[0] >= maxCount) return;
  if (WaveTime > SpawnMonsterTime[0]) {
    WaveTime = 0;
    const bool mixed = WaveCount % 10 == 5 || (WaveCount >= 51 && WaveCount % 2);
    const int k = !mixed ? 0 : SpawnCountList[0] == 0 ? 2 : SpawnCountList[0] >= 9 - WaveCount / 10 ? 1 : 0;
    const int64_t hp = CalculateHP_Coop(k);
    const int sp = CalculateSP(k), id = number(M::MonsterID, row(k));
    SpawnMonsterTime[0] = float(number(M::Spawn_Interval_Second, row(k)) / 1000);
    const bool meFirst = BattleManager::instance->mySeedNumber == "1";
    int& counter = meFirst ? SpawnCountList[0] : SpawnCountList_CoopEnemy[0];
    SpawnMonster(meFirst, id, counter, hp, sp, hp);
    delaySpawnMonster(!meFirst, id, hp, sp, lives);
    ++counter;
  }
  WaveTime += Clock::delta();
}

// Delays a spawn. A snapshot of the battle doesn't wait for it: see finishSpawns().
void monstergenerate::spawnLater(float seconds, std::function<void()> spawn) {
  pendingSpawns_[++lastPendingId_] = std::move(spawn);
  start(spawnAfter(lastPendingId_, seconds));
}

Routine monstergenerate::spawnAfter(int id, float seconds) {
  co_await Seconds(seconds);
  if (const auto due = pendingSpawns_.extract(id)) due.mapped()();
}

// Spawns the same monster on the other board, half a second later.
void monstergenerate::delaySpawnMonster(bool isme, int id, int64_t hp, int rewardsp, int damage) {
  spawnLater(0.5f, [=, this] {
    int& counter = isme ? SpawnCountList[0] : SpawnCountList_CoopEnemy[0];
    const Node monster = SpawnMonster(isme, id, counter++, hp, rewardsp, hp);
    if (const auto spawned = monster.get<Monster>()) spawned->damage = damage;
    if (id > 3) startBossEntrance(isme, monster);
  });
}

void monstergenerate::SpawnProcess_randomtotalwar() {
  const auto caps = split(cell(G::WaveSpawnGeneralMonsterCount, CurrentMode), '#');
  for (int k = 0; k < 3; ++k) {
    if (WaveTime + StartSpawnTime <= SpawnMonsterTime[size_t(k)]) continue;
    SpawnMonsterTime[size_t(k)] += interval(k);
    int& count = SpawnCountList_CoopEnemy[size_t(k)];
    if (count >= parseInt(caps.at(size_t(k)))) continue;
    const int64_t hp = CalculateHP(k + 1, SpawnCountList_CoopEnemy[k == 2 ? 2 : 0]);
    if (k == 0) LastSpawndMonsterHP = hp;
    const int wave = number(M::SpawnWave, row(k));
    if (wave == 0 || wave == WaveCount) {
      SpawnMonster(false, k + 1, SpawnTotalCountEnemy, hp, CalculateSP(k + 1), hp);
      if (number(M::MonsterID, row(k)) == 1) ++SpawnCount;
    }
    ++count;
  }
  WaveTime += Clock::delta();
}

void monstergenerate::TutorialMonsterSpawn(int number) {
  const int id = number == 17 ? 3 : 1;
  const int64_t hp = number <= 12 ? 10 : number <= 16 ? 300 : number == 17 ? 1500 : 400;
  SpawnMonster(true, id, SpawnTotalCountPlayer, hp, 10, hp);
}

// Spawns the monsters of a merged spreader: a strong one for the opponent, or in co-op one on each board that pays more SP.
// Their serial numbers count down from -100000, apart from all others.
void monstergenerate::SpawnSpreader(bool isme, int stargrade) {
  const auto value = [](int n) { return float(number(systemDataTemplateID_::SpreaderData, n)) / 10000; };
  const bool coop = BattleManager::instance->isCoop();
  if (!coop && !BattleManager::instance->isDuel()) return;
  const int64_t hp = coop ? CalculateHP_Coop(0) / 2
                          : std::max<int64_t>(CalculateHP(0) * int64_t(float(stargrade - 1) * value(2) + value(1)), 1);
  const int sp = coop ? int(float(CalculateSP(0)) * value(3) * float(stargrade)) : 0;
  for (const bool side : {true, false}) {
    if (!coop && side == isme) continue;
    const Node object = SpawnMonster(side, 1, -100000 - ++spreaders[side], hp, sp, hp);
    const auto monster = object.get<Monster>();
    if (!monster) continue;
    ObjectPoolManager::instance->GetPrefab(coop ? "LightSummon" : "DarkSummon", object.world());
    monster->PrefabOnOff(0, false);
    monster->PrefabOnOff_Spreader(stargrade, true);
    monster->isBonus = coop;
    if (coop) monster->damage = 0;
  }
}
