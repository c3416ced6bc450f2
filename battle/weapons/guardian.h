// Guardians stand beside the board in the punitive war and shoot at monsters.
#pragma once
#include "battle/base/battle_manager.h"
#include "engine/single.h"
#include "wire/account.h"

class Guardian : public Component {
 public:
  enum class tagTargetType { FIRST = 1, MAXHP, RANDOM };

  std::array<int, size_t(wire::ST_Inventory_GuardianInfo::max)> GuardianInfo{};  // its inventory row
  int AttackType = 1, AttackDamage = 0, AttackCritical = 0;
  int AttackSpeed = 0;  // ms between two shots
  int64_t MissileTime = 0;
  bool IsGuaridnaDisable = false;  // despite its name: true if the slot holds a guardian
  Node targetObject;

  void Init(std::span<const std::string> row);
  void SetGuardianData(int guardianId);
  void setOccupied(bool on);  // shows its portrait, or an empty slot
  void ResetAttackSpeed();
  void Action_Update();
  void ready() override { ResetAttackSpeed(); }

 private:
  void fire(Node target, int64_t damage, bool isCri);
};

class GuardianManager : public Single<GuardianManager, Component, false> {
 public:
  static constexpr Order order = Order::managers;

  std::array<Ref<Guardian>, 10> playerGuardianInfo;
  void SetGuardianPunishBattleInit();
  void SetGuardianUserData();
  void update() override;
};
