#include "chat.h"

#include "engine/date.h"
#include "engine/format.h"
#include "guilds.h"
#include "message.h"
#include "requests/guild.h"
#include "standing.h"
#include "wire/chat.h"
#include "wire/text.h"

namespace server {
namespace {

constexpr size_t maxLines = 100, maxLineSize = 600;
const std::string whispers = "0";

using Field = wire::ChatLine::Field;
bool isInvitation(std::string_view line) { return item(line, Field::kind) == toText(wire::LineKind::invitation); }

// True if games can show the line. A line that they can't show would hide all others behind it.
bool isReadable(const Content& content, std::string_view kind, const std::string& said) {
  switch (wire::LineKind(readInt(kind).value_or(-1))) {
    case wire::LineKind::text: return !content.forbids(said);
    case wire::LineKind::deck:
    case wire::LineKind::invitation: return isDeck(content, said);
    case wire::LineKind::emoticon: return !content.cell(emoticon_::icon, readInt(said).value_or(0)).empty();
  }
  return false;
}

// Returns the player's account if they may enter the room.
std::optional<Account> accountIfAllowed(Message& message, std::string_view room) {
  auto account = message.world.accounts.load(message.player);
  if (account && room != whispers && (room == serverRoom || room == guildRoom((*account)[Number::guildindex])))
    return account;
  return std::nullopt;
}

void pt_JoinChatRoom(Message& message) {
  const std::string room(message.values[0]);
  if (message.world.friends.stateOf(message.player) < 0) changeState(message.world, message.player, 0);
  if (accountIfAllowed(message, room)) message.world.chat.rooms[room].members.insert(message.player);
}

Batch linesOf(const std::string& name, const ChatRoom& room) {
  Batch batch;
  batch.add(BT_battle::EnterChatRoom, "", name);
  for (const char* command : {"clearList", "clear"}) batch.add(BT_battle::ChatData, name, command);
  for (const std::string& line : room.lines) batch.add(BT_battle::ChatData, name, line);
  return batch.add(BT_battle::ChatData, name);
}

void pt_EnterChatRoom(Message& message) {
  const std::string room(message.values[0]);
  if (!accountIfAllowed(message, room)) return;
  message.world.chat.rooms[room].members.insert(message.player);
  message.reply(linesOf(room, message.world.chat.rooms[room]));
}

void pt_UpdateChat(Message& message) {
  const auto room = message.world.chat.rooms.find(std::string(message.values[0]));
  if (room == message.world.chat.rooms.end() || !room->second.members.contains(message.player)) return;
  message.reply(linesOf(room->first, room->second));
}

// Returns the player's role in their guild. The guild's chat shows it when they offer a battle.
std::string guildRoleOf(World& world, const Account& account) {
  const auto guild = loadGuild(world, account[Number::guildindex]);
  return guild ? toText(guild->roleOf(account.id)) : "";
}

std::string ended(std::string offer) {
  setItem(offer, Field::over, "1");
  return offer;
}

// True if `text` is the line as lobbies show it, such as "[All] Mira : hello". It can't contain &, which separates those
// lines.
bool isLobbyForm(const std::string& line, const Content& content, std::string_view text) {
  if (item(line, Field::name).empty() || text.find('&') != text.npos) return false;
  for (const char* room : {"PB_TEXT_CHATALL", "PB_TEXT_CHATGUILD"})
    for (const int language : {0, 1, 2})
      if (text == content.translation(room, language) + item(line, Field::name) + " : " + item(line, Field::content))
        return true;
  return false;
}

// Limits how much one address writes in the room for everyone. Its players share the limit: it may be a school, or one
// person who floods the chat from many accounts.
bool isWithinAddressLimit(World& world, const std::string& player) {
  const auto session = world.sessions.find(player);
  if (session == world.sessions.end() || session->second.address.empty()) return true;
  return world.chat.allows("at " + session->second.address, {.burst = 30}, world.steady());
}

// Sends new lines together: to thousands of players, one line costs as much time as fifty.
void sendLines(World& world, const std::string& name, ChatRoom& room) {
  constexpr int64_t pause = 500;
  if (room.unsentLines == 0 || world.steady() < room.nextSend) return;
  room.nextSend = world.steady() + pause;
  Batch batch;
  for (size_t i = room.lines.size() - std::min(room.unsentLines, room.lines.size()); i < room.lines.size(); ++i)
    batch.add(BT_battle::ChatData, name, room.lines[i]);
  batch.add(BT_battle::ChatData, name);
  for (const std::string& shown : room.lobbyLines) batch.add(BT_battle::ChatData, "", "LobbyChat", {shown});
  room.unsentLines = 0;
  room.lobbyLines.clear();
  world.connections.send(Channel::chat, room.members, batch);
}

// Makes the members' games load news, but not too often. Each game then sends several requests, which count towards its rate
// limit. Players who keep joining and leaving must not use that up.
void sendRefresh(World& world, ChatRoom& room) {
  constexpr int64_t pause = 2000;
  if (!room.needsRefresh || world.steady() < room.nextRefresh) return;
  room.needsRefresh = false;
  room.nextRefresh = world.steady() + pause;
  world.connections.send(Channel::chat, room.members, Batch().add(BT_battle::refreshFriend, "", "Lobby"));
}

// The values are room and line. An invitation also names the invited player. Otherwise, that value is empty and the text for
// lobbies follows.
void pt_SendChat(Message& message) {
  World& world = message.world;
  const std::string name(message.values[0]);
  // More than the game allows, because the network may deliver delayed lines together.
  if (!world.chat.allows(message.player, {.burst = 8}, world.steady())) return;
  const auto account = accountIfAllowed(message, name);
  if (!account) return;
  std::string line = signedLine(world.content, *account, message.values.at(1));
  if (isInvitation(line) && !world.match.isOpen(message.player, item(line, Field::room))) return;
  const std::string invited(message.values.size() > 2 ? message.values[2] : "");
  if (!invited.empty()) {
    constexpr int64_t pause = 10'000;  // ms; protects players from constant invitations
    const auto last = world.chat.lastInvited.find(invited);
    const bool wasJustInvited = last != world.chat.lastInvited.end() && world.steady() < last->second + pause;
    const Invitation sent{Batch().add(BT_battle::SendChatBattle, "", line),
                          Batch().add(BT_battle::SendChatBattle, "", ended(line))};
    if (!wasJustInvited && world.connections.send(Channel::chat, invited, sent.invites)) {
      world.chat.invited[message.player].insert_or_assign(invited, sent);
      world.chat.lastInvited[invited] = world.steady();
    } else {  // invited a moment ago, or not connected
      world.match.cancel(world, message.player);
      world.connections.send(Channel::match, message.player, Batch().add(BT_battle::Logout));
    }
    return;
  }
  if (isInvitation(line) && name != serverRoom) line += "#" + guildRoleOf(world, *account);
  ChatRoom& room = world.chat.rooms[name];
  if (std::ranges::count(room.lines, line)) return;  // sent again on a new connection
  if (name == serverRoom && !isWithinAddressLimit(world, message.player))
    return message.reply(Batch().addMessageBox("PB_TEXT_CHATCOOL"));
  if (message.values.size() > 3 && isLobbyForm(line, world.content, message.values[3])) {
    const std::string shown(message.values[3]);
    room.lobbyLines.push_back(shown);
    if (room.lobbyLines.size() > 2) room.lobbyLines.pop_front();
    if (name == serverRoom) {
      std::string& lobby = world.chat.lobby;
      lobby = lobby.empty() ? shown : lobby.substr(lobby.find('&') + 1) + "&" + shown;
      world.chat.lobbyExpires = world.steady() + dayMs;
    }
  }
  room.lines.push_back(line);
  if (room.lines.size() > maxLines) room.lines.pop_front();
  ++room.unsentLines;
  sendLines(world, name, room);
}

void pt_EndChatGameRoom(Message& message) { withdrawInvitations(message.world, message.player); }

// Tells the game which room the chat window opens with.
void EnterChatRoom(Request& request) {
  constexpr int server = 1, guild = 2;
  const int type = request.number(0, server, 3);
  if (type == server) return request.show(BT_::EnterChatRoom, serverRoom);
  if (type != guild) return request.show(BT_::EnterChatRoom, whispers, "", friendsOf(request), std::string(request.text(1)));
  request.show(BT_::EnterChatRoom, guildRoom(request.account[Number::guildindex]), ownGuild(request)[ST_Guild::name]);
}

void ChatReport(Request& request) {  // goes into the log, for the server's operator
  constexpr const char* reasons[] = {"advertising", "rude words", "harmful content", "spam"};
  const auto reported = request.world.accounts.load(std::string(request.text(0)));
  if (reported)
    request.world.log(logs::info, request.account.id,
                      formatText("report of {0} for {1}: {2}", reported->id, reasons[request.number(1, 0, 3)],
                                 wire::unescape(request.text(2))));
}

using Command = Totalpacket_type_battle;
const Commands commands{{Command::pt_JoinChatRoom, pt_JoinChatRoom},
                        {Command::pt_EnterChatRoom, pt_EnterChatRoom},
                        {Command::pt_UpdateChat, pt_UpdateChat},
                        {Command::pt_SendChat, pt_SendChat},
                        {Command::pt_EndChatGameRoom, pt_EndChatGameRoom}};
const Answers answers{{Totalpacket_type::EnterChatRoom, EnterChatRoom}, {Totalpacket_type::ChatReport, ChatReport}};

}  // namespace

std::string guildRoom(int64_t guild) { return std::to_string(-100 * guild); }

std::string signedLine(const Content& content, const Account& account, std::string_view line) {
  std::string text = account.id + "#" + std::string(line);
  const bool isComplete = split(std::string_view(text), '#').size() > Field::time;
  if (!isComplete || !isReadable(content, item(text, Field::kind), item(text, Field::content)) ||
      line.size() > maxLineSize || line.find_first_of(",$*") != line.npos)
    throw std::runtime_error("an invalid chat line");
  setItem(text, Field::grade, std::to_string(account[Number::grade]));
  setItem(text, Field::name, account[Text::nickname]);
  setItem(text, Field::critical, std::to_string(criticalDamage(account)));
  return text;
}

void refreshLobbies(World& world, const std::string& room) {
  const auto found = world.chat.rooms.find(room);
  if (found == world.chat.rooms.end()) return;
  found->second.needsRefresh = true;
  sendRefresh(world, found->second);
}

void sendPendingChat(World& world) {
  if (world.steady() > world.chat.lobbyExpires) world.chat.lobby.clear();
  for (auto& [name, room] : world.chat.rooms) {
    sendLines(world, name, room);
    sendRefresh(world, room);
  }
}

void resendInvitations(World& world, const std::string& player) {
  for (const auto& [owner, invited] : world.chat.invited)
    if (const auto sent = invited.find(player); sent != invited.end())
      world.connections.send(Channel::chat, player, sent->second.invites);
}

void forgetInvitation(World& world, const std::string& owner, const std::string& player) {
  if (const auto sent = world.chat.invited.find(owner); sent != world.chat.invited.end()) sent->second.erase(player);
}

void withdrawInvitations(World& world, const std::string& owner) {
  for (auto& [name, room] : world.chat.rooms)
    std::erase_if(room.lines, [&](const std::string& line) {
      if (!isInvitation(line) || item(line, Field::sender) != owner) return false;
      world.connections.send(Channel::chat, room.members,
                             Batch().add(BT_battle::ChatData, name, ended(line)).add(BT_battle::ChatData, name));
      return true;
    });
  if (const auto sent = world.chat.invited.extract(owner))
    for (const auto& [player, invitation] : sent.mapped()) world.connections.send(Channel::chat, player, invitation.ends);
}

}  // namespace server
