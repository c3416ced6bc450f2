// Players' connections, and the messages that go there.
#pragma once

#include "wire/battle_messages.h"

namespace server {

using wire::BT_battle;

enum class Channel { battle, chat, match };

// Messages that take effect together, at a time of the battle's clock; 0 means at once.
class Batch {
 public:
  explicit Batch(double time = 0) : time(time) {}
  // Throws if a field contains a separator.
  Batch& add(BT_battle type, std::string_view user = "", std::string_view data = "",
             std::initializer_list<std::string_view> more = {});
  Batch& addMessageBox(std::string_view textKey);  // shows a text in a message box
  bool empty() const { return messages.empty(); }
  std::string frame() const;

  double time;

 private:
  std::string messages;
};

class Outlet {  // one connection
 public:
  virtual void send(std::string_view frame) = 0;
  virtual void disconnect() = 0;

 protected:
  ~Outlet() = default;
};

class Connections {
 public:
  void open(Channel channel, const std::string& player, Outlet& outlet);  // closes an older connection
  // False if a newer connection has replaced it.
  bool close(Channel channel, const std::string& player, const Outlet& outlet);
  void disconnect(Channel channel, const std::string& player) const;
  // Rate limit: false if the player sends too much. Honest games need a third of it. The rest is for network outages, after
  // which much arrives at once.
  bool allows(Channel channel, const std::string& player, size_t bytes, int64_t now);
  bool has(Channel channel, const std::string& player) const { return outlets.contains({channel, player}); }
  // True if the player's game is in the foreground. In the background, the match connection may survive, but never the chat
  // connection.
  bool isInForeground(const std::string& player) const { return has(Channel::match, player) && has(Channel::chat, player); }
  bool send(Channel channel, const std::string& player, const Batch& batch) const;  // false if the player isn't connected
  void send(Channel channel, const std::set<std::string>& players, const Batch& batch);

  // Runs the rest of a long task after other work. Messages to many players are sent in portions.
  std::function<void(std::function<void()> rest)> defer = [](const auto& rest) { rest(); };

 private:
  struct Broadcast {
    Channel channel;
    std::vector<std::string> players;
    std::string frame;
  };
  void sendNext(const std::shared_ptr<Broadcast>& broadcast);

  struct Allowance {
    double seconds;  // what they may still send, in seconds at the highest rate
    int64_t lastCounted;
  };
  std::map<std::pair<Channel, std::string>, Outlet*> outlets;
  // These survive a reconnect, so that it doesn't reset the limit.
  std::map<std::pair<Channel, std::string>, Allowance> allowances;
};

}  // namespace server
