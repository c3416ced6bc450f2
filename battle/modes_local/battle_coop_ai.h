// Co-op with a computer partner: both clear stages on two boards until one monster gets through. Each stage adds keys.
#pragma once
#include "battle/frame/battle_frame.h"
#include "engine/single.h"

class Battle_coop_ai : public Single<Battle_coop_ai, BattleFrame> {
 public:
  enum class stage_type { none, readyToStart, Tutorial, startwave, normal, bossspawn, bosstime, finish };
  stage_type stagetype = stage_type::none;
  bool isTutorial = false;  // lessons, two stages and a closing text

  void init(Node screen) override;  // also asks the server for a partner
  bool awaitsOpponent() const override { return stagetype == stage_type::none; }
  bool isReady() const override { return stagetype == stage_type::readyToStart; }
  void begin() override { changestage(isTutorial ? stage_type::Tutorial : stage_type::startwave); }
  void changestage(stage_type type);

  void onMonsterGone(Monster& monster, int lives) override;
  void onBossEntered(bool isme) override;
  bool areDiceStopped() const override { return stagetype == stage_type::finish; }
  bool isFieldStopped() const override { return stagetype == stage_type::finish; }
  bool isOtherBoardRotated() const override { return false; }

  void update() override;

 protected:
  void onOpponentReady() override;
  bool allows(bool isme, Button button) const override;
  void leave() override;

 private:
  Routine showFirstLessons();
  Routine showLastLesson();
  Routine showLesson(const char* lesson);
  Routine StartWave();
  void reportStage();

  Node lessons_;
};
