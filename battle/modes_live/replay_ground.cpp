// What dice of both players lay on the path. Whoever owns the die asks for it; the server numbers it and tells both
// machines.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/modes_live/live_battle.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "net/message_values.h"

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

void install(const Message& message) {
  const auto battle = LiveBattle::running();
  if (!battle) return;
  const MessageValues parts(message.data, '#'), values(parts.text(1), '`');
  const auto decimal = [&](size_t index) { return parseFloat(values.text(index)); };
  const auto place = [&](size_t index) {
    const Vec2 sent{decimal(index), decimal(index + 1)};
    return message.own() ? sent : battle->mirrored(sent);
  };
  const int kind = values.within(1, 1, int(dicekind::max) - 1);
  requireEffect(parts.text(0), kind);
  const std::string_view rune = values.text(14);
  const CollisionObject::Install install{.hit = {.isme = message.own(),
                                                 .diceID = kind,
                                                 .damage = values.longNumber(7) + values.number(12) / 1000,
                                                 .isCri = values.truth(2),
                                                 .rune_SpriteName = isRune(rune) ? std::string(rune) : "None",
                                                 .RateDamage = values.number(11)},
                                         .from = place(9),
                                         .to = place(5),
                                         .duration = decimal(3),
                                         .speed = std::abs(decimal(4)),
                                         .tick = values.number(8),
                                         .runeCritical = values.number(13)};
  const int number = parseInt(message.extra);
  if (const auto ground = CollisionObject::lay(parts.text(0), install)) ground->index = number;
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

const GameManager::Messages messages{{BT_battle::installsubmissile, install}, {BT_battle::removesubmissile, remove}};

}  // namespace
