#include "reconnect.h"

#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "core/text_manager.h"
#include "core/util.h"
#include "engine/format.h"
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
using wire::BT_battle;

// What the player did in the battle is told to the game server, and the way back is offered.
void battleLost(const std::error_code& error) {
  const auto lost = LiveBattle::running();
  if (!lost || lost->fieldStops() || ProcessButton::isShowReconnectMessage) return;
  lost->reportKills();
  const bool duel = lost->mode() == LiveBattle::duel;
  if (error == std::errc::not_connected)
    NetworkManager::SendServerlog(formatText("[TCPNetworkError] CheckTCP IS DIE {0} {1} {2}", duel ? "PVP" : "Coop",
                                             FileManager::id, KzNetworkHelper::ip(battle)) +
                                  (duel ? "" : " " + std::to_string(monstergenerate::instance->WaveCount)));
  ProcessButton::ShowReconnectMessageBox("TCP_TEXT_NETWORKERROR2", false, false);
}

bool keepMessages(float time, std::string_view messages) {
  if (!BattleManager::instance) return false;
  BattleManager::instance->packetlist.push_back({time, std::string(messages)});
  return true;
}

// A player who comes back gets the whole boards soon: what changes them until then would be counted twice.
bool boardsHold(BT_battle type) {
  constexpr std::array changes{BT_battle::newCharacter,   BT_battle::updateCharacter, BT_battle::monsterkill,
                               BT_battle::combinemonster, BT_battle::UIUpdatesp,      BT_battle::spawnmonster,
                               BT_battle::HeartBreak,     BT_battle::powerup,         BT_battle::fireSpcialSkill,
                               BT_battle::bossRespawn,    BT_battle::MonsterTeleport};
  const auto running = LiveBattle::running();
  return running && running->stagetype == LiveBattle::stage_type::reconnect && std::ranges::count(changes, type);
}

void resume() {
  if (hasBattleToResume()) instance->start(ReconnectGame());
}

const bool hooked = [] {
  KzConnector::onBattleLost = battleLost;
  battleTime = {keepMessages, boardsHold};
  onGameStart.add(resume);
  return true;
}();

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
  if (const auto running = dynamic_cast<BattleFrame*>(BattleMode::current.get())) running->abandon();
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

void ProcessButton::ShowReconnectMessageBox(std::string_view msg, bool logout, bool callLobby) {
  const auto battle = BattleMode::current;
  const bool live = battle && battle->live();
  if (live ? battle->fieldStops() : !callLobby) return;  // a decided battle needs no connection
  isShowReconnectMessage = true;
  MessageBox(false, TextManager::GetString("GM_BELL"), TextManager::GetString(msg.empty() ? "TCP_TEXT_NETWORKERROR2" : msg),
             logout ? connections.SetupLogout : GameManager::ErrorReconnect);
}
