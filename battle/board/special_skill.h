// Special skills. Merges charge the gauges of the deck; a skill can be fired when its gauge is full.
#pragma once
#include "battle/base/hit.h"
#include "battle/board/character.h"
#include "engine/single.h"

class SpecialSkillManager : public Single<SpecialSkillManager> {
 public:
  static constexpr Order order = Order::managers;

  bool isMy_AwakeGodsTears8BayBuffOn = false, isEnemy_AwakeGodsTears8BayBuffOn = false;

  // In a lesson, one merge fills the whole gauge, and it fills faster.
  void SpecialSkillStackCountUpCoroutine(bool isme, int diceId, Vec2 from, int stargrade, bool lesson = false);
  void updateSpecialSkill(bool isme, int slot, int need);
  void setCharge(bool isme, int slot, int count);  // from a snapshot
  void OnSpecialSkillReady(bool isme, int slot, bool on);
  void OnFreeSpecialSkillReady(bool isme, bool on);
  bool FireSpecialSkillCoroutine(bool isme, int slot);     // false: there is no monster to hit, or no die to help
  bool setTimedSkill(bool isme, int slot, float seconds);  // starts a timed skill, or ends it (0); false: it isn't timed
  void finishFlights();  // for a snapshot, which can't contain them: shots and orbs land at once, and no more bombs fall
  void release();        // ends all skills with the battle

 private:
  struct Skill {
    Hit hit;
    float radius, seconds;  // world units; how long it stuns or silences
  };
  struct Orb {  // on its way from a merge to the deck
    bool isme = true;
    int slot = 0, gain = 0;
    bool hasArrived = false;
  };
  Routine charge(std::shared_ptr<Orb> orb, Vec2 from, bool lesson);
  static void arrive(Orb& orb);
  struct Flight {
    Skill skill;
    Vec2 to;
    bool over = false;
  };
  Routine shoot(std::shared_ptr<Flight> flight, Vec2 from, float seconds);
  void strike(Flight& flight);
  Routine bomb(Skill skill);
  Routine countDown(bool isme, int slot, float seconds);
  Routine runNarserdSkill(bool isme, int slot, float seconds);
  Routine runGodsTearsSkill(bool isme, int slot, float seconds);
  std::vector<std::shared_ptr<Orb>> orbs_;
  std::array<std::array<RoutineRef, 5>, 2> timedSkills_;  // running timed skills, by side and slot
  std::vector<std::shared_ptr<Flight>> flights_;
  std::vector<RoutineRef> bombs_;
};
