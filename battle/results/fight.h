// The server pays each local battle exactly once, even if its result arrives late. For this, each battle gets a unique id
// when the game asks for it. If the game closes, a duel is lost; other battles pay for what was reached.
#pragma once
#include "ui/requests.h"

namespace fight {

using ProcessButton::RequestValue;
using wire::Totalpacket_type;

// Asks the server for a battle.
void requestBattle(Totalpacket_type request, const RequestValue& value, const RequestValue& value2 = {});

struct Result {  // as sent to the server
  Totalpacket_type reward;
  RequestValue outcome, details, opponent;
};
void saveProgress(const Result& result);  // once per wave: what counts if the game closes now
void sendResult(const Result& result);    // at the end; after live battles, only to claim the reward

std::string battleId();  // of the current battle; live battles have none

// True if the current answer belongs to the latest battle request, not to an earlier one.
bool isForLatestRequest();

// True if the current answer is the payment for the battle on the screen. The lobby shows all other payments.
bool isForShownBattle();

}  // namespace fight
