// The idle battle behind the lobby: the deck's dice shoot at a few monsters, without an end or a result.
#pragma once
#include "battle/board/character_idle.h"
#include "engine/single.h"

class Battle_Idle : public Single<Battle_Idle, BattleMode> {
 public:
  enum class stage_type { none, normal };
  static constexpr int maxMonsterCount = 3;

  stage_type stagetype = stage_type::none;
  Ref<player> my_player;
  int monsterindex = 0;

  void init(Node page);  // starts the battle
  void stop();
  void join(int slot, Character_Idle& figure);  // gives the figure the die in that slot of the deck

  Ref<Side> side(bool isme) const override { return isme ? my_player : Ref<player>(); }
  Node getcombattileobj(bool, int) const override { return {}; }
  std::vector<Node> getcombatdeckobj(bool) const override { return {}; }
  bool areDiceStopped() const override { return stagetype == stage_type::none; }
  bool isFieldStopped() const override { return stagetype == stage_type::none; }
  void onMonsterGone(Monster& monster, int lives) override;

  void update() override;

 private:
  void spawnCoins(const Monster& monster);
  int64_t startTime = 0, updatechecktime_monstergenerate = 0;
};

namespace ProcessButton {

void StartBattle_Idle(Node page);  // the lobby page's "ScrollView"
void StopBattle_Idle();
void ReBattle_Idle();  // restarts it with the current deck

}  // namespace ProcessButton
