// Moves monsters from corner to corner of their side's path.
#include "battle/enemies/monster.h"
#include "battle/enemies/monstergenerate.h"
#include "engine/clock.h"
#include "engine/tween.h"
#include "ui/animations.h"

using bufftype = BattleManager::bufftype;

namespace {

constexpr Vec2 noCorner{-1, -1};

}  // namespace

float Monster::GetMoveValue() const {
  if (fieldobjslow > 9999) return 0;  // held by a ground object
  const int ice = std::min(getbuffvalue(bufftype::ice), kind.iceSlowMax);
  const float ratio = float(10000 - fieldobjslow) / 10000 * float(10000 - ice) / 10000;
  return float(kind.speed * speedFactor_) * 0.1f * Clock::delta() * std::max(ratio, 1 - kind.totalSlowMax);
}

void Monster::move() {
  const auto side = BattleManager::instance->side(isme);
  if (!side || movetype < 1 || movetype > 4 || getbuffvalue(bufftype::Lock) == 1) return;
  const Vec2 from = side->loadpoint[size_t(movetype - 1)], to = side->loadpoint[size_t(movetype)];
  const float step = GetMoveValue();
  Vec2 place = node().position() + (to - from).direction() * step;
  totalwork += step;
  const bool reachedCorner = distance(from, place) >= distance(from, to);
  node().place(reachedCorner ? to : place);
  if (reachedCorner) {
    ++movetype;
    if (movetype == 2 && !BattleMode::current->isOtherBoardRotated()) isme_coop = true;  // on the shared lane
    if (movetype > 4 || side->loadpoint[size_t(movetype)] == noCorner) return OnEndPoint();
    updateDrawOrder(side->loadpoint[size_t(movetype)] - to);
  }
  if (BattleManager::instance->isDuel() && movetype == 3 && fade_ && !fade_->enabled() &&
      std::abs(node().position().y) < 50 && node().alpha() == 1)
    fade_->reverse();
}

void Monster::continueFrom(int leg, Vec2 place, float walked) {
  movetype = leg;
  totalwork = walked;
  node().place(place);
  const auto side = BattleManager::instance->side(isme);
  if (side && leg >= 1 && leg <= 4) updateDrawOrder(side->loadpoint[size_t(leg)] - side->loadpoint[size_t(leg - 1)]);
}

Vec2 Monster::heading() const {
  constexpr float lookAhead = 60;
  const auto side = BattleManager::instance->side(isme);
  const Vec2 here = node().position();
  Vec2 there = here;
  float left = lookAhead;
  for (size_t leg = size_t(std::clamp(movetype, 1, 5)); side && leg < 5 && side->loadpoint[leg] != noCorner; ++leg) {
    const Vec2 way = side->loadpoint[leg] - there;
    there = there + way.direction() * std::min(left, way.length());
    if ((left -= way.length()) <= 0) break;
  }
  const Vec2 direction = (there - here).direction();
  return direction == Vec2() ? Vec2{0, 1} : direction;
}

void Monster::OnEndPoint() {
  monstergenerate::instance->destroymonster(isme, node(), damage);
  isfield = false;
}

void Monster::ComeBackSpawnPosition() {
  isme_coop = false;
  movetype = 1;
  totalwork = 0;
  node().place({});
  if (fade_) fade_->restart();  // near the end of its path it may have faded already
}

void Monster::Teleport() {
  if (!isfield || hp <= 0 || isCastleAttack || std::exchange(TeleportCheck, true)) return;
  const auto battle = BattleManager::instance;
  battle->addfx_battle(node().world(), "Teleport_a01");
  ComeBackSpawnPosition();
  battle->addfx_battle(node().world(), "Teleport_a01");
}

// Monsters are taken off the field before a boss comes. Their spirits carry the remaining HP to it.
Routine Monster::SpiritMove() {
  const auto battle = BattleManager::instance;
  isSpiritFlying_ = true;
  PrefabOnOff(id(), false);
  PrefabOnOff_Spreader(0, false);
  clearDebuffs();
  const Vec2 from = node().world();
  node().setDisplayPosition(battle->battleObj.find(isme ? "Player/BossRespawn" : "Enemmy/BossRespawn").world());
  const Vec2 to = node().world();
  node().placeWorld(from);
  const Vec2 bend1{0, visualRandom.range(-0.05f, 0.05f)}, bend2{visualRandom.range(-0.025f, 0.025f), 0};
  const float duration = visualRandom.range(0.5f, 2.f);
  for (float t = 0; t < 1; t += Clock::delta() / duration) {
    const Vec2 at = node().world();
    if (distance(at, to) > 0.05f) {
      node().placeWorld(ProcessButton::CalculateCubicBezierPoint(t, at, at + bend1, at + bend2, to));
    } else if (DeathSpiritEffect) {
      // Many arrive at once: this spreads their labels.
      const Vec2 beside{visualRandom.range(-0.24f, 0.24f), visualRandom.range(0.08f, 0.2f) * (isme ? -1.f : 1.f)};
      battle->addLabelprefabs(to + beside, "+ " + std::to_string(hp), {}).scaleTo(0.75f);
      destroy(std::exchange(DeathSpiritEffect, {}));
      battle->addfx_battle(at, "HallAbsorb_a01");
    }
    co_await NextTick();
  }
  DestroyMonster(true);  // keeps its HP, which is added to the boss
}
