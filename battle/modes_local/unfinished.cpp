#include "battle/modes_local/unfinished.h"

#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "ui/message_box.h"
#include "wire/duel_result.h"
#include "wire/requests.h"

namespace {

using unfinished::Result;
using wire::Totalpacket_type;

enum class State { runs, ended, missed };  // missed: the player hasn't seen its result

std::string name() { return "UnpaidBattle" + FileManager::id; }

void write(State state, const Result& battle) {
  preferences::set(name(),
                   formatText("{0}|{1}|{2}|{3}|{4}", state, battle.reward, battle.outcome, battle.more, battle.other));
  preferences::save();
}

std::optional<std::pair<State, Result>> read() {
  const std::string kept = preferences::getText(name());
  if (kept.empty()) return {};
  const auto fields = GameManager::parts(kept, '|', 5);
  return std::pair{State(parseInt(fields[0])),
                   Result{Totalpacket_type(parseInt(fields[1])), fields[2], fields[3], fields[4]}};
}

void settle() {
  const auto kept = read();
  if (!kept) return;
  const Result& battle = kept->second;
  write(State::missed, battle);
  ProcessButton::sendtotalpacket(battle.reward, battle.outcome, battle.more, battle.other);
}
const bool settles = (GameManager::onGameStart.add(settle), true);

// The server's answer, also a refusal, ends the matter, but not for a battle that has begun since. Returns one whose result
// the player hasn't seen.
std::optional<Result> settled(Totalpacket_type reward) {
  const auto kept = read();
  if (!kept || kept->first == State::runs || kept->second.reward != reward) return {};
  preferences::remove(name());
  preferences::save();
  return kept->first == State::missed ? std::optional(kept->second) : std::nullopt;
}

void tell(std::string_view text, std::initializer_list<TextValue> values) {
  ProcessButton::MessageBox(false, TextManager::GetString("GM_BELL"),
                            formatText(TextManager::GetString(text), std::span(values.begin(), values.size())));
}

void duelPaid(const GameManager::Reply& reply) {
  const auto duel = settled(Totalpacket_type::BattleReward);
  const auto result = reply.read<wire::DuelResult>(3);
  if (!duel || result.battle.trophies == 0) return;
  const auto change = [](int64_t value) { return (value > 0 ? "+" : "") + std::to_string(value); };
  tell(duel->outcome.starts_with("0") ? "SVR_TEXT_DUELWON" : "SVR_TEXT_DUELLOST",
       {change(result.change), change(result.gold())});
}
void coopPaid(const GameManager::Reply& reply) {
  const auto coop = settled(Totalpacket_type::BattleRewardCard);
  if (!coop) return;
  const int keys = reply.number(3) + reply.number(4);
  if (keys == 0) return;
  ProcessButton::sendtotalpacket(Totalpacket_type::BattleRewardCardAddReward, coop->outcome, "0");
  tell("SVR_TEXT_COOPOVER", {coop->outcome, keys});
}
void warPaid(const GameManager::Reply&) {
  const auto war = settled(Totalpacket_type::BattleRewardTotalWar);
  if (!war) return;
  const char* name = war->more == "1" ? "PB_TOTALWAR_JOIN_TITLE" : "PB_TOTAL_JOIN_TITLE";  // with random dice, or not
  tell("SVR_TEXT_WAROVER", {TextManager::GetString(name), war->outcome});
}
const GameManager::Replies replies{{Totalpacket_type::BattleReward, duelPaid},
                                   {Totalpacket_type::BattleRewardCard, coopPaid},
                                   {Totalpacket_type::BattleRewardTotalWar, warPaid}};

}  // namespace

void unfinished::keep(const Result& result) { write(State::runs, result); }
void unfinished::end(const Result& result) { write(State::ended, result); }
