#include "battle/base/explain.h"

#include "engine/tween.h"

void GameManager::explain(Vec2 world, const std::string& what) {
  const Node label = BattleManager::instance->addLabelprefabs(world, what, {});
  if (const auto rise = label.find("Label").get<TweenPosition>()) rise->enable(false);
}
