#include "match.h"

#include "battle_room.h"
#include "coop.h"
#include "engine/format.h"
#include "message.h"

namespace server {
namespace {

// Milliseconds for which a search outlives a lost connection, and for which a guest waits for an absent owner.
constexpr int64_t maxAbsence = 60'000;
constexpr int64_t maxOwnerAbsence = 600'000;  // long enough for the owner to tell somebody the number
constexpr int firstRoom = 1000, lastRoom = 9999;
constexpr int maxVictories = 10;  // of one player over another in a day; more than most players win at all

// Milliseconds until a computer opponent takes over. Longer in co-op while another player might soon look for a partner.
int64_t searchTimeout(const World& world, const std::string& player, int mode) {
  return mode == Fight::coop && world.friends.isPartnerLikely(player, world.steady()) ? 20'000 : 5000;
}

void startSearch(Message& message, int mode) {
  for (size_t place = 0; place < 4; ++place) parseInt(message.values.at(place));  // class, power, trophies, streak
  const int64_t timeout = searchTimeout(message.world, message.player, mode);
  message.reply(BT_battle::ShowMatchWaitingPopUp, "", std::to_string(mode), {std::to_string(timeout)});
  message.world.match.search(message.world, message.player, mode, timeout);
}

// True if both have a chance: nobody wins with dice that are more than two to four levels behind.
bool isFair(int64_t power, int64_t other) {
  const auto [less, more] = std::minmax(power, other);
  return more <= less + less / 4 + 200;
}

void showMessage(World& world, const std::string& player, const char* text) {
  world.connections.send(Channel::match, player, Batch().addMessageBox(text));
}

void MatchReq(Message& message) { startSearch(message, Fight::duel); }
void MatchMultiReq(Message& message) { startSearch(message, Fight::coop); }
void MatchCancel(Message& message) {
  message.world.match.cancel(message.world, message.player);
  const auto room = message.world.roomOf(message.player);  // an opponent may have been found at the same moment
  if (room && room->awaitsPlayers()) room->leave(message.player);
}

void pt_CreateFriendRoom(Message& message) {
  const int number =
      message.world.match.openRoom(message.world, message.player, message.number(0, Fight::duel, Fight::coop));
  message.reply(BT_battle::createFriendMatchRoom, "", std::to_string(number));
}

// Opens a room from the chat: for one player if named, otherwise for everyone in the chat room.
void pt_CreateFriendRoom_Chat(Message& message) {
  const std::string_view invited = message.values.size() > 1 ? message.values[1] : "";
  const int number =
      message.world.match.openRoom(message.world, message.player, message.number(0, Fight::duel, Fight::coop), invited);
  message.reply(BT_battle::createFriendMatchRoom, "", std::to_string(number), {invited});
}

void pt_FriendMatchCancel(Message& message) { message.world.match.cancel(message.world, message.player); }

void pt_FriendMatchCancel_Chat(Message& message) {
  message.world.match.cancel(message.world, message.player);
  const bool byServer = message.values.size() > 1 && message.values[1] == "1";
  if (!byServer) message.reply(BT_battle::UpdateChat, "1", message.player);  // ends the invitation in the chat
}

void pt_JoinFriendRoom(Message& message) {
  message.world.match.joinRoom(message.world, message.player, parseInt(message.values[0]));
}

void pt_RejectFriendRoom(Message& message) {
  message.world.match.refuseRoom(message.world, message.player, parseInt(message.values[0]));
}

void pt_PingCheckMatch(Message& message) { message.reply(BT_battle::pongMatch); }

const Commands commands{{Totalpacket_type_battle::MatchReq, MatchReq},
                        {Totalpacket_type_battle::MatchMultiReq, MatchMultiReq},
                        {Totalpacket_type_battle::MatchCancel, MatchCancel},
                        {Totalpacket_type_battle::pt_CreateFriendRoom, pt_CreateFriendRoom},
                        {Totalpacket_type_battle::pt_CreateFriendRoom_Chat, pt_CreateFriendRoom_Chat},
                        {Totalpacket_type_battle::pt_FriendMatchCancel, pt_FriendMatchCancel},
                        {Totalpacket_type_battle::pt_FriendMatchCancel_Chat, pt_FriendMatchCancel_Chat},
                        {Totalpacket_type_battle::pt_JoinFriendRoom, pt_JoinFriendRoom},
                        {Totalpacket_type_battle::pt_RejectFriendRoom, pt_RejectFriendRoom},
                        {Totalpacket_type_battle::pt_PingCheckMatch, pt_PingCheckMatch}};

}  // namespace

bool playWithComputer(World& world, const std::string& player, int mode) {
  const Batch batch = Batch().add(mode == Fight::duel ? BT_battle::StartPVP_AI : BT_battle::StartMulti_AI);
  return world.connections.send(Channel::match, player, batch);
}

void Match::search(World& world, const std::string& player, int mode, int64_t timeout) {
  constexpr int maxNoShows = 3;
  if (sendToBattle(world, player)) return;
  const auto before = std::ranges::find(searches, player, &WaitingPlayer::player);  // games repeat an unanswered request
  const int64_t waitingSince = before != searches.end() && before->mode == mode ? before->waitingSince : world.steady();
  cancel(world, player);
  if (noShows[mode].hasReached(maxNoShows, player, world.steady())) return void(playWithComputer(world, player, mode));
  const auto account = mode == Fight::duel ? world.accounts.load(player) : std::nullopt;
  const int64_t power = account ? (*account)[Number::highCombatPower] : 0;
  const auto other = std::ranges::find_if(searches, [&](const WaitingPlayer& waiting) {
    return waiting.mode == mode && isFair(waiting.power, power) && world.connections.isInForeground(waiting.player) &&
           (mode == Fight::coop || !haveDuelledEnough(player, waiting.player, world.now()));
  });
  if (other == searches.end())
    return searches.push_back({.player = player,
                               .mode = mode,
                               .waitingSince = waitingSince,
                               .lastSeen = world.steady(),
                               .power = power,
                               .timeout = timeout});
  startBattle(world, std::string(other->player), player, mode, false);
}

bool Match::countVictory(const std::string& winner, const std::string& loser, int64_t now) {
  return victories.count(winner + " " + loser, now) == maxVictories;
}

bool Match::haveDuelledEnough(const std::string& first, const std::string& second, int64_t now) {
  return victories.hasReached(maxVictories, first + " " + second, now) ||
         victories.hasReached(maxVictories, second + " " + first, now);
}

int Match::openRoom(World& world, const std::string& player, int mode, std::string_view invited) {
  cancel(world, player);
  if (!world.connections.has(Channel::match, player)) throw std::runtime_error("a room needs its owner on the match server");
  if (rooms.size() > (lastRoom - firstRoom) / 2) throw std::runtime_error("too many friends' rooms");
  int number;
  do number = firstRoom + world.randomBelow(lastRoom - firstRoom + 1);
  while (rooms.contains(number));
  rooms[number] = {player, mode, world.steady(), world.steady(), std::string(invited)};
  return number;
}

bool Match::isOpen(const std::string& owner, std::string_view number) const {
  const auto room = rooms.find(readInt(number).value_or(0));
  return room != rooms.end() && room->second.player == owner;
}

void Match::joinRoom(World& world, const std::string& player, int number) {
  constexpr int maxGuesses = 5;
  const int64_t now = world.steady();
  if (wrongNumbers.hasReached(maxGuesses, player, now)) return showMessage(world, player, "SVR_TEXT_ROOMPAUSE");
  const auto room = rooms.find(number);
  if (room == rooms.end() || room->second.player == player) {
    // A repeated request: the battle is about to begin.
    if (const auto found = world.roomOf(player); found && found->awaitsPlayers()) return;
    wrongNumbers.count(player, now);
    return showMessage(world, player, "SVR_TEXT_NOROOM");
  }
  const auto account = world.accounts.load(player);
  if (room->second.mode == Fight::coop && account && !canPlayCoop(*account))
    return showMessage(world, player, "PB_TEXT_NOENTERCOUNT");
  if (world.connections.isInForeground(room->second.player))
    return startFriendBattle(world, WaitingPlayer(room->second), player, number);
  cancel(world, player);
  dismissGuest(world, room->second);
  room->second.guest = player;
  room->second.waitingSince = now;
  showMessage(world, player, "SVR_TEXT_OWNERAWAY");
}

void Match::dismissGuest(World& world, WaitingPlayer& room) {
  if (!room.guest.empty()) showMessage(world, std::exchange(room.guest, ""), "GM_TEXT_REJECT");
}

void Match::startFriendBattle(World& world, const WaitingPlayer& host, const std::string& player, int number) {
  forgetInvitation(world, host.player, player);
  world.connections.send(Channel::match, host.player, Batch().add(BT_battle::UpdateChat, "2", "", {std::to_string(number)}));
  startBattle(world, host.player, player, host.mode, true);
}

void Match::refuseRoom(World& world, const std::string& player, int number) {
  const auto room = rooms.find(number);
  if (room == rooms.end() || room->second.invited != player) return;
  const std::string owner = room->second.player;
  forgetInvitation(world, owner, player);
  rooms.erase(room);
  world.connections.send(Channel::match, owner, Batch().add(BT_battle::Logout));
}

void Match::cancel(World& world, const std::string& player) {
  std::erase_if(searches, [&](const WaitingPlayer& waiting) { return waiting.player == player; });
  endedSearches.erase(player);
  for (auto& [number, room] : rooms) {
    if (room.guest == player) room.guest.clear();
    if (room.player == player) dismissGuest(world, room);
  }
  if (std::erase_if(rooms, [&](const auto& room) { return room.second.player == player; }) > 0)
    withdrawInvitations(world, player);
}

void Match::startBattle(World& world, const std::string& first, const std::string& second, int mode, bool friends) {
  cancel(world, second);  // before `first`: they may be the guest in that player's room
  cancel(world, first);
  for (const auto& player : {first, second})
    if (const auto before = world.roomOf(player)) before->leave(player);
  const auto room = std::make_shared<BattleRoom>(world, ++lastBattle, mode, first, second, friends);
  for (const auto& player : {first, second}) world.rooms.emplace(player, room);
  for (const auto& player : {first, second}) sendToBattle(world, player);
}

bool Match::sendToBattle(World& world, const std::string& player) {
  const auto room = world.roomOf(player);
  return room && room->awaits(player) && world.connections.send(Channel::match, player, room->joinBatch());
}

// Sends a player who has reconnected to their battle. If there is none, continues a search that has just ended: the offer of
// a computer opponent may have gone into a dead connection, and the next tick repeats it.
void Match::reconnect(World& world, const std::string& player) {
  const auto search = endedSearches.extract(player);
  if (!sendToBattle(world, player) && search) searches.push_back(search.mapped());
}

void Match::tick(World& world) {
  constexpr int64_t retryPeriod = 15'000;  // for which a reconnect can continue an ended search
  const int64_t now = world.steady();
  std::erase_if(endedSearches, [&](const auto& search) { return now >= search.second.lastSeen + retryPeriod; });
  const auto isGone = [&](WaitingPlayer& waiting, int64_t limit) {
    if (world.connections.has(Channel::match, waiting.player)) waiting.lastSeen = now;
    return now > waiting.lastSeen + limit;
  };
  std::erase_if(searches, [&](WaitingPlayer& waiting) {
    // Shorter once the other players have left.
    const int64_t limit = std::min(waiting.timeout, searchTimeout(world, waiting.player, waiting.mode));
    if (isGone(waiting, maxAbsence)) return true;
    if (now < waiting.waitingSince + limit || !playWithComputer(world, waiting.player, waiting.mode)) return false;
    endedSearches.insert_or_assign(waiting.player, waiting);
    return true;
  });
  std::vector<std::string> abandoned;                   // owners who haven't come back
  std::vector<std::pair<int, WaitingPlayer>> complete;  // rooms whose owner and guest are both connected
  for (auto& [number, room] : rooms) {
    if (isGone(room, maxOwnerAbsence)) abandoned.push_back(room.player);
    if (room.guest.empty()) continue;
    const bool isBack = world.connections.isInForeground(room.player);
    if (isBack && world.connections.isInForeground(room.guest)) complete.emplace_back(number, room);
    else if (!isBack && now > room.waitingSince + maxAbsence) dismissGuest(world, room);
  }
  for (const std::string& owner : abandoned) cancel(world, owner);
  for (const auto& [number, room] : complete) startFriendBattle(world, room, room.guest, number);
}

}  // namespace server
