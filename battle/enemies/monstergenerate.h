// Spawns monsters: growing waves, bosses, and those that one side sends to the other. Also lists them as targets.
#pragma once
#include "battle/enemies/monster.h"
#include "core/fields.h"
#include "engine/single.h"
#include "wire/fight.h"

class monstergenerate : public Single<monstergenerate> {
 public:
  static constexpr Order order = Order::managers;

  int CurrentMode = wire::duel;          // the mode whose monsters are spawned
  int WaveCount = 0;                     // 1: the first wave
  static constexpr int maxWave = 10000;  // messages can't set a higher wave
  int64_t WaveDefaultHP = 0, LastSpawndMonsterHP = 0;
  float WaveTime = 0;  // seconds; co-op: since the last spawn; total war: since the wave began
  float StartSpawnTime = 0;
  std::array<float, 3> SpawnMonsterTime{};
  int SpawnTotalCount = 0, SpawnCount = 0;
  int SpawnTotalCountPlayer = 0, SpawnTotalCountEnemy = 0;  // the next free serial number of each side
  // Monsters spawned in this wave, by type. In co-op each board has its own list, whose first number counts all types. Total
  // war uses only the second list.
  std::array<int, 9> SpawnCountList{}, SpawnCountList_CoopEnemy{};
  bool isRageMode = false;  // late waves: monsters walk faster, and two stronger bosses come at a time
  // Duels: monsters that each side still gets, one for each that has left the other side's field.
  int iSpawnStackCount_me = 0, iSpawnStackCount_you = 0;
  float fSpawnDealyTime_me = 0, fSpawnDealyTime_you = 0;
  OrderedMap<std::string, int> KillMonsterDict;  // kills, by monster id

  void Init(int mode);
  void InitSpawnTime();         // at each wave's start
  void resetWave(bool growHp);  // resets the counters of a wave; growHp: its monsters get more HP than before
  void close();

  // monstergenerate_spawn.cpp: each mode calls one of the SpawnProcess functions once a tick
  void SpawnProcess(float waveTimeLeft);
  void SpawnProcess_Coop();  // spawns on one board, and a little later on the other
  void SpawnProcess_randomtotalwar();
  void TutorialMonsterSpawn(int number);
  Node SpawnMonster(bool isme, int id, int indexid, int64_t hp, int rewardsp, int64_t maxHp);
  void SpawnForce(bool isme);
  void delaySpawnMonster(bool isme, int id, int64_t hp, int rewardsp, int damage);
  void SpawnSpreader(bool isme, int stargrade);
  std::array<int, 2> spreaders{};  // number sent to each side so far
  int64_t CalculateHP(int offset) const { return CalculateHP(offset, SpawnCountList[0]); }
  int64_t CalculateHP(int offset, int count) const;
  int64_t CalculateHP_Coop(int offset);
  int CalculateSP(int offset) const;

  // monstergenerate_boss.cpp
  std::pair<int64_t, int64_t> ClearFieldMonster_for_BossSpawn();  // returns their remaining HP, mine and theirs
  void SpawnBossForce(int64_t addHP, int64_t addEnemyHP);
  void SpawnBossForce(int bossKind, int64_t addHP, int64_t addEnemyHP);
  void SpawnBossForce_Coop();
  void SpawnBossForce_Coop(int bossKind);
  void SpawnBossForce_RandomTotalWar(int bossKind);
  bool hasBoss() const;      // true if a boss is on the field or on its way
  void finishSpawns();       // puts all monsters that are still coming on their path at once
  int findCoopBoss() const;  // the kind of the boss that ends these ten stages

  // monstergenerate_kills.cpp: the pool, and how monsters leave the field
  std::vector<Ref<Monster>> playerMonsterList, enemyMonsterList;  // living monsters, in order of spawning
  const std::vector<Ref<Monster>>& monsterList(bool isme) const { return isme ? playerMonsterList : enemyMonsterList; }
  const std::vector<Ref<Monster>>& monsterPool(bool isme) const { return isme ? myPool_ : theirPool_; }
  Ref<Monster> GetMonsterPrefab(bool isme);  // an idle one, or a new one
  void AddMonsterList(bool isme, Ref<Monster> monster);
  void DeleteMonsterList(bool isme, Ref<Monster> monster);
  void disableMonsterPool(bool isme);
  void ClearMonsterPool();
  void destroymonster(bool isme, Node monster, int heartBreak);          // 0 lives: it was killed; isme: plays its sound
  void remove(bool isme, int indexid, bool killed, bool includeBosses);  // by the serial number in another machine's message
  static void remove(Monster& monster, bool isForced = false);           // takes it off the field and returns it to the pool

  // The living monsters on the field. These lists are rebuilt every tick.
  const std::vector<Ref<Monster>>& targets(bool isme) const { return lists(isme).all; }
  Node findTopObject(bool isme, int index = 0) const;  // the monster nearest to its path's end; index 1: the next one
  Node findmonster_maxhp(bool isme) const;
  Node findnotexistbuff(bool isme, BattleManager::bufftype id) const;  // the nearest without it; if all have it, the nearest
  Node findmonster_random(int slot, bool isme) const;
  std::vector<Ref<Monster>> findmonster_random_multi(bool isme, int count, Node excluded) const;
  bool IsMonsterInField(bool isme) const;
  std::vector<Ref<Monster>> within(bool isme, Vec2 middle, float radius) const;  // world units
  Ref<Monster> FindMonsterByID(bool isme, int indexid) const;

  std::string TimeStream() const;        // modes_live/snapshot_stage.cpp
  std::string streams(bool isme) const;  // modes_live/snapshot_field.cpp
  std::string streams_Hp() const;

  void update() override;
  void onDestroy() override;

 private:
  struct Lists {
    std::vector<Ref<Monster>> all, byDistance, byHp;  // ordered by spawning, by distance walked, by HP
    bool occupied = false;                            // there are monsters, even if none can be hit
  };
  const Lists& lists(bool isme) const { return isme ? myLists_ : theirLists_; }
  bool collect(bool isme, std::vector<Ref<Monster>>& all) const;
  static void sort(std::vector<Ref<Monster>>& monsters, auto value);
  int row(int offset) const;  // of the monster table, in this mode's group
  float interval(int offset) const;
  void spawnOwed(bool isme);
  void spawnLater(float seconds, std::function<void()> spawn);
  Routine spawnAfter(int id, float seconds);
  void startBossEntrance(bool isme, Node boss);
  Node spawnBoss(bool isme, int kind, int serial, int64_t hp, int lives);
  Lists myLists_, theirLists_;
  std::vector<Ref<Monster>> myPool_, theirPool_;
  std::map<int, std::function<void()>> pendingSpawns_;  // delayed spawns, each with a number
  int lastPendingId_ = 0;
};
