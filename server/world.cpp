#include "world.h"

#include <asio/ip/address.hpp>

#include "battle_room.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/random.h"
#include "wire/record.h"
#include "wire/text.h"

namespace server {
namespace {

std::string noteOf(const std::string& player) { return "outcomes of " + player; }

std::vector<Outcome> outcomesOf(World& world, const std::string& player) {
  std::vector<Outcome> outcomes;
  const std::string kept = world.accounts.note(noteOf(player));
  for (const auto outcome : record::list(kept, '&')) outcomes.push_back(record::read<Outcome>(outcome, '#'));
  return outcomes;
}

void store(World& world, const std::string& player, const std::vector<Outcome>& outcomes) {
  const auto text = [](const Outcome& outcome) { return record::write(outcome, '#'); };
  world.accounts.setNote(noteOf(player), join(outcomes, '&', text));
}

bool isOver(const World& world, const std::string& player, const Outcome& outcome) {
  const auto [first, end] = world.rooms.equal_range(player);
  return std::none_of(first, end,
                      [&](const auto& entry) { return entry.second->isRunning() && entry.second->date == outcome.began; });
}

// True if the game has restarted since it sent this sign-in.
bool isOutdated(std::string_view start, std::string_view latest) {
  const std::string_view device = start.substr(0, start.find('.') + 1);
  return !device.empty() && latest.starts_with(device) && start < latest;
}

}  // namespace

bool World::isOwnHost(const std::string& host) const {
  std::error_code notNumeric;
  // Without the network interface, which games leave out.
  const auto own = asio::ip::make_address(address.substr(0, address.find('%')), notNumeric),
             called = asio::ip::make_address(host == "localhost" ? "127.0.0.1" : host, notNumeric);
  if (!notNumeric && (called == own || (called.is_loopback() && own.is_loopback()))) return true;
  return isOwnName && isOwnName(host);
}

bool World::signIn(const std::string& player, std::string_view key, std::string_view runId) {
  constexpr size_t maxSize = 50;
  Session& session = sessions[player];
  runId = runId.substr(0, maxSize);
  if (!runId.empty() && (runId == session.runId || (key.empty() && isOutdated(runId, session.runId)))) return true;
  if (!key.empty() && !session.key.empty()) return key == session.key;
  session = {secret(), std::string(runId)};
  for (const Channel channel : {Channel::battle, Channel::chat, Channel::match}) connections.disconnect(channel, player);
  match.cancel(*this, player);  // a restarted game has no room and no search
  return true;
}

const std::string& World::sessionKeyOf(const std::string& player) {
  std::string& key = sessions[player].key;
  if (key.empty()) key = secret();
  return key;
}

bool World::isSessionKey(const std::string& player, const std::string& key) const {
  const auto found = sessions.find(player);
  return found != sessions.end() && found->second.key == key;
}

void World::log(void (*how)(std::string_view), const std::string& who, const std::string& what) {
  constexpr int limit = 10;
  constexpr size_t maxSize = 1500;  // more than the longest question from a game
  const int lines = logLines.count(who, steady());
  if (lines > limit) return;
  how(wire::onOneLine((who + ": " + what).substr(0, maxSize)) + (lines == limit ? " (no more of them for a minute)" : ""));
}

std::shared_ptr<BattleRoom> World::roomOf(const std::string& player) const {
  const auto [first, end] = rooms.equal_range(player);
  return first == end || std::prev(end)->second->isClosed() ? nullptr : std::prev(end)->second;
}

void World::saveOutcome(const std::string& player, const Outcome& outcome) {
  constexpr size_t limit = 50;  // for players who never collect them
  auto outcomes = outcomesOf(*this, player);
  const auto earlier = std::ranges::find(outcomes, outcome.began, &Outcome::began);
  if (earlier != outcomes.end()) *earlier = outcome;
  else outcomes.push_back(outcome);
  if (outcomes.size() > limit) outcomes.erase(outcomes.begin());
  store(*this, player, outcomes);
}

std::vector<Outcome> World::takeOutcomes(const std::string& player, int mode) {
  auto outcomes = outcomesOf(*this, player);
  const auto taken = std::ranges::stable_partition(
      outcomes, [&](const Outcome& outcome) { return outcome.mode != mode || !isOver(*this, player, outcome); });
  if (taken.empty()) return {};
  const std::vector<Outcome> finished(taken.begin(), taken.end());
  outcomes.erase(taken.begin(), taken.end());
  store(*this, player, outcomes);
  return finished;
}

bool World::hasUnpaidOutcome(const std::string& player) {
  return std::ranges::any_of(outcomesOf(*this, player),
                             [&](const Outcome& outcome) { return isOver(*this, player, outcome); });
}

// A snapshot of a battle doesn't count if the server asked for it. Otherwise, the other player could use up this limit by
// causing one request after the other.
bool World::allows(Channel channel, const std::string& player, std::string_view message) {
  const bool isSnapshot =
      channel == Channel::battle && readInt(item(message, 0, ',')) == int(Totalpacket_type_battle::pt_streamdata);
  if (const auto room = isSnapshot ? roomOf(player) : nullptr; room && room->awaitsSnapshot(player)) return true;
  if (connections.allows(channel, player, message.size(), steady())) return true;
  if (const auto room = channel == Channel::battle ? roomOf(player) : nullptr) room->surrender(player);
  return false;
}

void World::onConnected(Channel channel, const std::string& player, Outlet& outlet) {
  connections.open(channel, player, outlet);
  if (const auto room = roomOf(player); room && channel == Channel::battle) room->reconnect(player);
  if (channel == Channel::match) match.reconnect(*this, player);
  if (channel != Channel::chat) return;
  resendInvitations(*this, player);
  resendWhispers(*this, player);
}

void World::onDisconnected(Channel channel, const std::string& player) {
  if (channel == Channel::chat) {
    chat.lastInvited.erase(player);
    for (auto& [name, chatRoom] : chat.rooms) chatRoom.members.erase(player);
    std::erase_if(chat.rateLimits, [&](const auto& entry) { return entry.second.fullBurstAt < steady(); });
    changeState(*this, player, -1);
  }
  const auto room = roomOf(player);
  if (channel == Channel::battle && room) room->leave(player);
}

std::string somebodyAt(std::string_view address) {
  return "somebody" + (address.empty() ? "" : " at " + std::string(address));
}

void World::tick() {
  updateAnnouncements(*this);
  sendPendingChat(*this);
  sendDelayedWhispers(*this);
  match.tick(*this);
  for (const auto& [player, room] : rooms)
    if (room->isFirst(player)) room->tick();
  std::erase_if(rooms, [](const auto& room) { return room.second->isClosed(); });
}

}  // namespace server
