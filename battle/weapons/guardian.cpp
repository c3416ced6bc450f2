#include "battle/weapons/guardian.h"

#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "core/guardians.h"
#include "core/playerinfo.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace {
const Registered<Guardian> guardian("Guardian");
const Registered<GuardianManager> manager("GuardianManager");
}  // namespace

void Guardian::Init(std::span<const std::string> row) {
  if (row.size() > GuardianInfo.size()) return;
  for (size_t i = 0; i < row.size(); ++i) GuardianInfo[i] = readInt(row[i]).value_or(GuardianInfo[i]);
  SetGuardianData(GuardianInfo[0]);
}

void Guardian::SetGuardianData(int id) {
  using C = GuardianTemplate_;
  const auto bonus = [id](int stat) { return ProcessButton::GetGuardianAddAbilityStat(id, stat); };
  AttackDamage = number(C::damage, id) + bonus(0);
  AttackSpeed = number(C::attackSpeed, id) - bonus(1);  // milliseconds between two shots
  AttackCritical = number(C::critical, id) + bonus(2);
  AttackType = number(C::type, id);
}

void Guardian::setOccupied(bool on) {
  IsGuaridnaDisable = on;
  node().show("GuardianPortrait", on);
  node().show("NoGuardian", !on);
}

void Guardian::ResetAttackSpeed() { MissileTime = BattleManager::now() - AttackSpeed; }

void Guardian::Action_Update() {
  const auto battle = BattleManager::instance;
  if (!IsGuaridnaDisable || AttackSpeed < 1 || battle->isOnHold() || BattleMode::current->isFieldStopped()) return;
  if (BattleManager::now() <= MissileTime + AttackSpeed) return;
  MissileTime += AttackSpeed;
  const auto monsters = monstergenerate::instance;
  switch (tagTargetType(AttackType)) {
    case tagTargetType::MAXHP: targetObject = monsters->findmonster_maxhp(true); break;
    case tagTargetType::RANDOM: {
      const auto& all = monsters->targets(true);
      targetObject = all.empty() ? Node() : all[size_t(ruleRandom.range(0, int(all.size())))].node();
      break;
    }
    default: targetObject = monsters->findTopObject(true);
  }
  const bool isCri = ruleRandom.range(0, 10000) < AttackCritical;
  fire(targetObject, AttackDamage * (isCri ? ProcessButton::guardianCriticalHit : 1), isCri);
}

void Guardian::fire(Node target, int64_t damage, bool isCri) {
  if (damage == 0 || !target) return;
  const int id = GuardianInfo[0];
  const auto missile = missilemanager::instance->GetGuardianMissilePrefab(id).get<Missile>();
  if (!missile) return;
  missile->hit = {.damage = damage, .isCri = isCri};
  missile->IsGrardianMissile = true;
  missile->GrardianMissileId = id;
  missile->missilespeed = number(GuardianTemplate_::missileSpeed, id);
  missile->launch(node().world(), target);
}

void GuardianManager::SetGuardianPunishBattleInit() {
  const Node slots = node().find("Guardian/Grid");
  for (size_t i = 0; i < playerGuardianInfo.size(); ++i) {
    const Node slot = slots.child(int(i));
    if (!slot) break;
    playerGuardianInfo[i] = slot.get<Guardian>() ? slot.get<Guardian>() : slot.add<Guardian>();
    playerGuardianInfo[i]->setOccupied(false);
  }
  SetGuardianUserData();
}

void GuardianManager::SetGuardianUserData() {
  const auto placed = split(playerinfo::Data_string[playerinfo::ST_characterdata_string::punitiveGuardian], '#');
  for (size_t i = 0; i < placed.size() && i < playerGuardianInfo.size(); ++i) {
    const auto guardian = playerGuardianInfo[i];
    const auto* row = playerinfo::inventory_Guardian.find(readInt(placed[i]).value_or(0));
    if (!guardian || !row) continue;
    guardian->Init({row->begin(), row->end()});
    guardian->setOccupied(true);
  }
}

void GuardianManager::update() {
  if (!BattleManager::instance || BattleManager::instance->battle_type != BattleManager::battletype::punitiveWar) return;
  for (const auto& guardian : playerGuardianInfo)
    if (guardian) guardian->Action_Update();
}
