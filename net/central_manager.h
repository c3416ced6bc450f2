// The central manager loads the game data and the account, maintains the connections, and passes on messages.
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
  void onBackground(bool away) override;
  void onDestroy() override;

 private:
  void checkTime();
  void checkPatch();
  void handleTexts();
  void checkConnection(int channel);
  using Connectors = std::array<std::unique_ptr<KzConnector>, KzNetworkHelper::ports.size()>;
  NotCopied<Connectors> connectors_;
};

namespace GameManager {

inline Ref<CentralManager> instance;
inline PerRun<bool> bUserAIMode;  // the computer plays the player's side as well

// Signs in as a guest if nobody is signed in, then loads the game data and the account. After a failure, the player can try
// again. So this routine only ends when the lobby is open.
Routine Connect();
void leaveAccount();  // for the way back to the title: closes the connections and resets the player's state

bool ReceiveUserData(std::string_view text);  // returns false and changes nothing if the text is damaged
void InitPunitiveDeck();
void StartGame();            // opens the lobby after the first loading of the account
inline Actions onGameStart;  // runs when the lobby has opened
inline PerLogin<bool> isGameStarted;
inline Actions onChatOpened;  // runs for each new chat connection, also in battles: features ask for what they have missed

void setUserState(int state);  // friends see it; core/friends.h lists the states
void watchFriends();           // asks the chat server for the states of all friends

inline PerLogin<std::array<int, 3>> pingcount;         // unanswered pings of each connection
inline PerLogin<std::deque<std::string>> packetqueue;  // unread texts from the TCP servers

// Notifications on the device, unless the player has turned them off.
void SendLocalNotifications(float delay, const std::string& title, const std::string& text, int id);
void CancelLocalNotifications(int id, bool all);

void ParsePacket(std::string_view text);         // handles a text from the TCP servers: time*message$message$
void ReceiveDataTCP(std::string_view messages);  // handles messages now, without waiting for their time

}  // namespace GameManager
