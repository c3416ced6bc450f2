#include "battle/base/object_pool.h"

#include "battle/base/battle_manager.h"
#include "engine/particles.h"
#include "engine/tween.h"
#include "ui/loaders.h"

namespace {

const Registered<ObjectPoolManager> registered("ObjectPoolManager");

Node findOrCreateChild(Node parent, std::string_view name) {
  const Node found = parent.findOptional(name);
  return found ? found : create(name, parent);
}

}  // namespace

// A pooled effect. It is over when all its particles and tweens have ended, and its field object is gone. An effect without
// particles and tweens stays until something hides it.
struct ObjectPoolManager::Effect {
  Node object;
  bool recyclable = true;
  Vec2 scale{1, 1};
  float rotation = 0;
  Ref<FieldObject> owner;  // the field object that the effect belongs to, if any
  std::vector<Ref<Particles>> particles;
  std::vector<Ref<Tween>> tweens;

  explicit Effect(Node made)
      : object(made),
        scale(made.scale()),
        rotation(made.rotation()),
        particles(made.all<Particles>(true)),
        tweens(made.all<Tween>(true)) {}

  void restart() {
    object.scaleTo(scale);
    object.rotate(rotation);
    for (const Node part : object.children()) part.scaleTo(1);
    object.show();
    owner = object.getAbove<FieldObject>();
    for (const auto& tween : tweens) tween->restart();
  }

  bool isPlaying() const {
    return std::ranges::any_of(particles, [](const auto& p) { return p && p->node().visible() && p->playing(); }) ||
           std::ranges::any_of(tweens, [](const auto& t) { return t && t->playing(); });
  }

  bool isFinished() const {
    if (!recyclable || !object.visible() || (particles.empty() && tweens.empty()) || isPlaying()) return false;
    return !(owner && owner->isAlive());
  }
};

void FieldObject::pauseEffects(bool on) {
  if (std::exchange(effectsPaused_, on) == on) return;
  for (const auto& tween : node().all<Tween>(true)) tween->pause(on);
  for (const auto& particles : node().all<Particles>(true)) particles->enable(!on);
}

void ObjectPoolManager::ready() {
  const Node pools = findOrCreateChild(ProcessButton::uiRoot(), "ObjectPool");
  PoolObjectBack = findOrCreateChild(pools, "ObjectBackPool");
  const Node monsters = findOrCreateChild(pools, "CharacterPool");
  PlayerMonsterPoolObject = findOrCreateChild(monsters, "PlayerMonsterPool");
  EnemyMonsterPoolObject = findOrCreateChild(monsters, "EnemyMonsterPool");
  MissilePoolObject = findOrCreateChild(pools, "MissilePool");
  PoolObject = findOrCreateChild(pools, "ObjectPool");
  PoolObjectConsole = findOrCreateChild(pools, "ConsolePool");
}

// Returns an idle effect of that name, or a new one. If max effects already play under that parent, returns the oldest one.
Node ObjectPoolManager::acquire(std::string_view name, Node holder, int max) {
  auto& pool = effects_[std::string(name)];
  std::erase_if(pool, [](const auto& effect) { return !effect->object; });
  std::shared_ptr<Effect> found;
  int playing = 0;
  for (const auto& effect : pool) {
    if (!effect->recyclable) continue;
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
    // The list goes from the oldest to the youngest.
    std::rotate(std::ranges::find(pool, found), std::ranges::find(pool, found) + 1, pool.end());
    found->object.hide();
    found->object.moveTo(holder);
    found->object.requeueUpdates();
  }
  found->restart();
  found->object.keepUpright();
  return found->object;
}

Node ObjectPoolManager::GetPrefab(std::string_view name, Vec2 world, int max, bool isBackPool) {
  if (name.empty() || name == "None") return {};
  const Node object = acquire(name, findOrCreateChild(isBackPool ? PoolObjectBack : PoolObject, name), max);
  object.placeWorld(world);
  return object;
}

Node ObjectPoolManager::getPrefabOverConsole(std::string_view name, Vec2 world, int max) {
  const Node object = acquire(name, findOrCreateChild(PoolObjectConsole, name), max);
  object.placeWorld(world);
  return object;
}

Node ObjectPoolManager::GetPrefab(std::string_view name, Node parent, int max) {
  if (name.empty() || name == "None" || !parent) return {};
  const Node object = acquire(name, findOrCreateChild(parent, name), max);
  object.place({});
  return object;
}

void ObjectPoolManager::update() {
  if (BattleManager::instance && BattleManager::instance->isOnHold()) return;
  for (const auto& [name, pool] : effects_)
    for (const auto& effect : pool)
      if (effect->object && effect->isFinished()) effect->object.hide();
}

void ObjectPoolManager::SetActiveCheck(Node object, bool check) {
  for (const auto& [name, pool] : effects_)
    for (const auto& effect : pool)
      if (effect->object == object) effect->recyclable = check;
}

std::vector<Node> ObjectPoolManager::effects() const {
  std::vector<Node> all;
  for (const auto& [name, pool] : effects_)
    for (const auto& effect : pool)
      if (effect->object) all.push_back(effect->object);
  return all;
}

void ObjectPoolManager::ClearPool() {
  for (auto& [name, pool] : effects_)
    for (const auto& effect : std::exchange(pool, {})) destroy(effect->object);
  effects_.clear();
}

Node ObjectPoolManager::missileParent(std::string_view name) { return findOrCreateChild(MissilePoolObject, name); }

void ObjectPoolManager::ChangeParent(Node parent) {
  ClearPool();
  PlayerMonsterPoolObject.parent().moveTo(parent);
}
