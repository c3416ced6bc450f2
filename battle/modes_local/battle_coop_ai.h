// Two friends against the night: the player and a computer partner clear stage after stage on two boards, until a single
// monster gets through. The further they come, the more keys they earn.
#pragma once
#include "battle/frame/battle_frame.h"
#include "engine/single.h"

class Battle_coop_ai : public Single<Battle_coop_ai, BattleFrame> {
 public:
  enum class stage_type { none, readyToStart, Tutorial, startwave, normal, bossspawn, bosstime, finish };
  stage_type stagetype = stage_type::none;
  bool isTutorial = false;  // lessons, two stages, and closing words

  void init(Node screen) override;  // then the server names a partner
  bool awaitsOpponent() const override { return stagetype == stage_type::none; }
  bool isReady() const override { return stagetype == stage_type::readyToStart; }
  void begin() override { changestage(isTutorial ? stage_type::Tutorial : stage_type::startwave); }
  void changestage(stage_type type);

  void monsterGone(Monster& monster, int lives) override;
  void bossEntered(bool isme) override;
  bool diceStop() const override { return stagetype == stage_type::finish; }
  bool fieldStops() const override { return stagetype == stage_type::finish; }
  bool turned() const override { return false; }

  void update() override;

 protected:
  void opponentReady() override;
  bool allows(bool isme, Button button) const override;
  void leave() override;

 private:
  Routine greet();  // the lessons of the tutorial
  Routine sayGoodbye();
  Routine say(const char* lesson);
  Routine StartWave();
  void reportStage();

  Node lessons_;
};
