// Co-op with a live partner: both clear stages on two boards until one monster gets through. The server controls the stages.
#pragma once
#include "battle/modes_live/live_battle.h"
#include "engine/single.h"

class Battle_coop : public Single<Battle_coop, LiveBattle> {
 public:
  bool willDie = false;  // a monster got through on this machine; the server decides what follows

  int mode() const override { return Fight::coop; }
  void init(Node screen) override;
  void onSetUpReceived(player& side) override;

  void onMonsterGone(Monster& monster, int lives) override;
  void onBossEntered(bool isme) override;
  bool isOtherBoardRotated() const override { return false; }

 protected:
  bool canEnter(stage_type type) const override;
  void enterStage(stage_type type) override;
  Node openResult(bool gaveUp, std::string_view quitter) override;
  void updateRunning() override;
  bool isFieldCleared() const override;
  Report readyReport() const override { return Report::pt_waitForStart_coop; }
  void sendStageReport() const override;
  void payForSummon(player& owner) override { owner.GainSP(-owner.sp_button, false); }
  int chooseTile(player& owner) override { return chooseTileByRunes(owner); }
  void leave() override;

 private:
  Routine StartWavePrevAction();
};
