// The lobby's middle page: the land of the trophy road, and the ways into the battles.
#include "battle/frame/main_scene.h"
#include "core/sound_manager.h"
#include "lobby.h"
#include "lobby/battle_entry/idle_reward.h"
#include "lobby/collection/deck_panel.h"

namespace ProcessButton {
namespace {

void built(Node) { mainScene::open(); }

void opened(Node page) {
  SoundManager::SetLobbySound();
  StartBattle_Idle(page.find("ScrollView"));
  CurrentMainDeckUpdate(page);
}

void left(Node) { StopBattle_Idle(); }

const LobbyPage lobbyItself{UI_STATE::lobby, "DiceLobby/DiceLobby", {.built = built, .opened = opened, .left = left}};

}  // namespace
}  // namespace ProcessButton
