// Commands on the TCP connections: like HTTP requests, each number has one function that registers itself.
#pragma once

#include "wire/envelope.h"
#include "world.h"

namespace server {

using wire::Totalpacket_type_battle;

class Message {
 public:
  World& world;
  const std::string& player;
  Channel channel;
  Totalpacket_type_battle type;
  std::string_view text;                 // behind the number
  std::vector<std::string_view> values;  // the text's parts; always at least one

  void reply(const Batch& text) { world.connections.tell(channel, player, text); }
  void reply(BT_battle type, std::string_view user = "", std::string_view data = "",
             std::initializer_list<std::string_view> more = {}) {
    reply(Batch().add(type, user, data, more));
  }
  int number(size_t place, int lowest, int highest) const;  // throws when it isn't one or lies outside
};

using MessageHandler = void (*)(Message&);

struct Commands {
  Commands(std::initializer_list<std::pair<Totalpacket_type_battle, MessageHandler>> handlers);
};

// Of a player whose connection is open.
void receive(World& world, Channel channel, const wire::Command& command);

}  // namespace server
