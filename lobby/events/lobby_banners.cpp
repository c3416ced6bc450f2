// The lobby's banners for the special and the monthly event, each shown while its event runs.
#include "core/text_manager.h"
#include "event_quests.h"
#include "lobby/shell/lobby.h"
#include "ui/click_binding.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace ProcessButton {
namespace {

void fill(Node banner, EventKind kind) {
  const bool special = kind == EventKind::special;
  showPicture(banner, special ? "banner_special" : "banner_monthly");
  banner.text("TxtBanner",
              TextManager::GetString(special ? "UI_SpecialEvent_Specialconnect" : "UI_SpecialEvent_MonthEvent"));
  const EventPeriod period = periodOf(kind);
  banner.text("Period", dayOf(period.start) + " ~ " + dayOf(period.end));  // a Japanese 〜 would be too wide here
  banner.show("RedDot", claimable(eventQuests(kind)) > 0);
  onClick(banner, [kind] { sendtotalpacket(Totalpacket_type::OpenEventQuest, kind); });
}

void SetLobbyEventBanner() {
  const Node page = lobbyPage(UI_STATE::lobby);
  if (!page) return;
  std::vector<EventKind> running;
  for (const EventKind kind : {EventKind::special, EventKind::monthly})
    if (periodOf(kind).isRunning()) running.push_back(kind);
  const Node strip = page.find("LobbyMenu/TopButton/Scroll/Grid");
  fillGrid(strip, "DiceLobby/EventBanner_Item", running.size());
  for (size_t i = 0; i < running.size(); ++i) fill(strip.child(int(i)), running[i]);
}

void built(Node) { lobby()->repeat("event banners", 0, 1, SetLobbyEventBanner); }
const LobbyPage self{UI_STATE::lobby, {.built = built}};

}  // namespace
}  // namespace ProcessButton
