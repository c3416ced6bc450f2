#include "central_manager.h"

#include "core/friends.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/platform.h"
#include "engine/preferences.h"
#include "engine/state.h"
#include "engine/tree.h"
#include "messages.h"
#include "net/patch.h"
#include "network_manager.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

using namespace GameManager;
using KzNetworkHelper::battle, KzNetworkHelper::chat, KzNetworkHelper::match;
using wire::Totalpacket_type_battle;

namespace {

constexpr int64_t timeCheckInterval = 60'000, patchCheckInterval = 60'000, pingInterval = 5000;
constexpr int maxPendingPings = 2;

struct NextChecks {
  int64_t timeCheck = 0, pings = 0, patchCheck = 0;
};
PerLogin<NextChecks> nextChecks;
PerLogin<int> userState;

// True if `time` has passed. Then it also becomes the time of the next check.
bool isDue(int64_t& time, int64_t period) {
  const int64_t now = Clock::steady();
  if (now <= time) return false;
  time = now + period;
  return true;
}

// During these battles, the game doesn't check its connections to the chat and match servers.
bool pausesPings() {
  using enum ProcessButton::UI_STATE;
  constexpr std::array battles{battle_single, battle_pvp, battle_coop, battle_coop_ai};
  return std::ranges::count(battles, ProcessButton::curUIState) > 0;
}

// Joins the player's chat rooms and sends their state. Every new connection to the chat server needs this.
void joinChat() {
  using enum Totalpacket_type_battle;
  const auto join = [](int64_t room) { ProcessButton::SendServerTCP(pt_JoinChatRoom, std::to_string(room) + "|1", chat); };
  join(1);
  if (const int64_t guild = playerinfo::Data_int[playerinfo::ST_characterdata_int::guildindex]; guild > 0)
    join(-100 * guild);
  ProcessButton::SendServerTCP(pt_SetUserState, std::to_string(userState), chat);
  watchFriends();
  onChatOpened.run();
}

void ping(int channel) {
  using enum Totalpacket_type_battle;
  ProcessButton::SendServerTCP(channel == chat ? pt_PingCheckChat : pt_PingCheckMatch, "", channel);
}

void pongChat(const Message&) { (*pingcount)[chat] = 0; }
const MessagesAtOnce messages{{BT_battle::pongChat, pongChat}};

}  // namespace

void CentralManager::awake() {
  if (instance) return destroy(node());  // there must be only one
  instance = this;
  for (int channel : {battle, chat, match}) connectors_->at(size_t(channel)) = std::make_unique<KzConnector>(channel);
  connector(chat).onConnected = joinChat;
  connector(match).onConnected = [] { ping(match); };  // the server may have messages to repeat
}

void CentralManager::onDestroy() {
  if (instance.get() == this) instance = {};
}

void CentralManager::reconnect(int channel) {
  (*pingcount)[size_t(channel)] = 0;
  connector(channel).DisConnect();
  connector(channel).Connect();
}

void CentralManager::update() {
  if (!isGameStarted) return;
  checkTime();
  handleTexts();
  checkPatch();
  if (pausesPings() || !isDue(nextChecks->pings, pingInterval)) return;
  checkConnection(chat);
  checkConnection(match);
}

// A game in the background receives nothing. So it closes the chat connection: friends see that the player is away, and the
// server stores their messages.
void CentralManager::onBackground(bool away) {
  if (!isGameStarted) return;
  if (away) return connector(chat).DisConnect();
  *nextChecks = {};  // check everything now
  for (int channel : {chat, match}) {
    (*pingcount)[size_t(channel)] = maxPendingPings - 1;  // the connection may be dead: allow only one unanswered ping
    if (!connector(channel).isConnected()) reconnect(channel);
  }
}

// The answer sets the clock, and tells whether the game data or the account have changed.
void CentralManager::checkTime() {
  if (isDue(nextChecks->timeCheck, timeCheckInterval))
    NetworkManager::SendPacket(wire::PACKETTYPE::PT_checktime, std::to_string(GameDataManager::dataversion), false);
}

// A new version can be published at any time.
void CentralManager::checkPatch() {
  if (!ProcessButton::inBattle() && isDue(nextChecks->patchCheck, patchCheckInterval)) start(Patch::checkVersion());
}

void CentralManager::handleTexts() {
  constexpr int minTexts = 100;
  const auto tunable = GameDataManager::cell(GameDataManager::systemDataTemplateID_::attackSpeedMax, 2);
  for (int left = std::max(minTexts, readInt(tunable).value_or(0)); left > 0; --left) {
    if (packetqueue->empty()) return;
    const std::string text = std::move(packetqueue->front());
    packetqueue->pop_front();
    guarded("a text", "of the TCP servers", [&] { ParsePacket(text); });
  }
}

void CentralManager::checkConnection(int channel) {
  int& pending = (*pingcount)[size_t(channel)];
  const bool connected = connector(channel).isConnected();
  if (connected && pending < maxPendingPings) {
    ++pending;
    return ping(channel);
  }
  if (channel == chat)
    NetworkManager::SendServerlog((connected ? "client_Chat {0} PingOver," : "client_Chat {0} isNotConnected,") +
                                  FileManager::id);
  reconnect(channel);
}

void GameManager::setUserState(int state) {
  userState = state;
  if (ProcessButton::isConnected(chat))
    ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_SetUserState, std::to_string(state), chat);
}

void GameManager::watchFriends() {
  if (friendDict->empty()) return;
  ProcessButton::SendServerTCP(Totalpacket_type_battle::pt_UpdateFriendList,
                               join(*friendDict, '|', [](const auto& entry) { return entry.first; }), chat);
}

void GameManager::SendLocalNotifications(float delay, const std::string& title, const std::string& text, int id) {
  if (preferences::getText("LocalAndroidPush", "1") == "1") platform::notify(id, {title, text, delay});
}

void GameManager::CancelLocalNotifications(int id, bool all) {
  if (all) platform::cancelNotifications();
  else platform::cancelNotification(id);
}
