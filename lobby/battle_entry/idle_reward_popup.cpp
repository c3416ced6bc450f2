// The idle gold: its pile in the lobby, which grows while the player is away, and the window to collect it.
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
#include "wire/idle.h"

using namespace GameDataManager;
using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

namespace ProcessButton {
namespace {

Window idleRewardPopup{Lasts::page};

int64_t date(ST_characterdata_string slot) { return readDate(playerinfo::Data_string[slot]).value_or(0); }
int64_t passTimeLeft() { return date(ST_characterdata_string::SpecialIdleTime) - GameManager::GetDatetimeNow(); }

struct Rate {
  int64_t maxTime;  // milliseconds until the pile stops growing
  float own, vip;   // gold per minute
};
Rate rate() {
  using playerinfo::Data_int;
  const auto [maxTime, basic, own, vipBonus] = wire::idleGold(
      tables(), {.grade = Data_int[ST_characterdata_int::grade],
                 .vip = Data_int[ST_characterdata_int::vip],
                 .castles = Data_int[ST_characterdata_int::CastleGoldLv],
                 .hasPass = date(ST_characterdata_string::SpecialIdleTime) > date(ST_characterdata_string::IdleRewardTime)});
  return {maxTime, float(basic * double(own) / 10000), float(basic * double(vipBonus) / 10000)};
}

void showRate(Node gold) {
  const auto [maxTime, own, vip] = rate();
  gold.text("HowGetGold", (passTimeLeft() > 0 ? "[EE3A52]" : "") + formatText("+{0:N1}/M", own));
  gold.show("VIPBuff", vip > 0);
  gold.text("VIPBuff/Percent", formatText("+{0:N1}/M", vip));
}

// The amount keeps growing while the window is open.
void showAccumulated(int64_t accumulated, int64_t gold, int64_t elapsed) {
  const auto [maxTime, own, vip] = rate();
  const int64_t time = std::min(accumulated + elapsed, maxTime);
  const Node reward = idleRewardPopup.find("AutoBattleReward");
  reward.text("GetGold/GetGold",
              Util::ToPrice(gold + int64_t(float(std::max<int64_t>(time - accumulated, 0)) / minuteMs * (own + vip))));
  reward.text("Time/AutoTime",
              formatText(TextManager::GetString("UI_Battle_Idle_RewardTime"), time < maxTime ? "[FFFFFF]" : "[DD7968]",
                         time / hourMs, time % hourMs / minuteMs, time % minuteMs / secondMs));
  const int64_t left = passTimeLeft();
  reward.show("IfBuyPass", left > 0);
  reward.text("IfBuyPass/TxtTime",
              left < dayMs ? formatSpan(left) : std::to_string(left / dayMs) + TextManager::GetString("PB_TEXT_DAY"));
}

void ShowCurrentIdleRewardPopup(const GameManager::Reply& reply) {
  const int64_t accumulated = readSpan(reply.text(3)).value_or(0), gold = readLong(reply.text(4)).value_or(0),
                openedAt = GameManager::GetDatetimeNow();
  openWindow(idleRewardPopup, "PopUp/DiceAutoBattleReward");
  const Node reward = idleRewardPopup.find("AutoBattleReward");
  showRate(reward.find("GetGold"));
  onClick(reward.find("BtnGetAll"), sendtotalpacket, Totalpacket_type::GetIdleReward);
  onClick(reward.find("UpgradInfo/BtnInfo"), ShowCastleEvolutionInfo);  // explains what raises the rate
  UIManager::instance->repeat("idle reward", 0, 1, [=] {
    idleRewardPopup ? showAccumulated(accumulated, gold, GameManager::GetDatetimeNow() - openedAt)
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

const LobbyPage lobbyHooks{UI_STATE::lobby,
                           {.built =
                                [](Node page) {
                                  onClick(page.find("ScrollView/BootyGoods"), sendtotalpacket,
                                          Totalpacket_type::GetCurrentIdleReward);
                                },
                            .opened = [](Node) { sendtotalpacket(Totalpacket_type::GetCurrentIdleRewardAmount); }}};

}  // namespace
}  // namespace ProcessButton
