#include "battle/base/explain.h"

#include "engine/tween.h"

void GameManager::showDebugLabel(Vec2 world, const std::string& words) {
  const Node label = BattleManager::instance->addLabelprefabs(world, words, {});
  if (const auto rise = label.find("Label").get<TweenPosition>()) rise->enable(false);
}
