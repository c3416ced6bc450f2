// The total war, with the own deck or a random one: entry and reward.
#include "engine/format.h"
#include "server/goods.h"
#include "server/pace.h"
#include "server/quests.h"
#include "server/standing.h"

namespace server {
namespace {

constexpr const char* entered = "totalWar";  // a note, until the war is paid: with random dice, 1, or not, 0

void payEntry(Request& request, bool random) {
  if (request.text(0) == "1")
    pay(request, goodsType::dia,
        tunable(request.world.content, random ? Tunable::RandomtotalWarEnter : Tunable::totalWarEnter, "value2"));
  else if (request.account[Number::fortressTicket]-- < 1) refuse("SVR_TEXT_LACKMETARIAL");
  count(request, Quest::HideFort);
}

// An entry is good for a war that is fought: the game may have been closed before it opened.
void startRandomTotalWar(Request& request) {
  const bool random = request.number(1, 1, 2) == 2;
  if (request.account.note(entered).empty()) payEntry(request, random);
  beginFight(request);
  request.account.notes[entered] = random ? "1" : "0";
  request.show(BT_::EnterRandomTotalWar, random ? "2" : "1");
}

constexpr const char* lastBox = "totalWar box";

// The highest row whose wave was reached pays. When it is paid already, the answer may have been lost.
void BattleRewardTotalWar(Request& request) {
  const Content& content = request.world.content;
  const int reached = request.number(0, 1, 100000), type = request.number(1, 0, 1);
  if (std::exchange(request.account.notes[entered], "") != std::to_string(type))
    refuse(
        {{int(BT_::showReaction), std::to_string(int(ReactionType::openRuneBoxInTotalWar)), request.account.note(lastBox)}});
  const int wave = wavesFought(request, Fight::totalWar, reached);
  const std::string table = type == 1 ? "randomtotalwarReward" : "totalwarReward";
  int row = 0;
  for (int next = 1; next <= content.rows(table); ++next)
    if (const std::string& needed = content.cell(table, next, "wave"); !needed.empty() && parseInt(needed) <= wave)
      row = next;
  std::string& box = request.account.notes[lastBox] = giveAll(request, goodsIn(content, table, row, 6));
  request.react(ReactionType::openRuneBoxInTotalWar, box);
}

const Answers answers{{Totalpacket_type::startRandomTotalWar, startRandomTotalWar},
                      {Totalpacket_type::BattleRewardTotalWar, BattleRewardTotalWar}};

}  // namespace
}  // namespace server
