#include "friends.h"

#include "engine/date.h"
#include "engine/format.h"
#include "message.h"
#include "townsfolk.h"
#include "wire/society.h"

namespace server {

int Friends::stateOf(const std::string& player) const {
  const auto found = states.find(player);
  return found == states.end() ? -1 : found->second.activity;
}

bool Friends::isPartnerLikely(const std::string& player, int64_t now) const {
  constexpr int lobby = 0, gettingReady = 3;
  constexpr int64_t maxTime = 10 * minuteMs;  // a player who stays there for longer is busy with something else
  return std::ranges::any_of(states, [&](const auto& other) {
    const auto& [activity, since] = other.second;
    return other.first != player && (activity == lobby || activity == gettingReady) && now < since + maxTime;
  });
}

void changeState(World& world, const std::string& player, int state) {
  if (world.friends.stateOf(player) == state) return;
  if (state < 0) world.friends.states.erase(player);
  else world.friends.states[player] = {state, world.steady()};
  const auto account = world.accounts.load(player);
  if (!account) return;
  for (const std::string& other : friendsIn(*account))
    world.connections.send(Channel::chat, other, Batch().add(BT_battle::setFriendState, player, std::to_string(state)));
}

namespace {

void pt_PingCheckChat(Message& message) { message.reply(BT_battle::pongChat); }

void pt_SetUserState(Message& message) { changeState(message.world, message.player, message.number(0, 0, 9)); }

// Returns the players that a message names, without duplicates. The limit is the largest number of friends.
std::vector<std::string> playersIn(const Message& message) {
  constexpr size_t limit = 100;
  std::vector<std::string> players;
  for (const auto player : message.values)
    if (players.size() < limit && std::ranges::find(players, player) == players.end()) players.emplace_back(player);
  return players;
}

void pt_UpdateFriendList(Message& message) {
  const auto account = message.world.accounts.load(message.player).value();
  std::string ids, states;
  for (const std::string& id : playersIn(message)) {
    if (!isFriend(account, id)) continue;
    addItem(ids, '#', id);
    addItem(states, '#', isTownsfolk(id) ? stateOf(id, message.world.now()) : message.world.friends.stateOf(id));
  }
  message.reply(BT_battle::setFriendState, ids, states);
}

// Makes the games of these players load news. The server must have allowed each notification, and there is a limit per
// minute.
void notifyPlayers(Message& message, const Batch& batch) {
  constexpr int limit = 30;
  World& world = message.world;
  for (const std::string& player : playersIn(message))
    if (world.friends.news[message.player].erase(player) > 0 &&
        world.friends.notifications.count(player, world.steady()) <= limit)
      world.connections.send(Channel::chat, player, batch);
}

void pt_SendFriendinvite(Message& message) {
  const auto account = message.world.accounts.load(message.player).value();
  const std::string to(message.values[0]);
  if (!isFriend(account, to)) return;
  auto invitation = record::read<wire::RoomInvitation>(message.values.at(1), '#');
  if (!message.world.match.isOpen(account.id, invitation.room)) return;
  if (!message.world.chat.allows(account.id + " invites " + to, {.burst = 3, .interval = 10'000}, message.world.steady()))
    return message.reply(BT_battle::rejectFriendinvite, to);  // more invitations would flood the friend's lobby
  invitation.id = account.id;
  invitation.name = account[Text::nickname];
  invitation.grade = account[Number::grade];
  const std::string text = record::write(invitation, '#');
  const Invitation sent{
      .invites = Batch().add(BT_battle::sendFriendinvite, account.id, text),
      .ends = Batch().add(BT_battle::SendChatBattle, "",
                          formatText("{0}#2######{1}#{2}#1", account.id, invitation.battle, invitation.room))};
  if (!message.world.connections.send(Channel::chat, to, sent.invites))
    return message.reply(BT_battle::sendFriendinviteWebServer, to, text);
  message.world.chat.invited[account.id].insert_or_assign(to, sent);
}

void pt_RejectFriendinvite(Message& message) {
  const std::string inviter(message.values[0]);
  forgetInvitation(message.world, inviter, message.player);
  message.world.connections.send(Channel::chat, inviter, Batch().add(BT_battle::rejectFriendinvite, message.player));
}

void pt_RefreshFriend(Message& message) { notifyPlayers(message, Batch().add(BT_battle::refreshFriend)); }
void pt_UpdateLobbyReddot(Message& message) { notifyPlayers(message, Batch().add(BT_battle::refreshFriend, "", "Lobby")); }

using Command = Totalpacket_type_battle;
const Commands commands{
    {Command::pt_PingCheckChat, pt_PingCheckChat},           {Command::pt_SetUserState, pt_SetUserState},
    {Command::pt_UpdateFriendList, pt_UpdateFriendList},     {Command::pt_SendFriendinvite, pt_SendFriendinvite},
    {Command::pt_RejectFriendinvite, pt_RejectFriendinvite}, {Command::pt_RefreshFriend, pt_RefreshFriend},
    {Command::pt_UpdateLobbyReddot, pt_UpdateLobbyReddot}};

}  // namespace
}  // namespace server
