#include "world.h"

#include <ranges>

#include "engine/date.h"
#include "engine/format.h"
#include "engine/random.h"

namespace server {
namespace {

std::string noteOf(const std::string& player) { return "outcome of " + player; }

}  // namespace

bool World::enter(const std::string& player, std::string_view key) {
  Session& session = sessions[player];
  if (key.empty() || session.key.empty()) {
    session = {secret(), std::string(key)};
    for (const Channel channel : {Channel::battle, Channel::chat, Channel::match}) connections.hangUp(channel, player);
  }
  return key.empty() || key == session.key || key == session.replaced;
}

const std::string& World::keyOf(const std::string& player) {
  std::string& key = sessions[player].key;
  if (key.empty()) key = secret();
  return key;
}

bool World::isKey(const std::string& player, const std::string& key) const {
  const auto found = sessions.find(player);
  return found != sessions.end() && found->second.key == key;
}

std::shared_ptr<BattleRoom> World::roomOf(const std::string& player) const {
  for (const auto& [number, room] : rooms | std::views::reverse)
    if (room->holds(player)) return room->closed() ? nullptr : room;
  return nullptr;
}

void World::keepOutcome(const std::string& player, const Outcome& outcome) {
  accounts.setNote(noteOf(player), formatText("{0}#{1}#{2}#{3}#{4}", outcome.mode, int(outcome.ending), outcome.wave,
                                              outcome.partner, outcome.day));
}

std::optional<Outcome> World::outcomeOf(const std::string& player) {
  const auto room = roomOf(player);
  const std::string kept = room && room->running() ? "" : accounts.note(noteOf(player));
  if (kept.empty()) return {};
  return Outcome{parseInt(item(kept, 0)), Ending(parseInt(item(kept, 1))), parseInt(item(kept, 2)), item(kept, 3),
                 readLong(item(kept, 4)).value_or(now() / dayMs)};
}

std::optional<Outcome> World::takeOutcome(const std::string& player, int mode) {
  const auto outcome = outcomeOf(player);
  if (!outcome || outcome->mode != mode) return {};
  accounts.setNote(noteOf(player), "");
  return outcome;
}

bool World::admits(Channel channel, const std::string& player, size_t bytes) {
  if (connections.admits(channel, player, bytes, steady())) return true;
  if (const auto room = roomOf(player)) room->surrender(player);
  return false;
}

void World::connected(Channel channel, const std::string& player, Outlet& outlet) {
  connections.open(channel, player, outlet);
  if (channel == Channel::match) match.call(*this, player);
}

void World::lost(Channel channel, const std::string& player) {
  if (channel == Channel::chat) {
    changeState(*this, player, -1);
    chat.lastInvited.erase(player);
    for (auto& [name, chatRoom] : chat.rooms) chatRoom.members.erase(player);
    std::erase_if(chat.paces, [&](const auto& entry) { return entry.second.free < steady(); });
  }
  const auto room = roomOf(player);
  if (channel == Channel::battle && room) room->leave(player);
}

void World::tick() {
  passLines(*this);
  match.tick(*this);
  for (const auto& [number, room] : rooms) room->tick();
  std::erase_if(rooms, [](const auto& room) { return room.second->closed(); });
}

}  // namespace server
