// Punitive war: the dice of a saved deck stand on fixed tiles, and guardians help them. A stage's monsters follow a
// schedule. All of them must be killed in time, and none may get through.
#pragma once
#include "battle/enemies/monster.h"
#include "battle/frame/battle_frame.h"
#include "engine/single.h"

class Battle_PunitiveWar : public Single<Battle_PunitiveWar, BattleFrame> {
 public:
  enum class stage_type { none, normal, finish, bosstime, tolobby, startwave, timeover, clear };

  struct MonsterSpawnInfo {
    Monster::Kind kind;
    int64_t iHP = 0;
    float fSpawnTime = 0;  // seconds after the stage's start
  };

  stage_type stagetype = stage_type::none;
  int iCurrentStage = 1;
  int iKillCount = 0;
  float fWaveTime = 0, fWaveEndTime = 0;   // seconds
  std::vector<MonsterSpawnInfo> schedule;  // monsters that are still to come

  void init(Node screen) override;  // the account's current stage
  bool isReady() const override { return true; }
  void begin() override { changestage(stage_type::startwave); }
  void changestage(stage_type type);

  Node getcombattileobj(bool isme, int index) const override;
  std::vector<Node> getcombatdeckobj(bool) const override { return {}; }
  void updateDeckDiceinfo() override {}
  void onMonsterGone(Monster& monster, int lives) override;
  bool areDiceStopped() const override { return isOver(); }
  bool isFieldStopped() const override { return isOver(); }
  void giveUp() override { changestage(stage_type::finish); }

  void update() override;

 protected:
  bool allows(bool, Button) const override { return false; }
  void leave() override;

 private:
  bool isOver() const;
  void InitField();
  void Spawn_init();
  void Spawn_Update();
  void showTime() const;
  Routine StartWave();
  void showResult(bool won);
};
