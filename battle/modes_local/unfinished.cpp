#include "battle/modes_local/unfinished.h"

#include "battle/enemies/monstergenerate.h"
#include "battle/frame/battle_frame.h"
#include "battle/results/result.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "ui/message_box.h"
#include "ui/requests.h"

namespace {

using wire::Totalpacket_type;

constexpr int duel = 1;

std::string name() { return "UnfinishedBattle" + FileManager::id; }

PerLogin<int> stage;  // that was reached in what the server is asked to pay; 0: nothing is

void settle() {
  const std::string kept = preferences::getText(name());
  if (kept.empty()) return;
  unfinished::forget();
  const auto fields = GameManager::parts(kept, '|', 3);  // type, wave, and who was on the other side
  stage = parseInt(fields[1]);
  if (parseInt(fields[0]) == duel)
    return ProcessButton::sendtotalpacket(Totalpacket_type::BattleReward, formatText("1#{0}", fields[1]), "", fields[2]);
  ProcessButton::sendtotalpacket(Totalpacket_type::BattleRewardCard, fields[1], "False#", fields[2]);
}
const bool settles = (GameManager::onGameStart.add(settle), true);

void tell(std::string_view text, std::initializer_list<TextValue> values) {
  ProcessButton::MessageBox(false, TextManager::GetString("GM_BELL"),
                            formatText(TextManager::GetString(text), std::span(values.begin(), values.size())));
}

void duelPaid(const GameManager::Reply& reply) {
  if (std::exchange(*stage, 0) == 0 || !reply.success || reply.number(3) == 0) return;
  tell("SVR_TEXT_DUELLOST", {reply.text(3), "+" + std::string(reply.text(4))});
}
void coopPaid(const GameManager::Reply& reply) {
  const int reached = std::exchange(*stage, 0);
  if (reached == 0 || !reply.success) return;
  ProcessButton::sendtotalpacket(Totalpacket_type::BattleRewardCardAddReward, reached, "0");
  tell("SVR_TEXT_COOPOVER", {reached, reply.number(3) + reply.number(4)});
}
const GameManager::Replies replies{{Totalpacket_type::BattleReward, duelPaid},
                                   {Totalpacket_type::BattleRewardCard, coopPaid}};

}  // namespace

void unfinished::keep(const BattleFrame& battle, int type) {
  preferences::set(name(),
                   formatText("{0}|{1}|{2}", type, monstergenerate::instance->WaveCount, summaryOf(*battle.my_player_you)));
  preferences::save();
}

void unfinished::forget() {
  preferences::remove(name());
  preferences::save();
}
