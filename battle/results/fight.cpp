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

struct State {  // of the latest battle that was requested
  Totalpacket_type request{};
  std::string battleId;
  bool hasBegun = false;  // until then, a repeated request keeps the id
};
PerLogin<State> s;
PerBattle<std::string> expectedPayment;  // the requested payment, as its opponent and id

const NetworkManager::SurvivesRestart results{Totalpacket_type::BattleReward, Totalpacket_type::BattleRewardCard,
                                              Totalpacket_type::BattleRewardTotalWar};

// Where the device stores the id of a total war that hasn't begun. Its entry may already be paid: if the game closes, the
// next war uses the same id.
std::string paidWarKey() { return FileManager::perAccount("PaidWar"); }

}  // namespace

std::string battleId() { return BattleMode::current && BattleMode::current->isLive() ? "" : s->battleId; }

void requestBattle(Totalpacket_type request, const RequestValue& value, const RequestValue& value2) {
  static int count = 0;
  NetworkManager::sendPlanned();  // sends the planned result of a battle that ended without one
  if (s->request != request || s->hasBegun)
    s = {.request = request, .battleId = formatText("{0}.{1}", Clock::realDate(), ++count)};
  if (request == Totalpacket_type::startRandomTotalWar) {
    s->battleId = preferences::getText(paidWarKey(), s->battleId);
    preferences::set(paidWarKey(), s->battleId);
    preferences::saveQuickly();
  }
  ProcessButton::sendtotalpacket(request, value, value2, "", s->battleId);
}

void saveProgress(const Result& result) {
  s->hasBegun = true;
  if (result.reward == Totalpacket_type::BattleRewardTotalWar) preferences::remove(paidWarKey());
  NetworkManager::planRequest(
      ProcessButton::dataOf(result.reward, result.outcome, result.details, result.opponent, s->battleId));
}

void sendResult(const Result& result) {
  const std::string battleId = fight::battleId();
  if (!battleId.empty()) saveProgress(result);
  expectedPayment = result.opponent + battleId;
  ProcessButton::sendtotalpacket(result.reward, result.outcome, result.details, result.opponent, battleId);
}

bool isForLatestRequest() { return !s->hasBegun && GameManager::requestValue(4) == s->battleId; }

bool isForShownBattle() {
  const auto battle = BattleMode::current;
  return battle && battle->resultobj && GameManager::requestValue(3) + GameManager::requestValue(4) == *expectedPayment;
}

}  // namespace fight
