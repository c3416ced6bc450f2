// The pile of gold that grows while the player is away, and the window that hands it out.
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/date.h"
#include "engine/format.h"
#include "lobby/progression/castle_popup.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/reward_gain.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/windows.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;
using Tunable = systemDataTemplateID_;

namespace ProcessButton {
namespace {

constexpr float wholes = 10000;  // the tables count in ten-thousandths

Window idleRewardPopup{Lasts::page};

int64_t grade() { return playerinfo::Data_int[ST_characterdata_int::grade]; }
int64_t date(ST_characterdata_string slot) { return readDate(playerinfo::Data_string[slot]).value_or(0); }
int64_t passLeft() { return date(ST_characterdata_string::SpecialIdleTime) - GameManager::GetDatetimeNow(); }

// A pass counts for all that has gathered since the last time, also when it has ended meanwhile.
int64_t GetIdleRewardMaximumTime() {
  const bool pass = date(ST_characterdata_string::SpecialIdleTime) > date(ST_characterdata_string::IdleRewardTime);
  const int64_t minutes = number(Tunable::autoBattle_Time, 1) + number(Tunable::autoBattle_Time, 3) * grade();
  return (minutes + (pass ? number(Tunable::autoBattle_Time, 2) : 0)) * minuteMs;
}

float getBuffCastleGoldLv() {
  const int64_t level = playerinfo::Data_int[ST_characterdata_int::CastleGoldLv];
  int sum = 0;
  for (int row = 1; row < rows(Table::castleGold); ++row)
    if (const auto index = readInt(cell(castleGold_::index, row)); index && *index <= level)
      sum += number(castleGold_::addper, row);
  return float(sum) / wholes;
}

struct Rate {  // gold a minute
  float own, vip;
};
Rate rate() {
  const float base = float(number(Tunable::autoBattle_Gold, 1) + number(Tunable::autoBattle_Gold, 3) * grade()) / wholes;
  const float pass = passLeft() > 0 ? float(number(Tunable::autoBattle_Gold, 2)) / wholes : 0;
  const int vip = int(playerinfo::Data_int[ST_characterdata_int::vip]);
  return {base * (1 + getBuffCastleGoldLv() + pass), vip > 0 ? base * float(number(vip_::BenefitValue1, vip)) / wholes : 0};
}

void showRate(Node gold) {
  const auto [own, vip] = rate();
  gold.text("HowGetGold", (passLeft() > 0 ? "[EE3A52]" : "") + formatText(TextManager::GetString("UI_PerMinute"), own));
  gold.show("VIPBuff", vip > 0);
  gold.text("VIPBuff/Percent", formatText("+{0:N1}", vip));
}

// More gathers while the player looks.
void showGathered(int64_t gathered, int64_t gold, int64_t since) {
  const int64_t most = GetIdleRewardMaximumTime(), time = std::min(gathered + since, most);
  const auto [own, vip] = rate();
  const Node reward = idleRewardPopup.find("AutoBattleReward");
  reward.text("GetGold/GetGold",
              Util::ToPrice(gold + int64_t(float(std::max<int64_t>(time - gathered, 0)) / minuteMs * (own + vip))));
  reward.text("Time/AutoTime",
              formatText(TextManager::GetString("UI_Battle_Idle_RewardTime"), time < most ? "[FFFFFF]" : "[DD7968]",
                         time / hourMs, time % hourMs / minuteMs, time % minuteMs / secondMs));
  const int64_t left = passLeft();
  reward.show("IfBuyPass", left > 0);
  reward.text("IfBuyPass/TxtTime",
              left < dayMs ? formatSpan(left) : std::to_string(left / dayMs) + TextManager::GetString("PB_TEXT_DAY"));
}

void ShowCurrentIdleRewardPopup(const GameManager::Reply& reply) {
  const int64_t gathered = readSpan(reply.text(3)).value_or(0), gold = readLong(reply.text(4)).value_or(0),
                opened = GameManager::GetDatetimeNow();
  openWindow(idleRewardPopup, "PopUp/DiceAutoBattleReward");
  const Node reward = idleRewardPopup.find("AutoBattleReward");
  showRate(reward.find("GetGold"));
  onClick(reward.find("BtnGetAll"), sendtotalpacket, Totalpacket_type::GetIdleReward);
  onClick(reward.find("UpgradInfo/BtnInfo"), ShowCastleEvolutionInfo);  // what raises it
  UIManager::instance->repeat("idle reward", 0, 1, [=] {
    idleRewardPopup ? showGathered(gathered, gold, GameManager::GetDatetimeNow() - opened)
                    : UIManager::instance->cancel("idle reward");
  });
}

Node pile() { return lobbyPage(UI_STATE::lobby).find("ScrollView/BootyGoods"); }

void showPile(std::string_view amount) {
  if (!lobbyPage(UI_STATE::lobby)) return;
  pile().show("BootyBig", amount == "0");
  pile().show("BootyMiddle", amount == "1");
  pile().show("BootySmall", amount == "2");
}

void SetCurrentIdleRewardAmount(const GameManager::Reply& reply) { showPile(reply.text(3)); }

void ShowIdleRewardEffect(const GameManager::Reply& reply) {
  destroy(idleRewardPopup);
  showPile("3");
  const int gold = readInt(reply.text(4)).value_or(0);
  if (gold > 0 && lobbyPage(UI_STATE::lobby)) PlayRewardGainEffect(goodsType::gold, gold, pile().world());
}

const GameManager::OnSuccess replies{{Totalpacket_type::GetCurrentIdleRewardAmount, SetCurrentIdleRewardAmount},
                                     {Totalpacket_type::GetCurrentIdleReward, ShowCurrentIdleRewardPopup},
                                     {Totalpacket_type::GetIdleReward, ShowIdleRewardEffect}};

const LobbyPage lobbyPagePile{UI_STATE::lobby,
                              {.built =
                                   [](Node page) {
                                     onClick(page.find("ScrollView/BootyGoods"), sendtotalpacket,
                                             Totalpacket_type::GetCurrentIdleReward);
                                   },
                               .opened = [](Node) { sendtotalpacket(Totalpacket_type::GetCurrentIdleRewardAmount); }}};

}  // namespace
}  // namespace ProcessButton
