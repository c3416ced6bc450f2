// Hits, and the effects and labels that show them.
#include "battle/base/object_pool.h"
#include "battle/board/player.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/tween.h"
#include "ui/loaders.h"

void BattleManager::hitTarget(bool isme, int id, Node target, int64_t damage, bool iscri, Color color, std::string_view rune,
                              int tileIndex, int RateDamage, int TotalRateDamage, bool DrawForce) {
  const auto monster = target.get<Monster>();
  if (!monster || !monster->isfield || monster->hp < 1 || (RateDamage == 0 && TotalRateDamage == 0 && damage <= 0)) return;
  const auto limit = readInt(GameDataManager::cell(GameDataManager::systemDataTemplateID_::MaxDamage, 1));
  if (limit && damage >= *limit) ++OverDamageCount;
  const auto share = [](int rate, int64_t hp) { return saturate<int64_t>(double(rate) / 10000 * double(hp)); };
  damage = saturate<int64_t>(double(damage) + double(share(RateDamage, monster->hp)) +
                             double(share(TotalRateDamage, monster->hp_max)));
  MaxDamage = std::max(MaxDamage, damage);
  monster->Damaged(isme, id, damage, iscri, color, tileIndex, rune, DrawForce);
  targethpcheck(isme, target);
}

void BattleManager::targethpcheck(bool isme, Node target) {
  const auto monster = target.get<Monster>();
  if (!monster || monster->hp > 0) return;
  monster->fall();
  monstergenerate::instance->destroymonster(isme, target, 0);
}

void BattleManager::hitTargets(bool isme, int id, Vec2 middle, float range, int64_t damage, Color color, std::string_view fx,
                               std::string_view rune, int RateDamage, int TotalRateDamage, float stunTime, float size) {
  if (RateDamage == 0 && TotalRateDamage == 0 && damage <= 0) return;
  if (fx != "None") {
    const Node blast = ObjectPoolManager::instance->GetPrefab(fx, middle, 5);
    blast.scaleTo(blast.scale() * size);
  }
  std::vector<Ref<Monster>> near;
  for (const auto& monster : monstergenerate::instance->targets(isme))
    if (monster && inReach(monster->node().world(), middle, range)) near.push_back(monster);
  for (const auto& monster : near) {
    if (!monster) continue;
    hitTarget(isme, id, monster.node(), damage, false, color, rune, -1, RateDamage, TotalRateDamage);
    if (monster) monster->Stun(stunTime, false);
  }
}

void BattleManager::hitTargetwithskilleffect(bool isme, int diceID, Node target, std::string_view fx, int64_t damage,
                                             bool iscri, Color color, std::string_view rune, int tileIndex, int rateDamage,
                                             int totalRateDamage) {
  if (damage < 1) return;
  constexpr float body = 0.02f;  // it is struck here and there
  const Vec2 place = target.world() + Vec2{looks.range(-body, body), looks.range(-body, body)};
  if (fx != "None") ObjectPoolManager::instance->GetPrefab(fx, place, 5);
  hitTarget(isme, diceID, target, damage, iscri, color, rune, tileIndex, rateDamage, totalRateDamage);
}

bool BattleManager::isTopPosition(bool isme, Vec2 position) const {
  constexpr float inset = 2;
  const auto side = GetPlayerbyBattle(isme);
  if (!side) return false;
  const float top = side->loadpoint[2].y;
  return isme ? position.y >= top - inset : position.y <= top + inset;
}

// All draws are made, also those whose value is not used: both machines must draw alike.
Vec2 BattleManager::GetLandTargetLocalPosition(bool isme, int slot) {
  constexpr int insetX = 3, insetY = 2;
  const auto side = GetPlayerbyBattle(true);
  if (!side) return {};
  const auto& path = side->loadpoint;
  const auto draw = [&](float from, float to) { return getrandomnumber(slot, int(from), int(to)); };
  const bool flipped = BattleMode::current && !BattleMode::current->turned();
  int along = draw(0, path[2].x);
  const int up = draw(0, path[2].y - insetY);
  int left = std::max(up, int(path[0].y) + 80), right = std::max(up, int(path[3].y) + 80);
  int farX = int(path[2].x), top = int(path[2].y) - insetY;
  if (flipped) along = std::min(along, farX - 100);
  if (!isme) {
    left = -left, right = -right, top = -top;
    if (!flipped) along = -along, farX = -farX;
  }
  const auto point = [](int x, int y) { return Vec2{float(x), float(y)}; };
  switch (battle_type) {
    case battletype::single:
    case battletype::pvp: {
      const int leg = getrandomnumber(slot, 0, 3);
      return leg == 0 ? point(-insetX, left) : leg == 1 ? point(along, top) : point(farX + insetX, right);
    }
    case battletype::coop:
    case battletype::coop_ai: return getrandomnumber(slot, 0, 2) == 0 ? point(0, left) : point(along, top);
    case battletype::punitiveWar: {
      const int leg = getrandomnumber(slot, 0, 4);
      const Vec2 from = path[size_t(leg)], to = path[size_t(leg) + 1];
      if (leg % 2 == 0) return {float(draw(from.x, to.x)), from.y};
      return {from.x, float(draw(from.y, to.y))};
    }
    default: return {};
  }
}

void BattleManager::addfx_field(bool isme, std::string_view fx) {
  if (const auto side = GetPlayerbyBattle(isme)) addfx_battle(side->root().world(), fx);
}

Node BattleManager::addfx_battle(Vec2 world, std::string_view fx) {
  return ObjectPoolManager::instance->GetPrefab(fx, world);
}

Node BattleManager::addfx_notgrid(Node target, std::string_view fx, int max) {
  return ObjectPoolManager::instance->GetPrefab(fx, target.world(), max);
}

Node BattleManager::addfx_grid(Node target, std::string_view fx) {
  const Node grid = target.findOptional("FxGrid");
  if (!grid) return {};
  for (const Node effect : grid.children())
    if (effect.name().find(fx) != std::string::npos) {
      effect.show();
      restartTweens(effect);
      return effect;
    }
  return ProcessButton::GetExplosionEffectBase(fx, grid);
}

Node BattleManager::addLabelprefabs(Vec2 world, std::string_view text, Color color, bool overConsole) {
  const auto pool = ObjectPoolManager::instance;
  const Node label = overConsole ? pool->GetPrefabOverConsole("NumberUp", world) : pool->GetPrefab("NumberUp", world);
  label.color("Label", color);
  label.show("Label/Sprite", false);
  label.text("Label", text);
  return label;
}

void BattleManager::AddCureTargetList(bool isme, Ref<CollisionObject> object) {
  auto& landed = isme ? PlayerCureSkillTargetList : EnemyCureSkillTargetList;
  if (std::ranges::find(landed, object) == landed.end()) landed.push_back(object);
}
