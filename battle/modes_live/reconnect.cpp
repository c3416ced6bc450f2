#include "reconnect.h"

#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "core/signed_in.h"
#include "core/text_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "net/account_load.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "net/server_address.h"
#include "ui/ask_popup.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"

namespace GameManager {
namespace {

using KzNetworkHelper::battle;
using wire::BT_battle, wire::Totalpacket_type_battle;

RoutineRef reconnecting;

// Reports the player's kills to the game server, and starts to reconnect.
void onBattleConnectionLost(const std::error_code& error) {
  const auto lost = LiveBattle::running();
  if (!lost || lost->isFieldStopped() || isReconnecting()) return;
  lost->reportKills();
  const bool duel = lost->mode() == Fight::duel;
  if (error == std::errc::not_connected)
    NetworkManager::SendServerlog(formatText("[TCPNetworkError] CheckTCP IS DIE {0} {1} {2}", duel ? "PVP" : "Coop",
                                             FileManager::id, KzNetworkHelper::ip(battle)) +
                                  (duel ? "" : " " + std::to_string(monstergenerate::instance->WaveCount)));
  ProcessButton::ShowReconnectMessageBox("TCP_TEXT_NETWORKERROR2", false, false);
}

// Queues messages for their time in the battle. If one comes much too late, the two machines' boards may differ. Then this
// tells the server, which can ask for a snapshot.
bool queueMessages(float time, std::string_view messages) {
  constexpr float maxDelay = 2;
  const auto battle = BattleManager::instance;
  if (!battle) return false;
  const float late = time > 0 ? battle->TotalTime - time : 0;
  if (late > maxDelay && LiveBattle::running() && !isReturning)
    ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_SetDelayTime, std::to_string(int(late * 1000)));
  battle->packetlist.push_back({time, std::string(messages)});
  return true;
}

// True while a returning player waits for a snapshot. Board changes until then are skipped: the snapshot contains them.
bool isAwaitingSnapshot() {
  const auto running = LiveBattle::running();
  return running && running->stagetype == LiveBattle::stage_type::reconnect;
}

void reconnectIfNeeded() {
  if (instance && hasBattleToResume() && !isReconnecting()) reconnecting = instance->start(ReconnectGame());
}

// If this game still shows the battle, it says so first: it may be the only one that knows the current state.
void requestReturn(const std::string& info) {
  const auto fields = parts(info, '#', 4);  // own id, the other player's, the battle server's number, the room's
  const auto shown = LiveBattle::running();
  if (shown && shown->isReady()) ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_ReturnBackground, "");
  ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_ReconnectPVPRoom, LiveBattle::ownSetUp(fields[3], fields[1]));
}

bool connected() { return instance->connector(battle).isConnected(); }

const bool hooked = [] {
  KzConnector::onBattleLost = onBattleConnectionLost;
  battleTime = {queueMessages, isAwaitingSnapshot};
  onGameStart.add(reconnectIfNeeded);
  return true;
}();

const AccountParts accountParts{{AccountPart::battle, [](std::string_view text) { currentBattleInfo = std::string(text); }}};

// For a battle that failed to load. A player who doesn't want to return to it gives it up for good.
void giveUpUnreadyBattle(const ProcessButton::Question::Parts&) {
  TestLeaveBattle();
  currentBattleInfo->clear();
  BattleFrame::reportEnd();
}
const ProcessButton::Questions questions{{ProcessButton::eAskType::reconnectFail,
                                          {"GM_BELL", ProcessButton::asks("PB_TEXT_RECONNECTFAIL"),
                                           [](const auto&) { TestLeaveBattle(); }, giveUpUnreadyBattle}}};

}  // namespace

void TestLeaveBattle() {
  ProcessButton::Onclick_close();
  packetqueue->clear();
  if (const auto running = dynamic_cast<BattleFrame*>(BattleMode::current.get())) running->abandon();
  else ProcessButton::ChangeUI(ProcessButton::UI_STATE::lobby);
}

void ErrorReconnect() {
  ProcessButton::isShowReconnectMessage = false;
  ProcessButton::Onclick_close();
  if (!isReconnecting()) return ProcessButton::connections.SetupLogout();
  if (LiveBattle::running()) BattleManager::instance->pause("GM_TEXT_RECONNECTPLAYER");
}

bool isReconnecting() { return reconnecting.running(); }

void endReconnect() {
  reconnecting.stop();
  if (std::exchange(*ProcessButton::isShowReconnectMessage, false)) ProcessButton::DestroymessageBoxpopup();
}

bool hasBattleToResume() { return !currentBattleInfo->empty() && *currentBattleInfo != "0"; }

Routine ReconnectGame() {
  constexpr int64_t battleTimeout = 60'000;  // ms; then the battle is over, or continues without this player
  int answerTimeout = 60;                    // tenths of a second to wait for an answer
  const int64_t lost = Clock::steady();
  const std::string info = currentBattleInfo, server(parts(info, '#', 4)[2]);
  isReturning = true;
  LiveBattle::running() ? ProcessButton::connectTCPServer() : ProcessButton::connectTCPServer(server);
  for (;; ProcessButton::connectTCPServer()) {
    while (!connected()) {
      if (LiveBattle::running() && Clock::steady() > lost + battleTimeout) TestLeaveBattle();
      co_await NextTick();
    }
    requestReturn(info);
    for (int waited = 0; connected() && waited < answerTimeout; ++waited) co_await RealSeconds(0.1f);
    if (connected()) answerTimeout += 60;  // the answer may still be on its way, over a slow connection
  }
}

}  // namespace GameManager

void ProcessButton::ShowReconnectMessageBox(std::string_view msg, bool logout, bool callLobby) {
  const auto live = LiveBattle::running();
  if (live ? live->isFieldStopped() : !callLobby) return;  // a decided battle needs no connection
  if (live) live->onConnectionLost();
  DestroymessageBoxpopup();  // this message is more important than any open one
  MessageBox(TextManager::GetString("GM_BELL"), TextManager::GetString(msg.empty() ? "TCP_TEXT_NETWORKERROR2" : msg),
             logout ? connections.SetupLogout : GameManager::ErrorReconnect);
  isShowReconnectMessage = true;
  if (logout || GameManager::tempBattleInfo->empty()) return;
  *GameManager::currentBattleInfo = *GameManager::tempBattleInfo;
  GameManager::reconnectIfNeeded();
}
