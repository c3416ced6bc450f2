// Commands on the TCP connections: like HTTP requests, each number has one function that registers itself.
#pragma once

#include "net/wire/envelope.h"
#include "net/wire/vocabulary.h"
#include "world.h"

namespace server {

using wire::BT_battle;
using wire::Totalpacket_type_battle;

class Message {
 public:
  World& world;
  const std::string& player;
  std::vector<std::string_view> values;  // without the number

  // Sent at once to this player: type, user id, data, extra. Action time 0: in the lobby.
  void reply(BT_battle type, std::string_view user = "", std::string_view data = "",
             std::string_view extra = "") {
    answers += std::to_string(int(type));
    for (std::string_view field : {user, data}) answers.append(",").append(field);
    if (!extra.empty()) answers.append(",").append(extra);
    answers += '$';
  }
  std::string answers;
};

using MessageHandler = void (*)(Message&);

struct Commands {
  Commands(std::initializer_list<std::pair<Totalpacket_type_battle, MessageHandler>> handlers);
};

// The frames that answer one command; empty when none does.
std::string answer(World& world, const wire::Command& command);

}  // namespace server
