#include "battle/weapons/missile.h"

#include "battle/base/object_pool.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;

namespace {

const Registered<Missile> missile("Missile");
const Registered<missilemanager> manager("missilemanager");

}  // namespace

// Returns an idle projectile, or a new one.
Node missilemanager::acquire(std::string_view prefab, int index, auto matches) {
  for (const Node object : missiles_)
    if (const auto missile = object.get<Missile>();
        missile && !missile->isLife && missile->IndexId == index && matches(*missile)) {
      object.requeueUpdates();
      return object;
    }
  if (prefab.size() < 2 || prefab == "None") return {};
  const std::string name = std::string(prefab.substr(0, prefab.size() - 2)) + formatText("{0:D2}", index % 100);
  const Node object = ProcessButton::GetProjectileEffectBase(name, ObjectPoolManager::instance->missileParent(name));
  const auto missile = object.get<Missile>();
  if (!missile) return {};
  missile->IndexId = index;
  missiles_.push_back(object);
  return object;
}

Node missilemanager::GetMissilePrefab(int diceId, int index) {
  return acquire(cell(diceTemplate_::missileprefabname, diceId), index,
                 [&](const Missile& missile) { return !missile.IsGrardianMissile && missile.hit.diceID == diceId; });
}

Node missilemanager::GetGuardianMissilePrefab(int guardianId) {
  constexpr int guardianIndex = 101;  // an index that no die uses
  return acquire(cell(GuardianTemplate_::missilePrefab, guardianId), guardianIndex, [&](const Missile& missile) {
    return missile.IsGrardianMissile && missile.GrardianMissileId == guardianId;
  });
}

void missilemanager::disableMissilePool() {
  for (const Node object : missiles_)
    if (const auto missile = object.get<Missile>()) missile->isLife = false, object.hide();
}

void missilemanager::ClearMissilePool() {
  for (const Node object : std::exchange(missiles_, {})) destroy(object);
}

void missilemanager::close() {
  stopRoutines();
  ClearMissilePool();
  CollisionObject::removeAll();
  ObjectPoolManager::instance->ClearPool();
}

// Projectiles hang below the screen's root, which outlives a battle.
void missilemanager::onDestroy() {
  ClearMissilePool();
  CollisionObject::removeAll();
  Single::onDestroy();
}

void face(Node object, Vec2 direction) {
  object.keepUpright(false);
  object.rotate(std::atan2(-direction.y, -direction.x) * float(180 / M_PI));
}

void showEmblem(Node shot, int dice) {
  const Node toy = shot.findOptional("Toy");
  if (toy) toy.sprite("", "Toy" + std::string(cell(diceTemplate_::icon, dice).substr(4)));  // "Dice_8" becomes "Toy_8"
}

void Missile::launch(Vec2 from, Node target) {
  targetobj = target;
  targetMon = target.get<Monster>();
  TargetId = targetMon->indexid;
  vStartPosition = from;
  isLife = true;
  node().placeWorld(from);
  face(node(), target.world() - from);
  node().show();
}

void Missile::end() {
  isLife = false;
  node().hide();
}

void Missile::update() {
  const auto battle = BattleManager::instance;
  if (!isLife || !battle || battle->isOnHold()) return;
  if (!BattleMode::current || BattleMode::current->isFieldStopped()) return end();
  if (!targetMon || !targetMon->isfield || targetMon->hp <= 0 || targetMon->indexid != TargetId) {
    battle->addfx_notgrid(node(), "Faild_Exp_lv01", 5);
    return end();
  }
  const Vec2 at = node().world(), to = targetobj.world(), direction = (to - at).direction();
  const Vec2 next = at + direction * Clock::delta() * TransformDistance(float(missilespeed));
  node().placeWorld(next);
  face(node(), direction);
  if (battle->battle_type == battletype::Idle && distance(vStartPosition, next) > 1)
    return end();  // it doesn't leave the idle battle's small field
  if (!Vec3DistanceOverCheck(vStartPosition, next, to)) return;
  node().placeWorld(to);
  strike();
  end();
}
