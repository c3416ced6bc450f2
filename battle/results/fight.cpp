#include "battle/results/fight.h"

#include "battle/base/mode.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/state.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "wire/requests.h"

namespace fight {
namespace {

struct State {
  std::string mark;       // of the latest one that was asked for
  bool hasBegun = false;  // else it keeps its mark when it is asked for again
};
PerLogin<State> s;
PerBattle<std::string> asked;  // what the server is to pay

const NetworkManager::Outlasts results{Totalpacket_type::BattleReward, Totalpacket_type::BattleRewardCard,
                                       Totalpacket_type::BattleRewardTotalWar};

}  // namespace

std::string mark() { return BattleMode::current && BattleMode::current->live() ? "" : s->mark; }

void open(Totalpacket_type request, const RequestValue& value, const RequestValue& value2) {
  static int count = 0;
  NetworkManager::SendPlanned();  // the last battle ended without a result
  if (s->mark.empty() || s->hasBegun) s = {.mark = formatText("{0}.{1}", Clock::system(), ++count)};
  // A total war that was closed before it opened is fought now; not one that waits to be paid.
  const bool isOwed = NetworkManager::isOnItsWay(Totalpacket_type::BattleRewardTotalWar);
  ProcessButton::sendtotalpacket(request, value, value2, isOwed ? "1" : "", s->mark);
}

void reach(const Result& result) {
  s->hasBegun = true;
  NetworkManager::Plan(ProcessButton::dataOf(result.reward, result.outcome, result.more, result.other, s->mark));
}

void pay(const Result& result) {
  const std::string mark = fight::mark();
  if (!mark.empty()) reach(result);
  asked = result.other + mark;
  ProcessButton::sendtotalpacket(result.reward, result.outcome, result.more, result.other, mark);
}

bool isLetIn() { return !s->hasBegun && GameManager::askedFor(4) == s->mark; }

bool isAnswered() {
  const auto battle = BattleMode::current;
  return battle && battle->resultobj && GameManager::askedFor(3) + GameManager::askedFor(4) == *asked;
}

}  // namespace fight
