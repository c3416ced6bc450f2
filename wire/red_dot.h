// The red dots on the lobby's buttons, of which the server tells how much is new behind each.
#pragma once

namespace wire {

enum class RedDot {
  store,
  dice,
  event = 4,
  quest = 6,
  inventory = 8,
  worldMap,
  notice,
  post = 13,
  castle = 15,
  rune,
  friendInvitation = 20,
  friendRequest = 22,
  guildRequest,
};

}  // namespace wire
