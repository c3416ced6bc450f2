// Messages on the TCP connections. As with HTTP requests, each number has one function, which registers itself.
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
  std::string_view text;                 // everything after the number
  std::vector<std::string_view> values;  // the text's parts; always at least one

  void reply(const Batch& batch) { world.connections.send(channel, player, batch); }
  void reply(BT_battle type, std::string_view user = "", std::string_view data = "",
             std::initializer_list<std::string_view> more = {}) {
    reply(Batch().add(type, user, data, more));
  }
  int number(size_t place, int min, int max) const;  // throws if it isn't a number within these limits
};

using MessageHandler = void (*)(Message&);

struct Commands {
  Commands(std::initializer_list<std::pair<Totalpacket_type_battle, MessageHandler>> handlers);
};

// Handles a command from a connected player.
void receive(World& world, Channel channel, const wire::Command& command);

}  // namespace server
