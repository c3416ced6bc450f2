// A duel against a computer player: waves of monsters for both sides, a boss at each wave's end, until one castle falls.
// The two tutorial battles are duels as well (tutorial.h).
#pragma once
#include "battle/frame/battle_frame.h"
#include "engine/single.h"

class Battle_single : public Single<Battle_single, BattleFrame> {
 public:
  enum class stage_type {
    none,
    readyToStart,
    Tutorial_ReadyToStart,
    Tutorial,
    startwave,
    normal,
    bossspawn_prevReaction,
    bossspawn,
    bosstime,
    finish,
    giveUp,
    tolobby,
  };
  stage_type stagetype = stage_type::none;
  bool isTutorialBattle = false, isTutorialBattleReal = false;
  bool isLesson() const { return isTutorialBattle || isTutorialBattleReal; }

  void init(Node screen) override;  // also asks the server for an opponent
  bool awaitsOpponent() const override { return stagetype == stage_type::none; }
  bool isReady() const override { return stagetype == stage_type::readyToStart; }
  void begin() override { changestage(stage_type::startwave); }
  void changestage(stage_type type);
  Routine delayedChangeState(stage_type state, float delayTime);

  void onMonsterGone(Monster& monster, int lives) override;
  bool canMerge(const Character&, const Character&) const override;
  bool isPausedByLesson() const override;
  bool lessonChoosesKind(Character& target, int& newKind) override;
  void onLifeLost() override;
  void giveUp() override;
  void onBossEntered(bool isme) override;
  bool areDiceStopped() const override { return isOver(); }
  bool isFieldStopped() const override { return isOver(); }

  void update() override;

 protected:
  void onOpponentReady() override;
  bool allows(bool isme, Button button) const override;
  int chooseTile(player& owner) override { return chooseTileByRunes(owner); }
  void adjustSummon(const player& owner, int& tile, int& slot) override;
  bool summon(player& owner) override;
  bool powerUp(player& owner, int slot) override;
  bool fireSkill(player& owner, int slot) override;
  void leave() override;

 private:
  bool isOver() const;  // the result is final
  void setUpDummy();
  void updateComputer();
  Routine StartWave();
  void finish(stage_type before);

  bool runesExplained_ = false;
};
