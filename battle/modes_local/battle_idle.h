// The little battle behind the lobby: the dice of the deck keep a few monsters off, for ever and without a result.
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

  void init(Node page);  // it begins
  void stop();
  void join(int slot, Character_Idle& figure);  // takes the die of the current deck's slot

  Ref<Side> side(bool isme) const override { return isme ? my_player : Ref<player>(); }
  Node getcombattileobj(bool, int) const override { return {}; }
  std::vector<Node> getcombatdeckobj(bool) const override { return {}; }
  bool diceStop() const override { return stagetype == stage_type::none; }
  bool fieldStops() const override { return stagetype == stage_type::none; }
  void monsterGone(Monster& monster, int lives) override;

  void update() override;

 private:
  void earn(const Monster& monster);
  int64_t startTime = 0, updatechecktime_monstergenerate = 0;
};

namespace ProcessButton {

void StartBattle_Idle(Node page);  // the lobby page's "ScrollView"
void StopBattle_Idle();
void ReBattle_Idle();  // with the deck as it is now

}  // namespace ProcessButton
