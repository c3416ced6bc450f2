/*
 * Runs two merge abilities as coroutines that move an object a little, wait for the next tick and
 * go on. One sends a blade to a randomly drawn die of the other side and changes its stars on
 * arrival; the other flies a dragon over the monsters' path and drops fire behind it. Random
 * draws, damage values and the route are settled before the first wait, so later changes on the
 * board don't alter them. Scope guards remove the visible objects however a routine ends.
 */
#include "battle/board/merge_abilities.h"

#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"

using namespace GameDataManager;

namespace {

// What a dragon does to the monsters that it passes, and the fire that it leaves on the ground.
struct DragonFire {
  int kind, impact, tick, burn;
  float life;

  DragonFire(const player& side, int kind, int stargrade) : kind(kind) {
    // A kind that is missing from the deck has slot -1 and then borrows class and level from slot
    // 0, which must hold a die.
    const auto die = side.deck_character[size_t(std::max(side.deckSlotOf(kind), 0))];
    const auto value = [&](diceTemplate_ first, diceTemplate_ powerUp) {
      // Stars multiply the whole powered value: three stars, class value 100 and one power-up of
      // 10 give 330.
      return stargrade * (number(first + (die->diceClass - 1), kind) + number(powerUp, kind) * (die->powUplevel - 1));
    };
    using C = diceTemplate_;
    impact = value(C::skill1_value1, C::skill1_powerupvalue);
    tick = value(C::skill2_value1, C::skill2_powerupvalue);
    burn = value(C::skill3_value1, C::skill3_powerupvalue);
    life = float(value(C::skill4_value1, C::skill4_powerupvalue)) / 1000;
  }

  // False tells the caller that no fire was laid, so it tries again at the next tick.
  bool lay(bool isme, Vec2 at) const {
    constexpr const char* name = "Projectile_Dragonfloor_a01";
    const auto fire = ObjectPoolManager::instance->GetPrefab(name, at).get<CollisionObject>();
    if (!fire) return false;
    fire->registerAs(name);
    fire->init({.isme = isme, .diceID = kind, .damage = burn, .DamageColor = {255, 0, 0}});
    fire->iTickTime = tick;
    fire->fDuration = life;
    return true;
  }
};

// The dragon flies along the monsters' path in the opposite direction, from the edge of the screen and back to it. The
// distance is the same for both boards, so that both machines see the same flight.
struct DragonFlight {
  std::vector<Vec2> path;
  float fieldEdge;  // where the field begins
  bool below;       // this side has the lower board

  DragonFlight(const player& side, const player& other, bool coop) {
    const Transform toScreen = side.monsterZone().transform();
    // Counting down from the last corner reverses the route. Co-op paths have three corners, the
    // others four, as player::setBattleLoadPoint fills them.
    for (int corner = coop ? 2 : 3; corner >= 0; --corner)
      path.push_back(toScreen(side.loadpoint[size_t(corner)]) / unitsPerWorld);
    fieldEdge = path.back().y;
    // Both sides use the smaller of the same two edges and so get the same margin. Edges at 1 and
    // 4 give 2: the lower flight starts at -1, the upper at 6.
    const float otherEdge = other.monsterZone().world().y, margin = 1 + std::min(fieldEdge, otherEdge);
    below = fieldEdge < otherEdge;
    if (!coop) path.front().y = path.back().y = below ? fieldEdge - margin : fieldEdge + margin;
  }
  bool isOverField(Vec2 at) const { return below ? at.y >= fieldEdge : at.y <= fieldEdge; }
};

}  // namespace

Routine FireAssassinate(Ref<player> from, int tileindex, int seedIndex) {
  if (!from) co_return;
  const auto battle = BattleManager::instance;
  const bool targetSide = !from->isme;
  const auto side = GetPlayerbyBattle(targetSide);
  const auto dice = side ? side->dice() : std::vector<Ref<Character>>();
  if (dice.empty()) co_return;
  // This draw and the next use one seed, so their number and order must stay the same for both
  // machines to agree.
  const auto victim = dice[size_t(battle->getrandomnumber(seedIndex, 0, int(dice.size())))];
  const int check = battle->getrandomnumber(seedIndex, 0, 10000);
  // The tile is kept instead of the die, because the die may be gone or replaced when the blade
  // arrives; the tile is looked up again then.
  const int tile = victim->tileindex;

  const Vec2 start = battle->getcombattileobj(from->isme, tileindex).world(),
             to = battle->getcombattileobj(targetSide, tile).world();
  const Node blade = battle->addfx_battle(start, "Killer Targeting_lv01"), mark = battle->addfx_battle(to, "Rockon_a01");
  const OnScopeExit clean([=] {
    destroy(blade);
    destroy(mark);
  });
  blade.show("friendly ", battle->isCoop());
  blade.show("Enermy", !battle->isCoop());
  face(blade, to - start);
  while (blade) {
    const Vec2 at = blade.world();
    // The blade slows down as it nears: five times the remaining distance per second, but at least
    // 0.05, or it would never quite arrive.
    const Vec2 next = at + (to - start).direction() * Clock::delta() * std::max(5 * distance(at, to), 0.05f);
    if (Vec3DistanceOverCheck(start, next, to) || distance(next, to) < 0.005f) break;
    blade.placeWorld(next);
    co_await NextTick();
  }
  const auto target = side ? side->tile_character[size_t(tile)] : Ref<Character>();
  if (!target) co_return;
  // Co-op and randomtotalwar give a star, duels take one, and other modes change nothing.
  const bool givesStar = battle->isCoop() || battle->battle_type == BattleManager::battletype::randomtotalwar;
  if (!givesStar && !battle->isDuel()) co_return;
  destroy(battle->addfx_battle(to, givesStar ? "Killer_friedly_up" : "Killer fx_lv01"), 2.5f);
  SoundManager::Play(SoundType::SE_DirectKill);
  target->AddStargrade(givesStar ? 1 : -1, check);
}

Routine FireDragonSkill(bool isme, int stargrade, bool isAwake) {
  const auto side = GetPlayerbyBattle(isme);
  if (!side || !side->monsterZone()) co_return;
  const int kind = int(isAwake ? dicekind::awake_dragon : dicekind::dragon);
  const DragonFire fire(*side, kind, stargrade);
  const DragonFlight flight(*side, *GetPlayerbyBattle(!isme), BattleManager::instance->isCoop());

  const Node dragon = ObjectPoolManager::instance->GetPrefab("Projectile_Dragon_a01", flight.path[0]);
  const auto body = dragon.get<CollisionObject>();
  if (!body) co_return;
  body->init({.isme = isme, .diceID = kind, .damage = fire.impact});
  // The long duration keeps the body alive for the flight; the guard below ends it.
  body->fDuration = 999;
  const OnScopeExit gone([=] {
    if (body) body->isLife = false;
    dragon.hide();
  });
  constexpr float speed = 1.5f, fireInterval = 0.2f;
  for (size_t leg = 0; leg + 1 < flight.path.size(); ++leg) {
    const Vec2 from = flight.path[leg], to = flight.path[leg + 1];
    dragon.placeWorld(from);
    face(dragon, to - from);
    float untilNextFire = fireInterval;
    while (dragon) {
      const Vec2 at = dragon.world();
      if (flight.isOverField(at)) {
        // The timer restarts only after a fire was laid. It runs only over the field, so fires lie
        // about 0.3 apart at this speed.
        if (untilNextFire <= 0 && fire.lay(isme, at)) untilNextFire = fireInterval;
        untilNextFire -= Clock::delta();
      }
      const Vec2 next = at + (to - from).direction() * Clock::delta() * speed;
      // A step that would pass the corner is not taken; the next leg starts exactly on the corner.
      if (Vec3DistanceOverCheck(from, next, to)) break;
      dragon.placeWorld(next);
      co_await NextTick();
    }
  }
}
