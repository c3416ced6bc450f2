// Special skills: merges charge the deck's gauges; a full one fires.
#pragma once
#include "battle/board/character.h"

class SpecialSkillManager : public Component {
 public:
  static constexpr Order order = Order::managers;
  inline static Ref<SpecialSkillManager> instance;

  bool isMy_AwakeGodsTears8BayBuffOn = false, isEnemy_AwakeGodsTears8BayBuffOn = false;

  void SpecialSkillStackCountUpCoroutine(bool isme, int diceId, Vec2 from, int stargrade, float gaugeSpeed, bool tutorial);
  void updateSpecialSkill(bool isme, int slot, int need);
  void OnSpecialSkillReady(bool isme, int slot, bool on);
  void OnFreeSpecialSkillReady(bool isme, bool on);
  void FireSpecialSkillCoroutine(bool isme, int slot);
  void release();                                    // ends timed modes with the battle

  void awake() override;
  void onDestroy() override;
};
