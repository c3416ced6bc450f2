// The lobby's middle page: the land of the trophy road, and the buttons that start battles.
#include "battle/frame/loading_gauge.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_local/battle_idle.h"
#include "core/playerinfo.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "lobby.h"
#include "lobby/collection/deck_panel.h"
#include "lobby/tutorial/lobby_tutorial.h"
#include "missed_results.h"
#include "status_bar.h"
#include "ui/click_binding.h"
#include "ui/requests.h"
#include "wire/requests.h"

namespace ProcessButton {
namespace {

using playerinfo::ST_characterdata_int;

void built(Node) { mainScene::open(); }

// The co-op button looks different for premium players and for those with many tickets.
void showCoopButton(Node menu) {
  constexpr int manyTickets = 10;
  const auto& account = playerinfo::Data_int;
  const bool premium = account[ST_characterdata_int::isPremiunmBattleMode] == 1 ||
                       account[ST_characterdata_int::coop_enter_Max] >= manyTickets;
  menu.show("BtnPVE", !premium);
  menu.show("BtnPrePVE", premium);
}

void opened(Node page) {
  Clock::setScale(1);
  SoundManager::SetLobbySound();
  if (!inLobby(BeforeUIState) && BeforeUIState != UI_STATE::none && BeforeUIState != UI_STATE::worldmap)
    showLoadingBar(0.5f);
  showCoopButton(page.find("LobbyMenu"));
  TutorialChangeUI();
  StartBattle_Idle(page.find("ScrollView"));
  GameManager::UpdateUserInfo();
  CurrentMainDeckUpdate(page);
  claimMissedRewards();
}

void left(Node) { StopBattle_Idle(); }

const LobbyPage self{UI_STATE::lobby, "DiceLobby/DiceLobby", {.built = built, .opened = opened, .left = left}};

}  // namespace
}  // namespace ProcessButton
