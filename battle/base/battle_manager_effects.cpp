// Effects and labels on the field, and random places on the path.
#include "battle/base/battle_manager.h"
#include "battle/base/object_pool.h"
#include "engine/tween.h"
#include "ui/loaders.h"

bool BattleManager::isTopPosition(bool isme, Vec2 position) const {
  constexpr float inset = 2;
  const auto owner = side(isme);
  if (!owner) return false;
  const float top = owner->loadpoint[2].y;
  return isme ? position.y >= top - inset : position.y <= top + inset;
}

// Makes all draws, even if a value isn't used: both machines must take the same number of values from the stream.
Vec2 BattleManager::GetLandTargetLocalPosition(bool isme, int slot) {
  constexpr int insetX = 3, insetY = 2;
  const auto owner = side(true);
  if (!owner) return {};
  const auto& path = owner->loadpoint;
  const auto draw = [&](float from, float to) { return getrandomnumber(slot, int(from), int(to)); };
  const bool flipped = BattleMode::current && !BattleMode::current->isOtherBoardRotated();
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
  if (const auto owner = side(isme)) addfx_battle(owner->screenPart().world(), fx);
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
  const Node label = overConsole ? pool->getPrefabOverConsole("NumberUp", world) : pool->GetPrefab("NumberUp", world);
  label.color("Label", color);
  label.show("Label/Sprite", false);
  label.text("Label", text);
  return label;
}
