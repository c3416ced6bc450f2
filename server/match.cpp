#include "match.h"

#include "battle_room.h"
#include "coop.h"
#include "engine/format.h"
#include "message.h"

namespace server {
namespace {

// Milliseconds for which a search outlives a lost connection, and for which a guest waits for an absent owner.
constexpr int64_t absence = 60'000;
constexpr int64_t roomAbsence = 600'000;  // long enough for the owner to tell somebody the number
constexpr int firstRoom = 1000, lastRoom = 9999;

// Milliseconds until a computer opponent takes over. Longer in co-op while another player might soon look for a partner.
int64_t patience(const World& world, const std::string& player, int mode) {
  return mode == Fight::coop && world.friends.mayJoin(player, world.steady()) ? 20'000 : 5000;
}

void lookFor(Message& message, int mode) {
  for (size_t place = 0; place < 4; ++place) parseInt(message.values.at(place));  // class, power, trophies, streak
  const int64_t longest = patience(message.world, message.player, mode);
  message.reply(BT_battle::ShowMatchWaitingPopUp, "", std::to_string(mode), {std::to_string(longest)});
  message.world.match.search(message.world, message.player, mode, longest);
}

// True if both have a chance: nobody wins with dice that are more than two to four levels behind.
bool isFair(int64_t power, int64_t other) {
  const auto [less, more] = std::minmax(power, other);
  return more <= less + less / 4 + 200;
}

void explain(World& world, const std::string& player, const char* text) {
  world.connections.tell(Channel::match, player, Batch().explain(text));
}

void MatchReq(Message& message) { lookFor(message, Fight::duel); }
void MatchMultiReq(Message& message) { lookFor(message, Fight::coop); }
void MatchCancel(Message& message) {
  message.world.match.forget(message.world, message.player);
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

void pt_FriendMatchCancel(Message& message) { message.world.match.forget(message.world, message.player); }

void pt_FriendMatchCancel_Chat(Message& message) {
  message.world.match.forget(message.world, message.player);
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
  const Batch text = Batch().add(mode == Fight::duel ? BT_battle::StartPVP_AI : BT_battle::StartMulti_AI);
  return world.connections.tell(Channel::match, player, text);
}

void Match::search(World& world, const std::string& player, int mode, int64_t longest) {
  constexpr int mostAbsences = 3;
  if (call(world, player)) return;
  const auto before = std::ranges::find(searches, player, &Wait::player);  // games repeat an unanswered request
  const int64_t since = before != searches.end() && before->mode == mode ? before->since : world.steady();
  forget(world, player);
  if (absences[mode].holds(mostAbsences, player, world.steady())) return void(playWithComputer(world, player, mode));
  const auto account = mode == Fight::duel ? world.accounts.load(player) : std::nullopt;
  const int64_t power = account ? (*account)[Number::highCombatPower] : 0;
  const auto other = std::ranges::find_if(searches, [&](const Wait& wait) {
    return wait.mode == mode && isFair(wait.power, power) && world.connections.isAwake(wait.player);
  });
  if (other == searches.end())
    return searches.push_back(
        {.player = player, .mode = mode, .since = since, .seen = world.steady(), .power = power, .longest = longest});
  pair(world, std::string(other->player), player, mode, false);
}

int Match::openRoom(World& world, const std::string& player, int mode, std::string_view invited) {
  forget(world, player);
  if (!world.connections.has(Channel::match, player)) throw std::runtime_error("a room needs its owner on the match server");
  if (rooms.size() > (lastRoom - firstRoom) / 2) throw std::runtime_error("too many friends' rooms");
  int number;
  do number = firstRoom + world.draw(lastRoom - firstRoom + 1);
  while (rooms.contains(number));
  rooms[number] = {player, mode, world.steady(), world.steady(), std::string(invited)};
  return number;
}

bool Match::isOpen(const std::string& owner, std::string_view number) const {
  const auto room = rooms.find(readInt(number).value_or(0));
  return room != rooms.end() && room->second.player == owner;
}

void Match::joinRoom(World& world, const std::string& player, int number) {
  constexpr int mostGuesses = 5;
  const int64_t now = world.steady();
  if (wrongNumbers.holds(mostGuesses, player, now)) return explain(world, player, "SVR_TEXT_ROOMPAUSE");
  const auto room = rooms.find(number);
  if (room == rooms.end() || room->second.player == player) {
    // A repeated request: the battle is about to begin.
    if (const auto found = world.roomOf(player); found && found->awaitsPlayers()) return;
    wrongNumbers.count(player, now);
    return explain(world, player, "SVR_TEXT_NOROOM");
  }
  const auto account = world.accounts.load(player);
  if (room->second.mode == Fight::coop && account && !mayFightTogether(*account))
    return explain(world, player, "PB_TEXT_NOENTERCOUNT");
  if (world.connections.isAwake(room->second.player)) return meet(world, Wait(room->second), player, number);
  forget(world, player);
  dismissGuest(world, room->second);
  room->second.guest = player;
  room->second.since = now;
  explain(world, player, "SVR_TEXT_OWNERAWAY");
}

void Match::dismissGuest(World& world, Wait& room) {
  if (!room.guest.empty()) explain(world, std::exchange(room.guest, ""), "GM_TEXT_REJECT");
}

void Match::meet(World& world, const Wait& host, const std::string& player, int number) {
  forgetInvitation(world, host.player, player);
  world.connections.tell(Channel::match, host.player, Batch().add(BT_battle::UpdateChat, "2", "", {std::to_string(number)}));
  pair(world, host.player, player, host.mode, true);
}

void Match::refuseRoom(World& world, const std::string& player, int number) {
  const auto room = rooms.find(number);
  if (room == rooms.end() || room->second.invited != player) return;
  const std::string owner = room->second.player;
  forgetInvitation(world, owner, player);
  rooms.erase(room);
  world.connections.tell(Channel::match, owner, Batch().add(BT_battle::Logout));
}

void Match::forget(World& world, const std::string& player) {
  std::erase_if(searches, [&](const Wait& wait) { return wait.player == player; });
  ended.erase(player);
  for (auto& [number, room] : rooms) {
    if (room.guest == player) room.guest.clear();
    if (room.player == player) dismissGuest(world, room);
  }
  if (std::erase_if(rooms, [&](const auto& room) { return room.second.player == player; }) > 0)
    withdrawInvitations(world, player);
}

void Match::pair(World& world, const std::string& first, const std::string& second, int mode, bool friends) {
  forget(world, second);  // before `first`: they may be the guest in that player's room
  forget(world, first);
  for (const auto& player : {first, second})
    if (const auto before = world.roomOf(player)) before->leave(player);
  const auto room = std::make_shared<BattleRoom>(world, ++lastBattle, mode, first, second, friends);
  for (const auto& player : {first, second}) world.rooms.emplace(player, room);
  for (const auto& player : {first, second}) call(world, player);
}

bool Match::call(World& world, const std::string& player) {
  const auto room = world.roomOf(player);
  return room && room->awaits(player) && world.connections.tell(Channel::match, player, room->call());
}

// Sends a player who has reconnected to their battle. If there is none, continues a search that has just ended: the offer of
// a computer opponent may have gone into a dead connection, and the next tick repeats it.
void Match::comeBack(World& world, const std::string& player) {
  const auto search = ended.extract(player);
  if (!call(world, player) && search) searches.push_back(search.mapped());
}

void Match::tick(World& world) {
  constexpr int64_t justNow = 15'000;
  const int64_t now = world.steady();
  std::erase_if(ended, [&](const auto& search) { return now >= search.second.seen + justNow; });
  const auto gone = [&](Wait& wait, int64_t most) {
    if (world.connections.has(Channel::match, wait.player)) wait.seen = now;
    return now > wait.seen + most;
  };
  std::erase_if(searches, [&](Wait& wait) {
    // Shorter once the other players have left.
    const int64_t most = std::min(wait.longest, patience(world, wait.player, wait.mode));
    if (gone(wait, absence)) return true;
    if (now < wait.since + most || !playWithComputer(world, wait.player, wait.mode)) return false;
    ended.insert_or_assign(wait.player, wait);
    return true;
  });
  std::vector<std::string> over;               // owners who haven't come back
  std::vector<std::pair<int, Wait>> complete;  // rooms whose owner and guest are both connected
  for (auto& [number, room] : rooms) {
    if (gone(room, roomAbsence)) over.push_back(room.player);
    if (room.guest.empty()) continue;
    const bool isBack = world.connections.isAwake(room.player);
    if (isBack && world.connections.isAwake(room.guest)) complete.emplace_back(number, room);
    else if (!isBack && now > room.since + absence) dismissGuest(world, room);
  }
  for (const std::string& owner : over) forget(world, owner);
  for (const auto& [number, room] : complete) meet(world, room, room.guest, number);
}

}  // namespace server
