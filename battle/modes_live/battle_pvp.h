// A duel with another player: waves of monsters for both sides, a boss at each wave's end, until one castle falls.
#pragma once
#include "battle/modes_live/live_battle.h"
#include "engine/single.h"

class Battle_pvp : public Single<Battle_pvp, LiveBattle> {
 public:
  int64_t monsterHpSum = 0, monsterHpSum_Enemy = 0;  // remaining HP of both fields when the bosses were called

  int mode() const override { return Fight::duel; }
  void init(Node screen) override;
  void onSetUpReceived(player& side) override;

  void onMonsterGone(Monster& monster, int lives) override;
  void onLifeLost() override;
  void onBossEntered(bool isme) override;
  void giveUp() override;

 protected:
  bool canEnter(stage_type type) const override;
  void enterStage(stage_type type) override;
  Node openResult(bool gaveUp, std::string_view quitter) override;
  void updateRunning() override;
  bool isFieldCleared() const override;
  Report readyReport() const override { return Report::pt_waitForStart; }
  void sendStageReport() const override;
  int chooseTile(player& owner) override { return chooseTileByRunes(owner); }

 private:
  Routine StartWave();
  Routine prepareBosses();  // first, spirits of the fallen monsters fly to the bosses
};
