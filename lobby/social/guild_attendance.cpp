// The daily check-in: guild members get a reward once a day.
#include "core/game_data.h"
#include "engine/date.h"
#include "engine/format.h"
#include "guild.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/reward_gain.h"
#include "net/server_clock.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace ProcessButton {
namespace {

void checkIn() { sendtotalpacket(Totalpacket_type::SetguildmembersData, wire::MemberAct::attendance); }

// Returns the current day. It begins five seconds late, because the server's clock may be behind.
int64_t today() { return (GameManager::GetDatetimeNow() - 5 * secondMs) / dayMs; }

void refreshTomorrow(Ref<TouchArea> button) {
  button->cancel("day");
  button->repeat("day", 1, 1, [button, day = today()] {
    if (today() == day) return;
    button->cancel("day");
    sendInBackground(Totalpacket_type::GetGuildInfo);
  });
}

void showAttendance(const std::string& state) {
  const bool wasClaimed = state == "GetAttention", open = readBool(state).value_or(false);
  lobbyMenu().show("BtnWarOff/Notice", open);
  const Node page = guildPage();
  if (!page) return;
  const Node button = page.find("GuildMap/BtnGuildCheck");
  button.show("RedDot", open);
  button.get<TouchArea>()->clicks.clear();
  refreshTomorrow(button.get<TouchArea>());
  if (open) onClick(button, checkIn);
  if (wasClaimed) guildAttendtionReaction();
  else button.show("Cover", !open);
}
const GuildRecords records{{GuildNews::attendance, showAttendance}};

}  // namespace

void guildAttendtionReaction() {
  constexpr float secondsPerReward = 0.85f;
  constexpr int icons = 50;
  const Node map = guildPage().find("GuildMap");
  if (!map.shown()) return;
  const Node button = map.find("BtnGuildCheck");
  float time = 0;
  for (int value = 1; value <= 3; ++value) {
    const std::string_view reward = GameDataManager::cell(GameDataManager::systemDataTemplateID_::guildAttendance, value);
    if (reward.empty()) continue;
    PlayRewardGainEffect(goodsType(parseInt(split(reward, '#')[0])), icons, button.world(),
                         value > 1 ? map.find("GuildCastle") : Node());
    time += secondsPerReward;
  }
  button.show("Received");
  ObjectSetActive(button.find("Received"), false, time);
  ObjectSetActive(button.find("Cover"), true, time);
}

}  // namespace ProcessButton
