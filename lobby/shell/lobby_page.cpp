// The lobby's middle page: the land of the trophy road, and the ways into the battles.
#include "battle/frame/main_scene.h"
#include "battle/modes_local/battle_idle.h"
#include "core/sound_manager.h"
#include "lobby.h"
#include "lobby/battle_entry/idle_reward.h"

namespace ProcessButton {
namespace {

void built(Node) { mainScene::open(); }

void opened(Node page) {
  SoundManager::SetLobbySound();
  StartBattle_Idle(page.find("ScrollView"));
  const auto slots = page.find("LobbyMenu/CurrentDice").children();
  for (int i = 0; i < int(slots.size()); ++i) Battle_Idle::instance->join(i, *slots[size_t(i)].find("Character").get<Character_Idle>());
}

void left(Node) { StopBattle_Idle(); }

const LobbyPage lobbyItself{UI_STATE::lobby, "DiceLobby/DiceLobby", {.built = built, .opened = opened, .left = left}};

}  // namespace
}  // namespace ProcessButton
