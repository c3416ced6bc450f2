// What the game says while no live battle runs: pings, chat rooms joined, what the player is doing.
#include "engine/format.h"
#include "server/message.h"

namespace server {
namespace {

void pt_PingCheckChat(Message& message) { message.reply(BT_battle::pongChat); }

void pt_JoinChatRoom(Message& message) { message.world.states.try_emplace(message.player, 0); }

void pt_SetUserState(Message& message) {
  message.world.states[message.player] = parseInt(message.values[0]);
}

// Which friends are here, and what they do.
void pt_UpdateFriendList(Message& message) {
  std::string ids, states;
  for (std::string_view id : message.values) {
    const auto found = message.world.states.find(std::string(id));
    if (!ids.empty()) ids += '#', states += '#';
    ids += id;
    states += std::to_string(found == message.world.states.end() ? -1 : found->second);
  }
  message.reply(BT_battle::setFriendState, ids, ids.empty() ? "" : states);
}

const Commands commands{{Totalpacket_type_battle::pt_PingCheckChat, pt_PingCheckChat},
                        {Totalpacket_type_battle::pt_JoinChatRoom, pt_JoinChatRoom},
                        {Totalpacket_type_battle::pt_SetUserState, pt_SetUserState},
                        {Totalpacket_type_battle::pt_UpdateFriendList, pt_UpdateFriendList}};

}  // namespace
}  // namespace server
