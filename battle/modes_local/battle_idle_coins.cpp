// The coins that fly out of monsters in the idle battle. They are only for show.
#include "battle/base/object_pool.h"
#include "battle/enemies/monster.h"
#include "battle/modes_local/battle_idle.h"
#include "engine/clock.h"
#include "engine/random.h"
#include "ui/animations.h"

namespace {

struct Coin {
  Node object;
  Vec2 from, control1, control2, to;
};

Routine fly(std::vector<Coin> coins, float speed) {
  for (float t = 0; t < 1;) {
    t = std::min(t + Clock::delta() * speed, 1.f);
    for (const Coin& coin : coins)
      coin.object.placeWorld(ProcessButton::CalculateCubicBezierPoint(t, coin.from, coin.control1, coin.control2, coin.to));
    co_await NextTick();
  }
}

// Coins jump out, bounce once, rest for a moment and fly to the pile.
Routine spray(Vec2 from, int count, Node pile) {
  constexpr int maxCoins = 20, maxFlashes = 5;
  const auto pool = ObjectPoolManager::instance;
  const Node target = pile.find("RewardPoint");
  std::vector<Coin> coins;
  for (int i = 0; i < count; ++i) {
    const Node object = pool->GetPrefab("IdleRewardGain", target, maxCoins);
    if (!object) co_return;
    object.scaleTo(visualRandom.range(0.5f, 1.f));
    pool->SetActiveCheck(object, false);
    const float width = visualRandom.range(-0.1f, 0.1f), height = visualRandom.range(0.01f, 0.03f);
    coins.push_back({object, from, from + Vec2{width / 3, height}, from + Vec2{width * 2 / 3, height},
                     from + Vec2{width, -visualRandom.range(0.03f, 0.07f)}});
  }
  co_await fly(coins, 2);
  for (Coin& coin : coins) {
    const Vec2 at = coin.to, hop = {(coin.to.x - from.x) / 2, (coin.control1.y - from.y) / 2};
    coin = {coin.object, at, at + Vec2{hop.x / 3, hop.y}, at + Vec2{hop.x * 2 / 3, hop.y}, at + Vec2{hop.x, 0}};
  }
  co_await fly(coins, 2.6f);
  co_await Seconds(0.5f);
  for (Coin& coin : coins)
    coin = {coin.object, coin.to, coin.to + Vec2{0, visualRandom.range(0.f, 0.1f)},
            coin.to + Vec2{visualRandom.range(-0.3f, 0.3f), 0}, target.world()};
  co_await fly(coins, 1.2f);
  for (const Coin& coin : coins) {
    pool->SetActiveCheck(coin.object, true);
    coin.object.hide();
  }
  pool->GetPrefab("Gold_acquire_a01", target, maxFlashes);
  if (const auto shake = pile.findOptional("BootyLittle").get<TweenRotation>()) shake->restart();
}

}  // namespace

// Lets coins fly from a killed monster to the pile.
void Battle_Idle::spawnCoins(const Monster& monster) {
  constexpr int snail = 3;
  if (const Node pile = BattleManager::instance->battleObj.find("BootyGoods"))
    start(spray(monster.node().world(), monster.id() == snail ? 5 : 2, pile));
}
