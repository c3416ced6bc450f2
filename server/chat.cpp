#include "chat.h"

#include "engine/format.h"
#include "guilds.h"
#include "message.h"
#include "requests/guild.h"
#include "wire/chat.h"

namespace server {
namespace {

constexpr size_t keptLines = 50, longestLine = 600;
const std::string serverRoom = "1", whispers = "0";

using Field = wire::ChatLine::Field;
bool isOffer(std::string_view line) { return item(line, Field::kind) == toText(wire::LineKind::invitation); }

// The player's account, when the room is open to them.
std::optional<Account> visitor(Message& message, std::string_view room) {
  auto account = message.world.accounts.load(message.player);
  if (account && room != whispers && (room == serverRoom || room == guildRoom((*account)[Number::guildindex])))
    return account;
  return std::nullopt;
}

void pt_JoinChatRoom(Message& message) {
  const std::string room(message.values[0]);
  if (message.world.friends.stateOf(message.player) < 0) changeState(message.world, message.player, 0);
  if (visitor(message, room)) message.world.chat.rooms[room].members.insert(message.player);
}

Batch linesOf(const std::string& name, const ChatRoom& room) {
  Batch batch;
  batch.add(BT_battle::EnterChatRoom, "", name).add(BT_battle::ChatData, name, "clear");
  for (const std::string& line : room.lines) batch.add(BT_battle::ChatData, name, line);
  return batch.add(BT_battle::ChatData, name);
}

void pt_EnterChatRoom(Message& message) {
  const std::string room(message.values[0]);
  if (!visitor(message, room)) return;
  message.world.chat.rooms[room].members.insert(message.player);
  message.reply(linesOf(room, message.world.chat.rooms[room]));
}

void pt_UpdateChat(Message& message) {
  const auto room = message.world.chat.rooms.find(std::string(message.values[0]));
  if (room == message.world.chat.rooms.end() || !room->second.members.contains(message.player)) return;
  message.reply(linesOf(room->first, room->second));
}

// In a guild's room an offered battle tells the job of who offers it.
std::string jobOf(World& world, const Account& account) {
  const Guilds guilds = readGuilds(world);
  const auto guild = guilds.find(account[Number::guildindex]);
  if (guild == guilds.end()) return "";
  return toText(guild->second.roleOf(account.id));
}

// What lobbies show, "All: Mira : hello". Empty when it speaks for somebody else.
std::string_view lobbyLine(const Account& account, std::string_view text) {
  const std::string& name = account[Text::nickname];
  const bool own = !name.empty() && text.substr(0, text.find(" : ")).ends_with(name);
  return own ? text.substr(0, longestLine) : "";
}

// A line a second; a few may come at once.
bool speaksTooFast(World& world, const std::string& player) {
  constexpr int64_t pause = 1000, atOnce = 5;
  int64_t& free = world.chat.free[player];
  if (free > world.steady() + (atOnce - 1) * pause) return true;
  free = std::max(free, world.steady()) + pause;
  return false;
}

// room|line, then perhaps the one player whom it is for, or nobody and what lobbies show of it.
void pt_SendChat(Message& message) {
  World& world = message.world;
  const std::string name(message.values[0]);
  if (speaksTooFast(world, message.player)) return;
  const auto account = visitor(message, name);
  if (!account) return;
  std::string line = signedLine(*account, message.values.at(1));
  const std::string invited(message.values.size() > 2 ? message.values[2] : "");
  if (!invited.empty()) {
    if (world.connections.tell(Channel::chat, invited, Batch().add(BT_battle::SendChatBattle, "", line))) {
      world.chat.invited[message.player][invited] = line;
    } else {  // they have left
      world.match.forget(world, message.player);
      world.connections.tell(Channel::match, message.player, Batch().add(BT_battle::Logout));
    }
    return;
  }
  if (isOffer(line) && name != serverRoom) line += "#" + jobOf(world, *account);
  ChatRoom& room = world.chat.rooms[name];
  Batch batch;
  batch.add(BT_battle::ChatData, name, line).add(BT_battle::ChatData, name);
  const auto shown = lobbyLine(*account, message.values.size() > 3 ? message.values[3] : "");
  if (!shown.empty()) batch.add(BT_battle::ChatData, "", "LobbyChat", {shown});
  room.lines.push_back(line);
  if (room.lines.size() > keptLines) room.lines.pop_front();
  world.connections.tell(Channel::chat, room.members, batch);
}

void pt_EndChatGameRoom(Message& message) { withdrawInvitations(message.world, message.player); }

// Which room the chat window opens with.
void EnterChatRoom(Request& request) {
  constexpr int server = 1, guild = 2;
  const int type = request.number(0, server, 3);
  if (type == server) return request.show(BT_::EnterChatRoom, serverRoom);
  if (type != guild) return request.show(BT_::EnterChatRoom, whispers, "", friendsOf(request), std::string(request.text(1)));
  Guilds guilds = readGuilds(request.world);
  request.show(BT_::EnterChatRoom, guildRoom(request.account[Number::guildindex]),
               ownGuild(request, guilds)[ST_Guild::name]);
}

void SetlobbyChat(Request& request) {
  const auto line = lobbyLine(request.account, request.text(0));
  if (line.empty() || line.find_first_of("&|") != line.npos) return;
  std::string& lines = request.world.chat.lobby;
  lines = lines.empty() ? std::string(line) : lines.substr(lines.find('&') + 1) + "&" + std::string(line);
}

void ChatReport(Request& request) {  // for whoever runs the server
  const auto reported = request.world.accounts.load(std::string(request.text(0)));
  if (reported)
    logs::warning(request.account.id + " reports " + reported->id + " for reason " +
                  std::to_string(request.number(1, 0, 3)) + ": " + logs::foreign(request.text(2)));
}

using Command = Totalpacket_type_battle;
const Commands commands{{Command::pt_JoinChatRoom, pt_JoinChatRoom},
                        {Command::pt_EnterChatRoom, pt_EnterChatRoom},
                        {Command::pt_UpdateChat, pt_UpdateChat},
                        {Command::pt_SendChat, pt_SendChat},
                        {Command::pt_EndChatGameRoom, pt_EndChatGameRoom}};
const Answers answers{{Totalpacket_type::EnterChatRoom, EnterChatRoom},
                      {Totalpacket_type::SetlobbyChat, SetlobbyChat},
                      {Totalpacket_type::ChatReport, ChatReport}};

}  // namespace

std::string guildRoom(int64_t guild) { return std::to_string(-100 * guild); }

std::string signedLine(const Account& account, std::string_view line) {
  std::string text = account.id + "#" + std::string(line);
  if (split(std::string_view(text), '#').size() <= Field::time || line.size() > longestLine)
    throw std::runtime_error("no line of a chat");
  setItem(text, Field::grade, std::to_string(account[Number::grade]));
  setItem(text, Field::name, account[Text::nickname]);
  return text;
}

void withdrawInvitations(World& world, const std::string& owner) {
  const auto ended = [](std::string line) {
    setItem(line, Field::over, "1");
    return line;
  };
  for (auto& [name, room] : world.chat.rooms)
    std::erase_if(room.lines, [&](const std::string& line) {
      if (!isOffer(line) || item(line, Field::sender) != owner) return false;
      world.connections.tell(Channel::chat, room.members,
                             Batch().add(BT_battle::ChatData, name, ended(line)).add(BT_battle::ChatData, name));
      return true;
    });
  for (const auto& [player, line] : std::exchange(world.chat.invited[owner], {}))
    world.connections.tell(Channel::chat, player, Batch().add(BT_battle::SendChatBattle, "", ended(line)));
}

}  // namespace server
