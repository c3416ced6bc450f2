// The total war, with the player's own deck or a random one: entry and reward.
#include "engine/format.h"
#include "server/fights.h"
#include "server/goods.h"
#include "server/quests.h"

namespace server {
namespace {

void payEntry(Request& request, bool random) {
  if (request.text(0) == "1")
    pay(request, goodsType::dia,
        request.world.content.number(random ? Tunable::RandomtotalWarEnter : Tunable::totalWarEnter, 2));
  else if (request.account[Number::fortressTicket]-- < 1) refuse("SVR_TEXT_LACKMETARIAL");
  count(request, Quest::HideFort);
}

// An entry is only paid once per war. If the game was closed before the war opened, it sends this request again.
void startRandomTotalWar(Request& request) {
  const bool random = request.number(1, 1, 2) == 2;
  if (!endFight(request, Fight::totalWar)) payEntry(request, random);
  openFight(request, Fight::totalWar, random);
  request.show(BT_::EnterRandomTotalWar, random ? "2" : "1");
}

// Pays the highest row whose wave was reached.
void BattleRewardTotalWar(Request& request) {
  const Content& content = request.world.content;
  const int reached = request.number(0, 1, 100000);
  const auto war = endFight(request, Fight::totalWar);
  if (!war) refuse();  // already paid
  const int wave = possibleWaves(request, *war, reached);
  const Table table = war->detail == 1 ? Table::randomtotalwarReward : Table::totalwarReward;
  int row = 0;
  for (int next = 1; next <= content.rows(table); ++next)
    if (const std::string_view needed = content.cell({table, int(totalwarReward_::wave)}, next);
        !needed.empty() && parseInt(needed) <= wave)
      row = next;
  request.react(ReactionType::openRuneBoxInTotalWar,
                giveAll(request, content.goodsIn({table, int(totalwarReward_::rt1)}, row, 6)));
}

const Answers answers{{Totalpacket_type::startRandomTotalWar, startRandomTotalWar},
                      {Totalpacket_type::BattleRewardTotalWar, BattleRewardTotalWar}};

}  // namespace
}  // namespace server
