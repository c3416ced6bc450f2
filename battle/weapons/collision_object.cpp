#include "battle/weapons/collision_object.h"

#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/tween.h"
#include "engine/widget.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"

using namespace GameDataManager;

namespace {

const Registered<CollisionObject> registered("CollisionObject");

float radiusOf(dicekind kind) {
  if (kind == dicekind::thorn_fairy) return 0.12f;
  if (isShieldKnight(kind)) return 0.1f;
  return kind == dicekind::spores || isDragon(kind) || isSphinx(kind) ? 0.15f : 0.05f;
}

void play(const std::vector<Ref<TweenScale>>& tweens, int group) {
  for (const auto& tween : tweens)
    if (tween->group == group) tween->restart();
    else tween->enable(false);
}

}  // namespace

// An object with a "weapon" part hits what touches it. The others check the monsters within a radius.
void CollisionObject::awake() {
  const Node weapon = node().findOptional("weapon");
  hitsByTouch_ = bool(weapon);
  if (!weapon) return;
  const auto box = weapon.get<Trigger>() ? weapon.get<Trigger>() : weapon.add<Trigger>();
  if (const auto widget = weapon.get<Widget>()) box->size = widget->size();
  box->meets = "Monster";
  box->onEnter = [this](Trigger& other) { onTouch(other.node()); };
}

void CollisionObject::onShow() { DestroyTweening = false; }

void CollisionObject::arm(const Install& install) {
  hit = install.hit;
  vArrivePosition = install.to;
  fDuration = install.duration;
  fSpeed = install.speed;
  iTickTime = install.tick;
  fCheckTime = float(iTickTime) / 1000;
  rune_addCriDmg = install.runeCritical;
  index = 0;
  landed_ = false;
  if (laysMines(dicekind(hit.diceID))) {
    const bool isBox = dicekind(hit.diceID) == dicekind::awake_stunky;
    node().show("Bomb/Mine", !isBox);
    node().show("Bomb/Box", isBox);
    node().show("Bomb");
    node().show("Count", false);
  }
  isLife = isCollision = true;
}

void CollisionObject::init(const Hit& newHit) {
  constexpr float unlimited = 999999;
  arm({.hit = newHit, .duration = unlimited});
  play(node().all<TweenScale>(true), 0);  // stops the tweens of its end, which the pool has also started
}

void CollisionObject::FireInstall(const Install& install) {
  arm(install);
  ObjectPoolManager::instance->GetPrefab("Shoot_lv01", node().world(), 1);
  start(fly());
}

void CollisionObject::FireStream(const Install& install) {
  arm(install);
  land();
  for (const auto& tween : node().all<TweenScale>(true)) {
    if (tween->group == 0) tween->node().scaleTo(tween->to);
    tween->enable(false);
  }
}

Ref<CollisionObject> CollisionObject::lay(std::string_view effect, const Install& install) {
  const auto pool = ObjectPoolManager::instance;
  const auto kind = dicekind(install.hit.diceID);
  const Node zone = BattleManager::instance->side(install.hit.isme)->monsterZone();
  const Node object = pool->GetPrefab(effect, zone.transform()(install.from) / unitsPerWorld, 0,
                                      isSphinx(kind) || kind == dicekind::thorn_fairy);
  const auto ground = object.get<CollisionObject>();
  if (!ground) return {};
  object.keepUpright(false);  // it is aligned with the path
  ground->registerAs(effect);
  if (const auto fade = object.get<TweenAlpha>(); fade && laysFields(kind)) fade->duration = install.duration;
  install.speed > 0 ? ground->FireInstall(install) : ground->FireStream(install);
  return ground;
}

void CollisionObject::registerAs(std::string_view effect) {
  auto& objects = laid[std::string(effect)];
  if (std::ranges::find(objects, node()) == objects.end()) objects.push_back(node());
}

Ref<CollisionObject> CollisionObject::find(int index) {
  for (const auto& [effect, objects] : laid)
    for (const Node object : objects)
      if (const auto ground = object.get<CollisionObject>(); ground && ground->isLife && ground->index == index)
        return ground;
  return {};
}

int CollisionObject::countLaid(bool isme) {
  int all = 0;
  for (const auto& [effect, objects] : laid)
    for (const Node object : objects) {
      const auto ground = object.get<CollisionObject>();
      all += ground && ground->isLife && ground->hit.isme == isme;
    }
  return all;
}

void CollisionObject::purify(bool isme) {
  for (const auto& [effect, objects] : laid)
    for (const Node object : objects)
      if (const auto ground = object.get<CollisionObject>();
          ground && ground->isLife && ground->landed_ && ground->hit.isme == isme)
        ground->start(ground->Destroy_at_TweenAlpha());
}

void CollisionObject::removeAll() {
  for (const auto& [effect, objects] : std::exchange(laid, {}))
    for (const Node object : objects) {
      if (const auto ground = object.get<CollisionObject>()) ground->isLife = false;
      object.hide();
    }
}

Routine CollisionObject::fly() {
  const auto battle = BattleManager::instance;
  const auto side = battle->side(hit.isme);
  const Node zone = side ? side->monsterZone() : Node();
  isCollision = false;
  if (!zone) co_return;
  const Vec2 from = node().world(), to = zone.transform()(vArrivePosition) / unitsPerWorld,
             direction = (to - from).direction();
  const auto tweens = node().all<TweenScale>(true);
  for (const auto& tween : tweens) tween->enable(false);
  node().scaleTo(1);
  node().rotate(std::atan2(direction.y, direction.x) * float(180 / M_PI));
  while (zone && fSpeed != 0 && !Vec3DistanceOverCheck(from, node().world(), to)) {
    co_await NextTick();
    node().placeWorld(node().world() + direction * TransformDistance(fSpeed) * Clock::delta());
  }
  land();
  play(tweens, 0);
  if (laysMines(dicekind(hit.diceID))) SoundManager::Play(SoundType::Set_Mine);
}

void CollisionObject::land() {
  const auto battle = BattleManager::instance;
  const auto side = battle->side(hit.isme);
  if (!side) return;
  landed_ = true;
  node().placeWorld(side->monsterZone().transform()(vArrivePosition) / unitsPerWorld);
  node().rotate(battle->isTopPosition(hit.isme, vArrivePosition) ? 180.f : -90.f);
  if (dicekind(hit.diceID) == dicekind::thorn_fairy) node().rotate(visualRandom.range(-360.f, 360.f));
  fSpeed = 0;
  isCollision = true;
  fCheckTime = float(iTickTime) / 1000;
  minesChanged_ |= laysMines(dicekind(hit.diceID));
}

// Draws mines that lie close together as one, with their number. Otherwise they would cover the path.
void CollisionObject::groupMines() {
  constexpr float groupDistance = 100 / unitsPerWorld;
  std::vector<std::pair<Node, int>> groups;
  for (const auto& [effect, objects] : laid)
    for (const Node object : objects) {
      const auto mine = object.get<CollisionObject>();
      if (!mine || !mine->isLife || !mine->landed_ || !laysMines(dicekind(mine->hit.diceID))) continue;
      const auto group = std::ranges::find_if(
          groups, [&](const auto& other) { return distance(other.first.world(), object.world()) < groupDistance; });
      object.show("Bomb", group == groups.end());
      object.show("Count", false);
      if (group == groups.end()) groups.emplace_back(object, 1);
      else ++group->second;
    }
  for (const auto& [object, count] : groups) {
    object.find("Bomb").rotate(-object.rotation());
    if (count == 1) continue;
    const Node label = object.find("Count");
    label.rotate(-object.rotation());
    label.text("x" + std::to_string(count));
    label.show();
  }
}

void CollisionObject::onHide() { minesChanged_ |= laysMines(dicekind(hit.diceID)); }

void CollisionObject::update() {
  const auto battle = BattleManager::instance;
  if (!battle) return;
  if (std::exchange(minesChanged_, false)) groupMines();
  pauseEffects(battle->isPause);
  if (battle->isOnHold() || !isLife || DestroyTweening) return;
  // The duration starts after it has landed.
  if (fSpeed == 0 && (fDuration -= Clock::delta()) <= 0) start(Destroy_at_TweenAlpha());
  if (isCollision && !hitsByTouch_) hitNearby();
}

void CollisionObject::hitNearby() {
  if (fCheckTime > 0) {
    fCheckTime -= Clock::delta();
    return;
  }
  fCheckTime = float(iTickTime) / 1000;
  const auto kind = dicekind(hit.diceID);
  if (isShieldKnight(kind)) hit.damage = 10000;  // stops monsters completely
  const auto& monsters = monstergenerate::instance->targets(hit.isme);
  for (size_t i = 0; i < monsters.size(); ++i) {
    const auto monster = monsters[i];
    if (!monster || !monster->isfield || monster->hp < 1) continue;
    if (!isWithin(monster->node().world(), node().world(), radiusOf(kind))) continue;
    if (laysMines(kind)) return explode();
    if (laysFields(kind)) {  // only the strongest slowdown counts
      monster->fieldobjslow = std::max(monster->fieldobjslow, int(hit.damage));
      continue;
    }
    if (kind == dicekind::thorn_fairy) SoundManager::Play(SoundType::Set_ThornAttack);
    monster->Damaged(hit);
  }
}

void CollisionObject::explode() {
  constexpr float blastRadius = 0.15f;
  const auto battle = BattleManager::instance;
  const auto kind = dicekind(hit.diceID);
  const std::string_view fx = cell(diceTemplate_::fx, hit.diceID);
  const Vec2 at = node().world();
  isLife = false;
  // Reports a mine that the server has numbered, so that it also disappears on the other machine. Mines that were laid while
  // a player was alone have no number.
  if (hit.isme && battle->isLive() && !battle->isSoloPlaying && index != 0)
    ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_removeSubMissile, 0, index, fx);
  if (fx != "None") {
    SoundManager::Play(SoundType::SE_MineBoom);
    ObjectPoolManager::instance->GetPrefab(fx, at, 5);
  }
  for (const auto& monster : monstergenerate::instance->within(hit.isme, at, blastRadius)) {
    hitTarget(monster.node(), hit);
    if (kind == dicekind::awake_stunky && monster)
      monster->BangBang(hit.RateDamage > 0 || hit.TotalRateDamage > 0 ? 2.f : 1.f, true);
  }
  node().hide();
}

void CollisionObject::onTouch(Node other) {
  const auto monster = other.getAbove<Monster>();
  if (!isCollision || !isLife || !monster || monster->hp < 1 || !monster->isfield) return;
  if (monster->isme != hit.isme && !monster->isme_coop) return;
  const auto kind = dicekind(hit.diceID);
  const auto pool = ObjectPoolManager::instance;
  if (isDragon(kind)) pool->GetPrefab("Fire_Exp_lv01", node().world(), 10);
  if (isChain(kind)) pool->GetPrefab("Chain_Exp_lv01", monster->node().world(), 10);
  if (kind == dicekind::hella) pool->GetPrefab("Chain_HighExp_lv01", monster->node().world(), 10);
  monster->Damaged(hit.withDamage(hit.damage, parseColor(cell(diceTemplate_::effect_damage_RGB, hit.diceID))));
}

Routine CollisionObject::Destroy_at_TweenAlpha() {
  DestroyTweening = true;
  for (const auto& tween : node().all<TweenScale>(true)) {
    if (tween->group != 1) continue;
    tween->restart();
    co_await Until([tween] { return !tween || !tween->playing(); });
    break;
  }
  isLife = false;
  node().hide();
}
