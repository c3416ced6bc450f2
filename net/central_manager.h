// The central manager: it loads data and account, keeps the connections, and hands on what arrives.
#pragma once
#include "core/fields.h"
#include "engine/actions.h"
#include "engine/component.h"
#include "engine/state.h"
#include "kz_connector.h"

class CentralManager : public Component {
 public:
  static constexpr Order order = Order::managers;
  KzConnector& connector(int channel) { return *connectors_->at(size_t(channel)); }
  void reconnect(int channel);

  void awake() override;
  void update() override;
  void onAway(bool away) override;
  void onDestroy() override;

 private:
  void checkTime();
  void checkPatch();
  void handleTexts();
  void watch(int channel);
  using Connectors = std::array<std::unique_ptr<KzConnector>, KzNetworkHelper::ports.size()>;
  Own<Connectors> connectors_;
};

namespace GameManager {

inline Ref<CentralManager> instance;
inline PerRun<bool> bUserAIMode;  // the computer plays the player's side as well

// From the title to the loaded account: signs in as a guest when nobody is, loads data and account. What fails is
// told and can be tried again, so it ends with the account. The lobby is open then.
Routine Connect();
void leaveAccount();  // back to the title: connections end, and nothing of this player stays

bool ReceiveUserData(std::string_view text);  // false: it is damaged, and nothing has changed
void InitPunitiveDeck();
void StartGame();            // once, behind the first account
inline Actions onGameStart;  // then the lobby is open
inline PerLogin<bool> isGameStarted;
inline Actions onChatOpened;  // a new connection, also in a battle: what was said and done meanwhile is to be asked for

void SetUserState(int state);  // friends see it, as core/friends.h counts it
void watchFriends();           // the chat server tells what they do

inline PerLogin<std::array<int, 3>> pingcount;         // pings not answered yet, by connection
inline PerLogin<std::deque<std::string>> packetqueue;  // texts of the TCP servers, not read yet

// On the device, unless the player wants none.
void SendLocalNotifications(float delay, const std::string& title, const std::string& text, int id);
void CancelLocalNotifications(int id, bool all);

void ParsePacket(std::string_view text);         // a text of the TCP servers: time*message$message$
void ReceiveDataTCP(std::string_view messages);  // a batch of messages that take effect now

}  // namespace GameManager
