#include "reconnect.h"

#include "battle/modes_live/live_battle.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/server_address.h"
#include "ui/ask_popup.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"

namespace GameManager {
namespace {

using KzNetworkHelper::battle;
using ProcessButton::MessageBox_TextKey, ProcessButton::ShowReconnectMessageBox;

// A battle was found but did not begin: the game server knows whether there is one.
void checkReconnect(const Reply& reply) {
  for (Node* window : {&ProcessButton::Matchingobj, &ProcessButton::FriendMatchingObj, &ProcessButton::BattleSelectPopup})
    destroy(std::exchange(*window, {}));
  if (!reply.success) return MessageBox_TextKey(false, "GM_BELL", "TCP_TEXT_NOCONNECT");
  session->tempBattleInfo = reply.text(3);
  ShowReconnectMessageBox("", false, true);
}
const Replies replies{{Totalpacket_type::checkReconnect, checkReconnect}};

// A battle could not be loaded. Whoever doesn't want to come back to it gives it up for good.
void giveUpUnreadyBattle(const ProcessButton::Question::Parts&) {
  using namespace ProcessButton;
  TestLeaveBattle();
  session->currentBattleInfo.clear();
  sendtotalpacket(Totalpacket_type::SetBattleInfo, "0", "0");
  DelaySendServerTCP(Totalpacket_type_battle::pt_SetUserState, "0", KzNetworkHelper::chat, 0);
}
const ProcessButton::Questions questions{{ProcessButton::eAskType::reconnectFail,
                                          {"GM_BELL", ProcessButton::asks("PB_TEXT_RECONNECTFAIL"),
                                           [](const auto&) { TestLeaveBattle(); }, giveUpUnreadyBattle}}};

}  // namespace

void TestLeaveBattle() {
  ProcessButton::Onclick_close();
  session->packetqueue.clear();
  if (ProcessButton::inBattle()) dynamic_cast<BattleFrame&>(*BattleMode::current).abandon();
  else ProcessButton::ChangeUI(ProcessButton::UI_STATE::lobby);
}

void ErrorReconnect() {
  ProcessButton::isShowReconnectMessage = false;
  const std::string lost = session->tempBattleInfo;  // which the lobby forgets
  TestLeaveBattle();
  if (lost.empty()) return ProcessButton::connections.SetupLogout();
  session->currentBattleInfo = lost;
  session->tempBattleInfo.clear();
  if (instance->connector(battle).isConnected()) ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_Logout, "");
  instance->connector(battle).DisConnect();  // it may only seem to stand
  instance->start(ReconnectGame());
}

bool hasBattleToResume() { return !session->currentBattleInfo.empty() && session->currentBattleInfo != "0"; }

// Own id, the other player's, the battle server's number, the room's.
Routine ReconnectGame() {
  session->reconnect = true;
  const std::string info = session->currentBattleInfo;
  const auto fields = parts(info, '#', 4);
  ProcessButton::connectTCPServer(std::string(fields[2]));
  co_await Until{[] { return instance->connector(battle).isConnected(); }};
  co_await RealSeconds(1);
  ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_ReconnectPVPRoom, LiveBattle::setUp(fields[3], fields[1]));
}

}  // namespace GameManager
