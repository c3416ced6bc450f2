// Total war: the player defends two boards with one deck, the upper one against waves of monsters, the lower one against
// their bosses. Lives can move between the boards. The war ends when a board has none left; the wave reached counts.
#pragma once
#include "battle/frame/battle_frame.h"
#include "battle/results/fight.h"
#include "engine/single.h"

class Battle_RandomTotalWar : public Single<Battle_RandomTotalWar, BattleFrame> {
 public:
  enum class stage_type { normal = 1, finish = 3, tolobby, bossselect };
  stage_type stagetype{};
  int wave = 0;
  bool isDamageWave = false;  // a monster of the upper board got through in this wave

  void init(Node screen) override;
  bool isReady() const override { return true; }
  void begin() override { changestage(stage_type::bossselect); }
  void changestage(stage_type type);
  fight::Result makeReport() const;  // battle_total_war_result.cpp, like openBox()
  void openBox(bool empty);          // opens the box in the result; the reward appears above it
  void processHP();          // the upper board gains a life; at five, it trades four of them for one on the lower board
  void processHP_reverse();  // if the upper board has no life left, it gets five for one of the lower board

  std::vector<Node> getcombatdeckobj(bool isme) const override;
  void swapBoards(bool swapped) override;
  int powerUpCost(int level) const override { return level * 100; }
  void updateDeckDiceinfo() override;
  void combineMonster(Node dragged, Node target) override;
  bool canMerge(const Character& dragged, const Character& target) const override;
  void onMonsterGone(Monster& monster, int lives) override;
  void onLifeLost() override;
  void giveUp() override { changestage(stage_type::finish); }
  bool areDiceStopped() const override { return stagetype == stage_type::finish; }
  bool isFieldStopped() const override { return stagetype == stage_type::finish; }

  void update() override;

 protected:
  bool allows(bool isme, Button button) const override;
  bool summon(player& owner) override;
  void leave() override;

 private:
  void makeDeck();
  int getRandomDice(std::span<const int> excluded) const;
  void updateGuide();
  void showLives() const;
  bool allSpawned() const;  // all monsters of this wave
  void earnBossSp();        // SP for each second that the boss is alive
  void chooseBoss() const;
  Routine Boss_Select_MonsterFieldCheck();
  void showResult();  // battle_total_war_result.cpp

  bool needsGuide_ = false;  // the player's first total war has a guide
  bool isProcessHp = false;  // the upper board has already gained a life in this wave
};
