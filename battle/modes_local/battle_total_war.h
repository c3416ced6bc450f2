// Total war: the player holds two boards with one deck, the upper one against waves of monsters, the lower one against their
// bosses. Lives pass from one to the other. It goes on until a board has none left; the wave that was reached counts.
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
  fight::Result reported() const;  // battle_total_war_result.cpp, as the next one
  void openBox(bool empty);        // what was in it comes into view above the result
  void processHP();                // the upper board gains a life, and gives one away when it has five
  void processHP_reverse();        // the lower board gives a life for five when the upper one has none

  std::vector<Node> getcombatdeckobj(bool isme) const override;
  void turnBoards(bool turned) override;
  int powerUpCost(int level) const override { return level * 100; }
  void updateDeckDiceinfo() override;
  void combineMonster(Node dragged, Node target) override;
  bool merges(const Character& dragged, const Character& target) const override;
  void monsterGone(Monster& monster, int lives) override;
  void lifeLost() override;
  void giveUp() override { changestage(stage_type::finish); }
  bool diceStop() const override { return stagetype == stage_type::finish; }
  bool fieldStops() const override { return stagetype == stage_type::finish; }

  void update() override;

 protected:
  bool allows(bool isme, Button button) const override;
  bool summon(player& owner) override;
  void leave() override;

 private:
  void makeDeck();
  int getRandomDice(std::span<const int> before) const;
  void guide();
  void showLives() const;
  bool allSpawned() const;  // of this wave
  void earn();              // each second that the boss stands
  void chooseBoss() const;
  Routine Boss_Select_MonsterFieldCheck();
  void showResult();  // battle_total_war_result.cpp

  bool teaches_ = false;     // the first one tells whose the boards are
  bool isProcessHp = false;  // the upper board has gained its life of this wave
};
