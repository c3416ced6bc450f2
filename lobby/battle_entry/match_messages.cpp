// Messages from the match server and the battle server that take the player into a battle and back to the lobby.
#include "battle/modes_live/live_battle.h"
#include "battle/modes_live/reconnect.h"
#include "core/signed_in.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/battle_entry/matchmaking.h"
#include "lobby/shell/missed_results.h"
#include "lobby/social/chat_games.h"
#include "net/central_manager.h"
#include "net/message_values.h"
#include "net/messages.h"
#include "net/server_address.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

namespace GameManager {
namespace {

using namespace ProcessButton;
using KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match;

void close(int channel) {
  if (instance) instance->connector(channel).DisConnect();
}

// Battles

template <UI_STATE screen>
void startBattle(const Message&) {
  endReconnect();
  const auto running = LiveBattle::running();
  const bool isAuto = running && running->isAuto;
  if (running) {
    isReturning = true;  // the server may also restart the battle for a player who wasn't away
    running->closeForReturn();
  }
  ChangeUI(screen);
  if (isAuto) LiveBattle::running()->toggleAuto();
  destroy(Matchingobj);
}

template <int type>
void startWithComputer(const Message&) {
  if (isSearching(type)) enterAIBattle(type);  // otherwise the player has cancelled the search
}

void changeUI(const Message& message) {
  const auto screen = UI_STATE(MessageValues(message.data).within(0, 0, int(UI_STATE::max) - 1));
  endReconnect();
  if (LiveBattle::running()) return TestLeaveBattle();
  if (screen == curUIState) claimMissedRewards();
  ChangeUI(screen);
}

// The search

void ShowMatchWaitingPopUp(const Message& message) {
  onclickWithFriendMatching_Ack(MessageValues(message.data).within(0, Fight::duel, Fight::coop), message.extra);
}

void endSearch(int type) {
  destroyobj(Matchingobj, true);
  reopenEntry(type);
}
void matchcancel(const Message& message) { endSearch(MessageValues(message.data).within(0, Fight::duel, Fight::coop)); }
void matchCancelFriend(const Message&) {
  if (Matchingobj) endSearch(Fight::duel);
}

void createFriendMatchRoom(const Message& message) {
  if (BattleSelectPopup || FriendMatchingObj) onclickWithFriendMakeRoom_Ack(message.data);
  else showChatGame(message.data, std::string(message.extra));  // extra: the invited player, if any
}

// Connects to the battle server that both players share. The second player joins a second later.
void goBattleServer(const Message& message) {
  const MessageValues values(message.data);
  const int type = values.within(2, Fight::duel, Fight::coop);
  if (inBattle() || !isAwaitingBattle(type)) return declineBattle(type);  // the player has left the search
  const bool isFirst = values.text(1) == FileManager::id;
  isReturning = false;
  if (instance && isMatchFound()) connectTCPServer();  // a repeated call: the phone may have changed networks
  else connectTCPServer(std::string(values.text(0)));
  showMatchFound(type);
  DelaySendServerTCP(Totalpacket_type_battle::pt_MakeRoomBattleServer,
                     formatText("{0}|{1}|{2}", type, message.user, values.text(isFirst ? 3 : 1)), battle, isFirst ? 0 : 1);
}

// Connections

void Logout(const Message&) {
  if (!isReturning) close(battle);
  destroy(Matchingobj);
  if (refuseChatGame() || !FriendMatchingObj) return;
  destroy(FriendMatchingObj);
  MessageBox_TextKey("GM_BELL", "GM_TEXT_REJECT");
}

void Logout_Match(const Message& message) {
  if (message.user.empty()) close(match);
  if (message.user == "1") close(chat);
}

void ReconnectPVPRoom(const Message&) { SendServerTCP(Totalpacket_type_battle::pt_pause, "0"); }
void pauseReq(const Message& message) { SendServerTCP(Totalpacket_type_battle::pt_pause, std::string(message.data)); }
void resetStreamData(const Message&) { sendInBackground(Totalpacket_type::SetBattleInfo, "0"); }  // no battle to return to

const Messages messages{{BT_battle::StartPVP_AI, startWithComputer<Fight::duel>},
                        {BT_battle::StartMulti_AI, startWithComputer<Fight::coop>},
                        {BT_battle::matchcancel, matchcancel},
                        {BT_battle::ReconnectPVPRoom, ReconnectPVPRoom},
                        {BT_battle::pauseReq, pauseReq},
                        {BT_battle::resetStreamData, resetStreamData}};
const ScreenMessages screenMessages{{BT_battle::startpvp, startBattle<UI_STATE::battle_pvp>},
                                    {BT_battle::startMulti, startBattle<UI_STATE::battle_coop>},
                                    {BT_battle::changeUI, changeUI}};
const MessagesAtOnce atOnce{{BT_battle::ShowMatchWaitingPopUp, ShowMatchWaitingPopUp},
                            {BT_battle::matchCancelFriend, matchCancelFriend},
                            {BT_battle::createFriendMatchRoom, createFriendMatchRoom},
                            {BT_battle::goBattleServer, goBattleServer},
                            {BT_battle::Logout, Logout},
                            {BT_battle::Logout_Match, Logout_Match}};

}  // namespace
}  // namespace GameManager
