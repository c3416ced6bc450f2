// Brings the monsters: waves that grow, bosses, and what one side owes the other. Keeps the lists that everybody aims by.
#pragma once
#include "battle/enemies/monster.h"
#include "core/fields.h"
#include "engine/single.h"
#include "wire/fight.h"

class monstergenerate : public Single<monstergenerate> {
 public:
  static constexpr Order order = Order::managers;

  int CurrentMode = wire::duel;            // whose monsters come
  int WaveCount = 0;                       // 1: the first
  static constexpr int mostWaves = 10000;  // that are believed of a message
  int64_t WaveDefaultHP = 0, LastSpawndMonsterHP = 0;
  float WaveTime = 0;  // seconds: co-op, since the last monster came; total war, since the wave began
  float StartSpawnTime = 0;
  std::array<float, 3> SpawnMonsterTime{};
  int SpawnTotalCount = 0, SpawnCount = 0;
  int SpawnTotalCountPlayer = 0, SpawnTotalCountEnemy = 0;  // numbers of those that come in turn, as owed ones do
  std::array<int, 9> SpawnCountList{}, SpawnCountList_CoopEnemy{};
  bool isRageMode = false;                                // two bosses a time
  int iSpawnStackCount_me = 0, iSpawnStackCount_you = 0;  // owed monsters
  float fSpawnDealyTime_me = 0, fSpawnDealyTime_you = 0;
  OrderedMap<std::string, int> KillMonsterDict;  // by monster id

  void Init(int mode);
  void InitSpawnTime();         // at each wave's start
  void resetWave(bool growHp);  // the counters of a wave; from the second on its monsters grow
  void close();

  // monstergenerate_spawn.cpp: once a tick, by the mode
  void SpawnProcess(float waveTimeLeft);
  void SpawnProcess_Coop();  // to one board, and a little later to the other
  void SpawnProcess_randomtotalwar();
  void TutorialMonsterSpawn(int number);
  Node SpawnMonster(bool isme, int id, int indexid, int64_t hp, int rewardsp, int64_t maxHp);
  void SpawnForce(bool isme);
  void delaySpawnMonster(bool isme, int id, int64_t hp, int rewardsp, int damage);
  void SpawnSpreader(bool isme, int stargrade);
  std::array<int, 2> spreaders{};  // that have come to each side
  int64_t CalculateHP(int offset) const { return CalculateHP(offset, SpawnCountList[0]); }
  int64_t CalculateHP(int offset, int count) const;
  int64_t CalculateHP_Coop(int offset);
  int CalculateSP(int offset) const;

  // monstergenerate_boss.cpp
  std::pair<int64_t, int64_t> ClearFieldMonster_for_BossSpawn();  // the HP that was left, mine and theirs
  void SpawnBossForce(int64_t addHP, int64_t addEnemyHP);
  void SpawnBossForce(int bossKind, int64_t addHP, int64_t addEnemyHP);
  void SpawnBossForce_Coop();
  void SpawnBossForce_Coop(int bossKind);
  void SpawnBossForce_RandomTotalWar(int bossKind);
  bool bossComes() const;  // or is there
  void bringAll();         // those that are still coming stand on their path at once
  int findCoopBoss();

  // monstergenerate_kills.cpp: the pool, and who leaves the field
  std::vector<Ref<Monster>> playerMonsterList, enemyMonsterList;  // those that live, in order of spawning
  const std::vector<Ref<Monster>>& monsterList(bool isme) const { return isme ? playerMonsterList : enemyMonsterList; }
  const std::vector<Ref<Monster>>& monsterPool(bool isme) const { return isme ? myPool_ : theirPool_; }
  Ref<Monster> GetMonsterPrefab(bool isme);  // an idle one
  void AddMonsterList(bool isme, Ref<Monster> monster);
  void DeleteMonsterList(bool isme, Ref<Monster> monster);
  void disableMonsterPool(bool isme);
  void ClearMonsterPool();
  void destroymonster(bool isme, Node monster, int heartBreak);      // 0 lives: a kill
  void remove(bool isme, int indexid, bool killed, bool bossesToo);  // by its serial, as a peer's message names it
  static void remove(Monster& monster, bool isForced = false);       // off the field and back into the pool

  // Alive, on the field; rebuilt every tick.
  const std::vector<Ref<Monster>>& targets(bool isme) const { return lists(isme).all; }
  Node findTopObject(bool isme, int index = 0) const;  // nearest to the end of its path
  Node findmonster_maxhp(bool isme) const;
  Node findnotexistbuff(bool isme, BattleManager::bufftype id) const;
  Node findmonster_random(int slot, bool isme) const;
  std::vector<Ref<Monster>> findmonster_random_multi(bool isme, int count, Node without) const;
  bool IsMonsterInField(bool isme) const;
  std::vector<Ref<Monster>> within(bool isme, Vec2 middle, float reach) const;  // world units
  Ref<Monster> FindMonsterByID(bool isme, int indexid) const;

  std::string TimeStream() const;        // modes_live/snapshot_stage.cpp
  std::string streams(bool isme) const;  // modes_live/snapshot_field.cpp
  std::string streams_Hp() const;

  void update() override;
  void onDestroy() override;

 private:
  struct Lists {
    std::vector<Ref<Monster>> all, byWay, byHp;  // in order of spawning, nearest to the end first, strongest first
    bool occupied = false;                       // somebody is there, perhaps only to leave
  };
  const Lists& lists(bool isme) const { return isme ? mine_ : theirs_; }
  bool collect(bool isme, std::vector<Ref<Monster>>& all) const;
  static void sort(std::vector<Ref<Monster>>& monsters, auto value);
  int row(int offset) const;  // of the table, in the group of this mode
  float interval(int offset) const;
  void spawnOwed(bool isme);
  void comeLater(float seconds, std::function<void()> come);
  Routine waitFor(int coming, float seconds);
  void enterBoss(bool isme, Node boss);
  Node spawnBoss(bool isme, int kind, int serial, int64_t hp, int lives);
  Lists mine_, theirs_;
  std::vector<Ref<Monster>> myPool_, theirPool_;
  std::map<int, std::function<void()>> coming_;  // who comes in a moment, by a number
  int lastComing_ = 0;
};
