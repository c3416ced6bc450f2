#include "missed_results.h"

#include "battle/modes_local/battle_punitive_war.h"
#include "battle/modes_local/battle_total_war.h"
#include "battle/results/fight.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "lobby/chests/chest_opening.h"
#include "net/answers.h"
#include "net/network_manager.h"
#include "net/reactions.h"
#include "popup_queue.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "wire/duel_result.h"
#include "wire/goods.h"

namespace ProcessButton {
namespace {

void queueMessage(const std::string& text, bool first = false) {
  const auto show = [text] {
    MessageBox(TextManager::GetString("GM_BELL"), text);
    SetIsEventPopup();  // opens the next pop-up
  };
  AddListPopupInLobby(show, first, true);
  SetIsEventPopup();
}
std::string localText(std::string_view key, const auto&... values) {
  return formatText(TextManager::GetString(key), values...);
}

void showDuelReward(const GameManager::Reply& reply) {
  const auto result = reply.read<wire::DuelResult>(3);
  if (fight::isForShownBattle() || result.battle.trophies == 0) return;
  const auto change = [](int64_t value) { return (value > 0 ? "+" : "") + std::to_string(value); };
  queueMessage(localText(result.winStreak > 0 ? "SVR_TEXT_DUELWON" : "SVR_TEXT_DUELLOST", change(result.change),
                         change(result.gold())));
}

void showCoopReward(const GameManager::Reply& reply) {
  const int keys = reply.number(3) + reply.number(4);
  if (!fight::isForShownBattle() && keys > 0)
    queueMessage(localText("SVR_TEXT_COOPOVER", GameManager::requestValue(1), keys));
}

void queuePrizes(const std::string& prizes) {
  const auto show = [prizes] {
    GameManager::react(wire::ReactionType::buystore, prizes);
    SetIsEventPopup();
  };
  AddListPopupInLobby(show, false, true);
  SetIsEventPopup();
}

void openRuneBoxInTotalWar(const std::vector<std::string_view>& values) {
  const std::string prizes(values[0]);
  if (!fight::isForShownBattle()) {
    if (!prizes.empty()) queuePrizes(prizes);
    return;
  }
  const Ref war = Battle_RandomTotalWar::instance;
  war->openBox(prizes.empty());
  if (prizes.empty()) return;
  openWarBox(prizes, [war] {
    if (war) war->onbutton(true, BattleMode::Button::finish1, 0, false, false);  // back to the map
  });
}
void showWarReward(const GameManager::Reply&) {
  if (fight::isForShownBattle()) return;
  // "1": the war with random dice
  const char* name = GameManager::requestValue(2) == "1" ? "PB_TOTALWAR_JOIN_TITLE" : "PB_TOTAL_JOIN_TITLE";
  queueMessage(localText("SVR_TEXT_WAROVER", TextManager::GetString(name), GameManager::requestValue(1)), true);
}

void showHuntReward(const GameManager::Record& record) {
  if (const auto hunt = Battle_PunitiveWar::instance; hunt && hunt->resultobj) return;
  queuePrizes(join(wire::readGoods(record.data, '*', '#'), '&', &wire::Goods::text));
}

const GameManager::Records records{{wire::BT_::PunitiveWarReward, showHuntReward}};
const GameManager::Reactions reactions{{wire::ReactionType::openRuneBoxInTotalWar, openRuneBoxInTotalWar}};
const GameManager::OnSuccess successes{{wire::Totalpacket_type::BattleReward, showDuelReward},
                                       {wire::Totalpacket_type::BattleRewardCard, showCoopReward},
                                       {wire::Totalpacket_type::BattleRewardTotalWar, showWarReward}};

}  // namespace

void claimMissedRewards() {
  using enum wire::Totalpacket_type;
  const bool isClaimPending =
      NetworkManager::isPending(BattleRewardCard) || NetworkManager::isPending(BattleRewardCardAddReward);
  sendtotalpacket(getTempBattleReward, isClaimPending ? "1" : "");
}

}  // namespace ProcessButton
