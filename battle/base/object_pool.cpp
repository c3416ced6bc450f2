#include "battle/base/object_pool.h"

#include "battle/base/battle_manager.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "engine/format.h"
#include "engine/particles.h"
#include "engine/tween.h"
#include "ui/loaders.h"

namespace {

const Registered<ObjectPoolManager> registered("ObjectPoolManager");

// Freezes what moves by itself below an object, and lets it go on.
void setPaused(Node object, bool pause) {
  for (const auto& tween : object.all<Tween>(true)) tween->pause(pause);
  for (const auto& particles : object.all<Particles>(true)) particles->enable(!pause);
}

Node childOf(Node parent, std::string_view name) {
  const Node found = parent.findOptional(name);
  return found ? found : create(name, parent);
}

}  // namespace

// What is watched of an effect: when its longest particles and its tweens have ended, so has the effect.
struct ObjectPoolManager::Effect {
  Node object;
  bool swept = true;
  Vec2 scale{1, 1};
  float rotation = 0;
  Ref<CollisionObject> ground;
  Ref<Monster> bearer;
  std::vector<Ref<Particles>> particles;
  std::vector<Ref<Tween>> tweens;

  explicit Effect(Node made)
      : object(made),
        scale(made.scale()),
        rotation(made.rotation()),
        ground(made.get<CollisionObject>()),
        particles(made.all<Particles>(true)),
        tweens(made.all<Tween>(true)) {}

  void begin() {
    object.scaleTo(scale);
    object.rotate(rotation);
    for (const Node part : object.children()) part.scaleTo(1);
    object.show();
    bearer = object.getAbove<Monster>();
    for (const auto& tween : tweens) tween->restart();
  }

  bool plays() const {
    return std::ranges::any_of(particles, [](const auto& p) { return p && p->node().visible() && p->playing(); }) ||
           std::ranges::any_of(tweens, [](const auto& t) { return t && t->playing(); });
  }

  bool over() const {
    if (!swept || !object.visible() || (particles.empty() && tweens.empty()) || plays()) return false;
    return !(ground && ground->isLife) && !(bearer && bearer->isfield);
  }
};

void ObjectPoolManager::ready() {
  const Node pools = childOf(ProcessButton::uiRoot(), "ObjectPool");
  PoolObjectBack = childOf(pools, "ObjectBackPool");
  const Node monsters = childOf(pools, "CharacterPool");
  PlayerMonsterPoolObject = childOf(monsters, "PlayerMonsterPool");
  EnemyMonsterPoolObject = childOf(monsters, "EnemyMonsterPool");
  MissilePoolObject = childOf(pools, "MissilePool");
  PoolObject = childOf(pools, "ObjectPool");
  PoolObjectConsole = childOf(pools, "ConsolePool");
}

// An idle one of that name, or the oldest once so many play under the same parent, or a new one.
Node ObjectPoolManager::take(std::string_view name, Node holder, int max) {
  auto& pool = effects_[std::string(name)];
  std::erase_if(pool, [](const auto& effect) { return !effect->object; });
  std::shared_ptr<Effect> found;
  int playing = 0;
  for (const auto& effect : pool) {
    if (!effect->swept) continue;
    if (!effect->object.shown()) {
      found = effect;
      break;
    }
    if (effect->object.parent() == holder && ++playing == 1) found = effect;
  }
  const bool idle = found && !found->object.shown();
  if (!found || (!idle && (max == 0 || playing < max))) {
    const Node made = ProcessButton::GetExplosionEffectBase(name, holder);
    if (!made) return {};
    found = pool.emplace_back(std::make_shared<Effect>(made));
  } else {
    std::rotate(std::ranges::find(pool, found), std::ranges::find(pool, found) + 1, pool.end());  // now the youngest
    found->object.hide();
    found->object.moveTo(holder);
    found->object.renew();
  }
  found->begin();
  found->object.keepUpright();
  return found->object;
}

Node ObjectPoolManager::GetPrefab(std::string_view name, Vec2 world, int max, bool isBackPool) {
  if (name.empty() || name == "None") return {};
  const Node object = take(name, childOf(isBackPool ? PoolObjectBack : PoolObject, name), max);
  object.placeWorld(world);
  return object;
}

Node ObjectPoolManager::GetPrefabOverConsole(std::string_view name, Vec2 world, int max) {
  const Node object = take(name, childOf(PoolObjectConsole, name), max);
  object.placeWorld(world);
  return object;
}

Node ObjectPoolManager::GetPrefab(std::string_view name, Node parent, int max) {
  if (name.empty() || name == "None" || !parent) return {};
  const Node object = take(name, childOf(parent, name), max);
  object.place({});
  return object;
}

void ObjectPoolManager::update() {
  if (BattleManager::instance && BattleManager::instance->stands()) return;
  for (const auto& [name, pool] : effects_)
    for (const auto& effect : pool)
      if (effect->object && effect->over()) effect->object.hide();
}

void ObjectPoolManager::SetActiveCheck(Node object, bool check) {
  for (const auto& [name, pool] : effects_)
    for (const auto& effect : pool)
      if (effect->object == object) effect->swept = check;
}

void ObjectPoolManager::ClearPool() {
  for (auto& [name, pool] : effects_)
    for (const auto& effect : std::exchange(pool, {})) destroy(effect->object);
  effects_.clear();
}

void ObjectPoolManager::ChangeParent(Node parent) {
  ClearPool();
  PlayerMonsterPoolObject.parent().moveTo(parent);
}

// Projectiles

Node ObjectPoolManager::takeMissile(std::string_view prefab, int index, auto fits) {
  for (const Node object : missiles_)
    if (const auto missile = object.get<Missile>();
        missile && !missile->isLife && missile->IndexId == index && fits(*missile)) {
      object.renew();
      return object;
    }
  if (prefab.size() < 2 || prefab == "None") return {};
  const std::string name = std::string(prefab.substr(0, prefab.size() - 2)) + formatText("{0:D2}", index % 100);
  const Node object = ProcessButton::GetProjectileEffectBase(name, childOf(MissilePoolObject, name));
  const auto missile = object.get<Missile>();
  if (!missile) return {};
  missile->IndexId = index;
  missiles_.push_back(object);
  return object;
}

Node ObjectPoolManager::GetMissilePrefab(int diceId, int index) {
  using namespace GameDataManager;
  return takeMissile(cell(diceTemplate_::missileprefabname, diceId), index,
                     [&](const Missile& missile) { return !missile.IsGrardianMissile && missile.hit.diceID == diceId; });
}

Node ObjectPoolManager::GetGuardianMissilePrefab(int guardianId) {
  constexpr int ordinary = 101;  // apart from those of dice
  using namespace GameDataManager;
  return takeMissile(cell(GuardianTemplate_::missilePrefab, guardianId), ordinary, [&](const Missile& missile) {
    return missile.IsGrardianMissile && missile.GrardianMissileId == guardianId;
  });
}

void ObjectPoolManager::disableMissilePool() {
  for (const Node object : missiles_)
    if (const auto missile = object.get<Missile>()) missile->isLife = false, object.hide();
}

void ObjectPoolManager::ClearMissilePool(bool isAbsolute) {
  disableMissilePool();
  if (isAbsolute)
    for (const Node object : std::exchange(missiles_, {})) destroy(object);
  for (const auto& [name, objects] : SubMissilePoolDict)
    for (const Node object : objects) {
      if (const auto ground = object.get<CollisionObject>()) ground->isLife = false;
      object.hide();
    }
  SubMissilePoolDict.clear();
  if (const auto battle = BattleManager::instance) {
    battle->PlayerCureSkillTargetList.clear();
    battle->EnemyCureSkillTargetList.clear();
  }
}

// Monsters

Ref<Monster> ObjectPoolManager::GetMonsterPrefab(bool isMe) {
  auto& pool = isMe ? myMonsters_ : theirMonsters_;
  for (const auto& monster : pool)
    if (monster && !monster->isfield && monster->hp <= 0 && !monster.node().shown()) {
      monster.node().renew();
      return monster;
    }
  const Node holder = isMe ? PlayerMonsterPoolObject : EnemyMonsterPoolObject;
  const auto battle = BattleManager::instance;
  const Node zone = battle ? battle->battleObj.findOptional(isMe ? "Player/MonsterZone" : "Enemmy/MonsterZone") : Node();
  if (zone) holder.placeWorld(zone.world());
  const Node object = ProcessButton::GetPrefabsBase("Dice/monster", holder);
  const auto monster = object.get<Monster>();
  if (monster) pool.push_back(monster);
  return monster;
}

void ObjectPoolManager::AddMonsterList(bool isMe, Ref<Monster> monster) {
  (isMe ? playerMonsterList : enemyMonsterList).push_back(monster);
}
void ObjectPoolManager::DeleteMonsterList(bool isMe, Ref<Monster> monster) {
  std::erase(isMe ? playerMonsterList : enemyMonsterList, monster);
}

void ObjectPoolManager::disableMonsterPool(bool isMe) {
  for (const auto& monster : monsterPool(isMe))
    if (monster && monster.node().shown()) monstergenerate::remove(*monster);
}

void ObjectPoolManager::ClearMonsterPool() {
  for (auto* pool : {&myMonsters_, &theirMonsters_})
    for (const auto& monster : std::exchange(*pool, {})) destroy(monster.node());
  playerMonsterList.clear();
  enemyMonsterList.clear();
}

// Ground objects

void ObjectPoolManager::keepLaid(std::string_view name, Node object) {
  auto& laid = SubMissilePoolDict[std::string(name)];
  if (std::ranges::find(laid, object) == laid.end()) laid.push_back(object);
}

Node ObjectPoolManager::findSubMissile(int index) const {
  for (const auto& [name, objects] : SubMissilePoolDict)
    for (const Node object : objects)
      if (const auto ground = object.get<CollisionObject>(); ground && ground->isLife && ground->index == index)
        return object;
  return {};
}

void ObjectPoolManager::SetPauseMonsterTween(bool pause) {
  for (const auto* pool : {&myMonsters_, &theirMonsters_})
    for (const auto& monster : *pool)
      if (monster && !monster->isBoss()) setPaused(monster.node(), pause);
}

void ObjectPoolManager::SetPauseSubMissileTween(bool pause) {
  for (const auto& [name, objects] : SubMissilePoolDict)
    for (const Node object : objects) setPaused(object, pause);
}
