#include "daily_popups.h"

#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "engine/button.h"
#include "engine/date.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/touch.h"
#include "lobby/shell/count_up.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/popup_queue.h"
#include "net/server_clock.h"

namespace ProcessButton {
namespace {

constexpr const char* timer = "daily popups";
PerLogin<size_t> triedCount;               // number of pop-ups that have had their turn
PerLogin<std::optional<bool>> isNewcomer;  // as of the login: a player who has just risen in class sees no offers

void openNext() {
  if (curUIState != UI_STATE::lobby || hasPendingPopups() || GameManager::isCounting() || lobbyIsCovered() ||
      Touch::firstFinger())
    return;
  auto popups = DailyPopups::all();
  std::ranges::stable_sort(popups, {}, &DailyPopup::order);
  while (triedCount < popups.size()) {
    const DailyPopup& next = popups[(*triedCount)++];
    if (!(next.isOffer && isNewcomer->value()) && next.open()) return;
  }
  lobby()->cancel(timer);
}

void opened(Node) {
  using playerinfo::Data_int, playerinfo::ST_characterdata_int;
  constexpr int lastLesson = 8;
  if (!*isNewcomer)
    isNewcomer = Data_int[ST_characterdata_int::grade] <
                 GameDataManager::number(GameDataManager::systemDataTemplateID_::FreePackageOpen, 3);
  if (Data_int[ST_characterdata_int::tutorialindex] > lastLesson) lobby()->repeat(timer, 1, 1, openNext);
}
const LobbyPage page{UI_STATE::lobby, {.opened = opened}};

}  // namespace

bool canShowToday(const std::string& name) {
  const int64_t silencedAt = readDate(preferences::getText(name + FileManager::id)).value_or(0);
  return silencedAt / dayMs < GameManager::GetDatetimeNow() / dayMs;
}

void showSilenceToggle(Node popup, const std::string& name, bool isTicked) {
  const Node toggle = popup.find("Toggle");
  toggle.show();
  toggle.get<Toggle>()->onChange = [name](bool silent) {
    preferences::set(name + FileManager::id, silent ? formatDate(GameManager::GetDatetimeNow()) : "");
  };
  toggle.get<Toggle>()->set(isTicked);
}

}  // namespace ProcessButton
