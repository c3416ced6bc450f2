// On which connections a player is reached, and the texts that go there.
#pragma once

#include "wire/battle_messages.h"

namespace server {

using wire::BT_battle;

enum class Channel { battle, chat, match };

// Messages that take effect together, at a time of the battle's clock: 0 is at once.
class Batch {
 public:
  explicit Batch(double time = 0) : time(time) {}
  // Throws when a field holds what separates fields.
  Batch& add(BT_battle type, std::string_view user = "", std::string_view data = "",
             std::initializer_list<std::string_view> more = {});
  Batch& explain(std::string_view textKey);  // in a small box
  bool empty() const { return messages.empty(); }
  std::string frame() const;

  double time;

 private:
  std::string messages;
};

class Outlet {  // one connection
 public:
  virtual void send(std::string_view frame) = 0;
  virtual void hangUp() = 0;

 protected:
  ~Outlet() = default;
};

class Connections {
 public:
  void open(Channel channel, const std::string& player, Outlet& outlet);         // closes an older one
  bool close(Channel channel, const std::string& player, const Outlet& outlet);  // false: a newer one serves
  void hangUp(Channel channel, const std::string& player) const;
  // False: they send too much. An honest game needs a third of what is allowed, but after a hole in the network much comes
  // at once.
  bool admits(Channel channel, const std::string& player, size_t bytes, int64_t now);
  bool has(Channel channel, const std::string& player) const { return outlets.contains({channel, player}); }
  // Of a game in the background the connection to the match server may stand, but never that of the chat.
  bool isAwake(const std::string& player) const { return has(Channel::match, player) && has(Channel::chat, player); }
  bool tell(Channel channel, const std::string& player, const Batch& batch) const;  // false: nobody is there
  void tell(Channel channel, const std::set<std::string>& players, const Batch& batch);

  // Many players are told some at a time: what is left runs when others have had their turn.
  std::function<void(std::function<void()> rest)> later = [](const auto& rest) { rest(); };

 private:
  struct Round {
    Channel channel;
    std::vector<std::string> players;
    std::string frame;
  };
  void tellNext(const std::shared_ptr<Round>& round);

  struct Allowance {
    double seconds;  // of what they may send
    int64_t counted;
  };
  std::map<std::pair<Channel, std::string>, Outlet*> outlets;
  std::map<std::pair<Channel, std::string>, Allowance> allowances;  // a new connection brings no new one
};

}  // namespace server
