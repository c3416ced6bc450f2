#include "battle/results/fight.h"

#include "battle/base/mode.h"
#include "core/signed_in.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "wire/requests.h"

namespace fight {
namespace {

struct State {  // of the latest battle that was asked for
  Totalpacket_type request{};
  std::string mark;
  bool hasBegun = false;  // until then, asking again keeps the mark
};
PerLogin<State> s;
PerBattle<std::string> expectedPayment;  // the payment that was asked for

const NetworkManager::SurvivesRestart results{Totalpacket_type::BattleReward, Totalpacket_type::BattleRewardCard,
                                              Totalpacket_type::BattleRewardTotalWar};

// Where the device stores the mark of a total war that hasn't begun. Its entry may already be paid: if the game closes, the
// next war uses the same mark.
std::string paidWarKey() { return FileManager::perAccount("PaidWar"); }

}  // namespace

std::string mark() { return BattleMode::current && BattleMode::current->isLive() ? "" : s->mark; }

void open(Totalpacket_type request, const RequestValue& value, const RequestValue& value2) {
  static int count = 0;
  NetworkManager::SendPlanned();  // sends the planned result of a battle that ended without one
  if (s->request != request || s->hasBegun)
    s = {.request = request, .mark = formatText("{0}.{1}", Clock::realDate(), ++count)};
  if (request == Totalpacket_type::startRandomTotalWar) {
    s->mark = preferences::getText(paidWarKey(), s->mark);
    preferences::set(paidWarKey(), s->mark);
    preferences::saveQuickly();
  }
  ProcessButton::sendtotalpacket(request, value, value2, "", s->mark);
}

void saveProgress(const Result& result) {
  s->hasBegun = true;
  if (result.reward == Totalpacket_type::BattleRewardTotalWar) preferences::remove(paidWarKey());
  NetworkManager::Plan(ProcessButton::dataOf(result.reward, result.outcome, result.details, result.opponent, s->mark));
}

void sendResult(const Result& result) {
  const std::string mark = fight::mark();
  if (!mark.empty()) saveProgress(result);
  expectedPayment = result.opponent + mark;
  ProcessButton::sendtotalpacket(result.reward, result.outcome, result.details, result.opponent, mark);
}

bool isCurrentEntry() { return !s->hasBegun && GameManager::requestValue(4) == s->mark; }

bool isAnswered() {
  const auto battle = BattleMode::current;
  return battle && battle->resultobj && GameManager::requestValue(3) + GameManager::requestValue(4) == *expectedPayment;
}

}  // namespace fight
