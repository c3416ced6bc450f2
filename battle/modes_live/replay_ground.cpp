// Objects that dice lay on the path in live battles. The die's owner sends a request to the server, which numbers the object
// and sends it to both machines.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/modes_live/live_battle.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "net/messages.h"
#include "wire/laid_object.h"

using namespace GameDataManager;
using GameManager::BT_battle, GameManager::Message;

namespace {

// Throws if dice of this kind can't lay that effect. Mines also have a stronger form, whose name ends in 02.
void requireEffect(std::string_view effect, int kind) {
  const std::string_view known = cell(diceTemplate_::action_fx, kind);
  const bool isStrongMine = laysMines(dicekind(kind)) && effect.ends_with("02") &&
                            effect.substr(0, effect.size() - 2) == known.substr(0, known.size() - 2);
  const bool canLay = laysMines(dicekind(kind)) || laysFields(dicekind(kind)) || dicekind(kind) == dicekind::thorn_fairy;
  if (!canLay || (effect != known && !isStrongMine))
    throw std::runtime_error("dice of kind " + std::to_string(kind) + " don't lay " + std::string(effect));
}

// Throws unless the object flies from the owner's board to the path. Elsewhere, it could cover the other player's dice. Only
// mines may lie there without a time limit.
void requirePath(const wire::LaidObject& laid) {
  constexpr float margin = 50, maxDuration = 60;
  const auto& path = GetPlayerbyBattle(true)->loadpoint;
  const auto within = [](float at, float end) { return at >= -margin && at <= end + margin; };
  const auto isOnField = [&](float x, float y) { return within(x, path[2].x) && within(y, path[2].y); };
  const bool isFastEnough = laid.speed * 2 >= float(number(diceTemplate_::missilespeed, laid.die));
  const bool isTimeLimited = laysMines(dicekind(laid.die)) || laid.duration <= maxDuration;
  if (!isFastEnough || !isTimeLimited || !isOnField(laid.fromX, laid.fromY) || !isOnField(laid.toX, laid.toY))
    throw std::runtime_error("an object for the path has a wrong place, speed or duration");
}

void install(const Message& message) {
  const auto battle = LiveBattle::running();
  if (!battle) return;
  const auto laid = wire::LaidObject::read(message.data);
  const auto place = [&](Vec2 sent) { return message.isOwn() ? sent : battle->mirrored(sent); };
  requireDie(laid.die, 1, 1);
  requireEffect(laid.effect, laid.die);
  requirePath(laid);
  if (CollisionObject::countLaid(message.isOwn()) >= 1000) return;  // no honest player has that many
  const CollisionObject::Install install{.hit = {.isme = message.isOwn(),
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
  if (!ground) return;  // it has already exploded here
  const std::string_view blast = cell(diceTemplate_::fx, ground->hit.diceID);
  if (message.extra == blast && blast != "None") ObjectPoolManager::instance->GetPrefab(blast, ground.node().world(), 5);
  ground->isLife = false;
  ground.node().hide();
}

const GameManager::Messages messages{{BT_battle::removesubmissile, remove}};
const GameManager::BoardMessages boardMessages{{BT_battle::installsubmissile, install}};

}  // namespace
