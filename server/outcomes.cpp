#include "outcomes.h"

#include "battle_room.h"
#include "engine/format.h"
#include "goods.h"

namespace server {
namespace {

void pay(Request& request, const std::vector<Outcome>& missed) {
  const auto asked = std::exchange(request.values, {});  // they belong to another battle
  for (const Outcome& battle : missed) (battle.mode == Fight::duel ? payMissedDuel : payMissedCoop)(request, battle);
  request.values = asked;
  // Otherwise, the result of the current battle would also list the rewards of the missed ones.
  std::erase_if(request.records,
                [](const wire::Record& record) { return record.type == int(BT_::AddBattleResultGridItem); });
}

}  // namespace

std::optional<Outcome> takeLastOutcome(Request& request, int mode) {
  auto outcomes = request.world.takeOutcomes(request.account.id, mode);
  if (outcomes.empty()) return {};
  const Outcome last = outcomes.back();
  outcomes.pop_back();
  pay(request, outcomes);
  return last;
}

void giveExtra(Request& request, goodsType type, int64_t amount) {
  if (amount < 1) return;
  give(request, {type, amount});
  request.show(BT_::AddBattleResultGridItem, "", formatText("2#{0}#{1}#{1}#0", type, amount));
}

void payMissedOutcomes(Request& request, int mode) { pay(request, request.world.takeOutcomes(request.account.id, mode)); }

}  // namespace server
