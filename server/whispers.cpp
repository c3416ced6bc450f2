#include "whispers.h"

#include "engine/format.h"
#include "message.h"
#include "wire/record.h"

namespace server {
namespace {

std::string whispersFor(const std::string& player) { return "whispers for " + player; }

// The game stores and confirms each whisper. Whispers beyond this limit are sent later.
constexpr int maxWhispersAtOnce = 30;
void resendLater(World& world, const std::string& to) { world.whispers.delayed.try_emplace(to, world.steady() + 30'000); }

// Passes a whisper on and confirms it; otherwise, the game would send it again. If the friend is offline, the game is asked
// to send it over HTTP instead.
void pt_SendFriendChat(Message& message) {
  World& world = message.world;
  const auto account = world.accounts.load(message.player).value();
  const std::string to(message.values[0]);
  const std::string_view said = message.values.at(1), alert = message.values.size() > 2 ? message.values[2] : "";
  const bool friends = isFriend(account, to);
  if (friends && !world.connections.has(Channel::chat, to))
    return message.reply(BT_battle::sendFriendChatWebServer, to, said, {alert});
  message.reply(BT_battle::heardFriendChat, to, said);
  if (friends) sendWhisper(world, account, to, said);
  else message.reply(BT_battle::refreshFriend);  // they aren't friends any more: the game loads its list again
}

// The game has received these whispers, each as id`line.
void pt_HeardFriendChat(Message& message) {
  const std::string note = whispersFor(message.player), kept = message.world.accounts.note(note);
  std::string left;
  for (const auto whisper : record::list(kept, '@'))
    if (!std::ranges::count(message.values, whisper)) addItem(left, '@', whisper);
  if (left != kept) message.world.accounts.setNote(note, left);
}

using Command = Totalpacket_type_battle;
const Commands commands{{Command::pt_SendFriendChat, pt_SendFriendChat}, {Command::pt_HeardFriendChat, pt_HeardFriendChat}};

}  // namespace

// Stores a whisper and sends it, because the friend may be back by now. The stored list is id`line@id`line.
void sendWhisper(World& world, const Account& from, const std::string& to, std::string_view said) {
  constexpr size_t maxSize = 10'000;
  if (said.find_first_of("@*|") != said.npos) throw std::runtime_error("an invalid whisper");
  // Without the sender that the game names: signedLine() adds the real one.
  const std::string line = signedLine(world.content, from, said.substr(said.find('#') + 1));
  if (world.chat.allows("whispers of " + from.id, {.burst = maxWhispersAtOnce}, world.steady()))
    // Before it is stored, in case the disk is full.
    world.connections.send(Channel::chat, to, Batch().add(BT_battle::sendFriendChat, from.id, line));
  else resendLater(world, to);
  std::string kept = world.accounts.note(whispersFor(to));
  const std::string whisper = from.id + "`" + line;
  if (!std::ranges::count(split(std::string_view(kept), '@'), whisper)) {
    addItem(kept, '@', whisper);
    while (kept.size() > maxSize) kept.erase(0, kept.find('@') + 1);  // drops the oldest
    world.accounts.setNote(whispersFor(to), kept);
  }
}

void resendWhispers(World& world, const std::string& to) {
  const std::string kept = world.accounts.note(whispersFor(to));
  auto whispers = record::list(kept, '@');
  if (whispers.empty()) return;
  const bool areTooMany = whispers.size() > maxWhispersAtOnce;
  if (areTooMany) whispers.resize(maxWhispersAtOnce);
  Batch batch;
  for (const auto whisper : whispers) {
    const size_t end = whisper.find('`');
    batch.add(BT_battle::sendFriendChat, whisper.substr(0, end), whisper.substr(end + 1));
  }
  if (world.connections.send(Channel::chat, to, batch) && areTooMany) resendLater(world, to);
}

void sendDelayedWhispers(World& world) {
  for (const auto& [player, due] : std::exchange(world.whispers.delayed, {}))
    if (world.steady() < due) world.whispers.delayed.emplace(player, due);
    else resendWhispers(world, player);
}

}  // namespace server
