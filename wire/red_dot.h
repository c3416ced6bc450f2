// The red dots on the lobby's buttons. For each dot, the server sends the number of new things behind the button.
#pragma once

namespace wire {

enum class RedDot {
  store,
  dice,
  event = 4,
  quest = 6,
  inventory = 8,
  worldMap,  // games show it, but the server has nothing to report here
  notice,
  post = 13,
  castle = 15,
  rune,
  friendInvitation = 20,
  friendRequest = 22,
  guildRequest,
};

}  // namespace wire
