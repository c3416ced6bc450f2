// What dice of both players lay on the path. Whoever owns the die asks for it; the server numbers it and tells both
// machines.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/modes_live/live_battle.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "net/messages.h"
#include "wire/laid.h"

using namespace GameDataManager;
using GameManager::BT_battle, GameManager::Message;

namespace {

// Only what this kind lays. Mines have a stronger form, numbered 02.
void requireEffect(std::string_view effect, int kind) {
  const std::string_view known = cell(diceTemplate_::action_fx, kind);
  const bool strong = laysMines(dicekind(kind)) && effect.ends_with("02") &&
                      effect.substr(0, effect.size() - 2) == known.substr(0, known.size() - 2);
  const bool lays = laysMines(dicekind(kind)) || laysFields(dicekind(kind)) || dicekind(kind) == dicekind::thorn_fairy;
  if (!lays || (effect != known && !strong))
    throw std::runtime_error("dice of kind " + std::to_string(kind) + " don't lay " + std::string(effect));
}

// From the own board to the path, as whoever lays it sees them: elsewhere it could cover the other player's dice.
// Only mines lie there until something comes.
void requirePath(const wire::Laid& laid) {
  constexpr float margin = 50, longest = 60;
  const auto& path = GetPlayerbyBattle(true)->loadpoint;
  const auto within = [](float at, float end) { return at >= -margin && at <= end + margin; };
  const auto lies = [&](float x, float y) { return within(x, path[2].x) && within(y, path[2].y); };
  const bool flies = laid.speed * 2 >= float(number(diceTemplate_::missilespeed, laid.die));
  const bool ends = laysMines(dicekind(laid.die)) || laid.duration <= longest;
  if (!flies || !ends || !lies(laid.fromX, laid.fromY) || !lies(laid.toX, laid.toY))
    throw std::runtime_error("it lies on no path");
}

void install(const Message& message) {
  const auto battle = LiveBattle::running();
  if (!battle) return;
  const auto laid = wire::Laid::read(message.data);
  const auto place = [&](Vec2 sent) { return message.own() ? sent : battle->mirrored(sent); };
  requireDie(laid.die, 1, 1);
  requireEffect(laid.effect, laid.die);
  requirePath(laid);
  if (CollisionObject::lying(message.own()) >= 1000) return;  // nobody needs more
  const CollisionObject::Install install{.hit = {.isme = message.own(),
                                                 .diceID = laid.die,
                                                 .damage = laid.damage + laid.runeAttack / 1000,
                                                 .isCri = laid.isCri,
                                                 .rune_SpriteName = isRune(laid.rune) ? laid.rune : "None",
                                                 .RateDamage = laid.rateDamage},
                                         .from = place({laid.fromX, laid.fromY}),
                                         .to = place({laid.toX, laid.toY}),
                                         .duration = laid.duration,
                                         .speed = std::abs(laid.speed),
                                         .tick = laid.tick,
                                         .runeCritical = laid.runeCritical};
  const int number = parseInt(message.extra);
  if (const auto ground = CollisionObject::lay(laid.effect, install)) ground->index = number;
}

void remove(const Message& message) {
  if (message.data.empty()) return;
  const auto ground = CollisionObject::find(parseInt(message.data));
  if (!ground) return;  // it went off here as well
  const std::string_view blast = cell(diceTemplate_::fx, ground->hit.diceID);
  if (message.extra == blast && blast != "None") ObjectPoolManager::instance->GetPrefab(blast, ground.node().world(), 5);
  ground->isLife = false;
  ground.node().hide();
}

const GameManager::Messages messages{{BT_battle::removesubmissile, remove}};
const GameManager::BoardMessages boardMessages{{BT_battle::installsubmissile, install}};

}  // namespace
