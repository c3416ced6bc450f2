#include "battle/weapons/missile.h"

#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/guardian.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;

namespace {

const Registered<Missile> missile("Missile");
const Registered<missilemanager> manager("missilemanager");

// The special projectile that some shots deserve.
bool isSpecial(const Character& die, const Monster& target) {
  if (BattleManager::instance->battle_type == battletype::Idle) return false;
  switch (die.kind()) {
    case dicekind::ancient_warrior: return target.isBoss();
    case dicekind::elf_archer: return die.TotalAttackCount % 3 == 0;
    case dicekind::liz: return die.transformState == 2;
    case dicekind::tungguri: return die.TungguriFx.shown();
    default: return isWindSpirit(die.kind()) && die.transformState == 3;
  }
}

// Between players a castle strengthens its own dice.
float castleBonus(const player& owner, int dice) {
  if (BattleManager::instance->battle_type != battletype::pvp || owner.castle != cell(diceTemplate_::tribe, dice)) return 0;
  return (owner.getCastleBuff(int(playerinfo::castleBuff::buff_attack), monstergenerate::instance->WaveCount) +
          float(number(systemDataTemplateID_::caslteAttackDefault, parseInt(owner.castle) + 1))) /
         10000;
}

// What it carries, and from whom.
void load(Missile& missile, const Character& die, const missilemanager::Shot& shot, bool special) {
  const auto raised = [bonus = castleBonus(*die.side(), die.id)](auto value) {
    return value + saturate<decltype(value)>(bonus * float(value));
  };
  missile.hit = {.isme = die.isme,
                 .diceID = die.id,
                 .damage = raised(shot.damage),
                 .isCri = shot.isCri,
                 .DamageColor = parseColor(cell(diceTemplate_::effect_damage_RGB, die.id)),
                 .rune_SpriteName = std::string(shot.rune),
                 .tileindex = die.tileindex};
  missile.isDeath = shot.isDeath;
  missile.skill1Value = raised(shot.skills[0]);
  missile.skill2Value = raised(shot.skills[1]);
  missile.skill3Value = raised(shot.skills[2]);
  missile.skill4Value = raised(shot.skills[3]);
  missile.rune_addCriDmg = shot.addCriDmg;
  missile.shootCount = die.TotalAttackCount;
  missile.LastAttackCount = die.lastattackcount;
  missile.windSpiritState = die.transformState;
  missile.missilespeed = number(diceTemplate_::missilespeed, die.id);
  missile.IsGrardianMissile = false;
  missile.MakeHistory = special ? 1 : 2;
}

}  // namespace

// Projectiles hang below the screen's root, which outlives a battle.
Node missilemanager::take(std::string_view prefab, int index, auto fits) {
  for (const Node object : missiles_)
    if (const auto missile = object.get<Missile>();
        missile && !missile->isLife && missile->IndexId == index && fits(*missile)) {
      object.renew();
      return object;
    }
  if (prefab.size() < 2 || prefab == "None") return {};
  const std::string name = std::string(prefab.substr(0, prefab.size() - 2)) + formatText("{0:D2}", index % 100);
  const Node object = ProcessButton::GetProjectileEffectBase(name, ObjectPoolManager::instance->shotsNamed(name));
  const auto missile = object.get<Missile>();
  if (!missile) return {};
  missile->IndexId = index;
  missiles_.push_back(object);
  return object;
}

Node missilemanager::GetMissilePrefab(int diceId, int index) {
  return take(cell(diceTemplate_::missileprefabname, diceId), index,
              [&](const Missile& missile) { return !missile.IsGrardianMissile && missile.hit.diceID == diceId; });
}

Node missilemanager::GetGuardianMissilePrefab(int guardianId) {
  constexpr int ordinary = 101;  // apart from those of dice
  return take(cell(GuardianTemplate_::missilePrefab, guardianId), ordinary,
              [&](const Missile& missile) { return missile.IsGrardianMissile && missile.GrardianMissileId == guardianId; });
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

void missilemanager::onDestroy() {
  ClearMissilePool();
  CollisionObject::removeAll();
  Single::onDestroy();
}

void face(Node object, Vec2 way) {
  object.keepUpright(false);
  object.rotate(std::atan2(-way.y, -way.x) * float(180 / M_PI));
}

void showThrown(Node shot, int dice) {
  const Node toy = shot.findOptional("Toy");
  if (toy) toy.sprite("", "Toy" + std::string(cell(diceTemplate_::icon, dice).substr(4)));  // of "Dice_8"
}

void missilemanager::fireMissile(Character& die, Node aim, const Shot& shot) {
  const auto target = aim.get<Monster>();
  const bool empty = shot.damage == 0 && std::ranges::count(shot.skills, 0) == std::ssize(shot.skills);
  if (!target || empty) return;
  const auto battle = BattleManager::instance;
  const auto pool = ObjectPoolManager::instance;
  const auto owner = die.side();
  if (isRune(shot.rune) && number(systemDataTemplateID_::FieldRuneSpawnNextExp, 1) == 2)
    owner->GainTileRuneExp(die.tileindex, 1);

  const bool special = isSpecial(die, *target);
  const Node object = GetMissilePrefab(die.id, special ? 2 : 1);
  const auto missile = object.get<Missile>();
  if (!missile) return;
  showThrown(object, die.id);
  pool->GetPrefab(isWindSpirit(die.kind()) && die.transformState == 3 ? "Shoot_lv02" : "Shoot_lv01", die.node(), 1);
  if (special && die.kind() == dicekind::elf_archer) battle->addfx_notgrid(die.node().parent(), "SArrow_sign_lv01", 5);

  load(*missile, die, shot, special);
  Vec2 from = die.node().parent().world();
  if (shot.spread) {  // which decides when it lands: alike on both machines of a live battle
    const float turn = 2.4f * float(die.TotalAttackCount + shot.spread);
    const Vec2 beside = Vec2{std::cos(turn), std::sin(turn)} * 0.05f;
    from += die.isme ? beside : BattleMode::current->mirrored(beside);
  }
  missile->launch(from, aim);
  if (die.kind() == dicekind::photo_cannon) {  // light needs no time
    object.placeWorld(aim.world());
    for (const char* trail : {"Sprite (1)", "P_sq_electronic_a01 (3)"}) object.findOptional(trail).hide();
  }
}

void missilemanager::GuardianFireMissile(Guardian& guardian, Node target, int64_t damage, bool isCri) {
  if (damage == 0 || !target) return;
  const int id = guardian.GuardianInfo[0];
  const auto missile = GetGuardianMissilePrefab(id).get<Missile>();
  if (!missile) return;
  missile->hit = {.damage = damage, .isCri = isCri};
  missile->IsGrardianMissile = true;
  missile->GrardianMissileId = id;
  missile->missilespeed = number(GuardianTemplate_::missileSpeed, id);
  missile->launch(guardian.node().world(), target);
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
  if (!isLife || !battle || battle->stands()) return;
  if (!BattleMode::current || BattleMode::current->fieldStops()) return end();
  if (!targetMon || !targetMon->isfield || targetMon->hp <= 0 || targetMon->indexid != TargetId) {
    battle->addfx_notgrid(node(), "Faild_Exp_lv01", 5);
    return end();
  }
  const Vec2 at = node().world(), to = targetobj.world(), way = (to - at).direction();
  const Vec2 next = at + way * Clock::delta() * TransformDistance(float(missilespeed));
  node().placeWorld(next);
  face(node(), way);
  if (battle->battle_type == battletype::Idle && distance(vStartPosition, next) > 1)
    return end();  // it stays in its little field
  if (!Vec3DistanceOverCheck(vStartPosition, next, to)) return;
  strike();
  end();
}
