#include "world.h"

#include <ranges>

#include "engine/format.h"
#include "engine/random.h"

namespace server {
namespace {

std::string outcomeOf(const std::string& player) { return "outcome of " + player; }  // a note

}  // namespace

const std::string& World::keyOf(const std::string& player) {
  std::string& key = keys[player];
  if (key.empty()) key = secret();
  return key;
}

bool World::isKey(const std::string& player, const std::string& key) const {
  const auto found = keys.find(player);
  return found != keys.end() && found->second == key;
}

std::shared_ptr<BattleRoom> World::roomOf(const std::string& player) const {
  for (const auto& [number, room] : rooms | std::views::reverse)
    if (room->holds(player)) return room->closed() ? nullptr : room;
  return nullptr;
}

void World::keepOutcome(const std::string& player, const Outcome& outcome) {
  accounts.setNote(outcomeOf(player), formatText("{0}#{1}#{2}", outcome.mode, int(outcome.lost), outcome.wave));
}

std::optional<Outcome> World::takeOutcome(const std::string& player, int mode) {
  const std::string kept = accounts.note(outcomeOf(player));
  if (kept.empty() || parseInt(item(kept, 0)) != mode) return {};
  accounts.setNote(outcomeOf(player), "");
  return Outcome{mode, item(kept, 1) == "1", parseInt(item(kept, 2))};
}

void World::lost(Channel channel, const std::string& player) {
  if (channel == Channel::chat) {
    changeState(*this, player, -1);
    for (auto& [name, chatRoom] : chat.rooms) chatRoom.members.erase(player);
    std::erase_if(chat.free, [&](const auto& entry) { return entry.second < steady(); });
  }
  if (channel == Channel::match) match.forget(player);
  const auto room = roomOf(player);
  if (channel == Channel::battle && room) room->leave(player);
}

void World::tick() {
  match.tick(*this);
  for (const auto& [number, room] : rooms) room->tick();
  std::erase_if(rooms, [](const auto& room) { return room.second->closed(); });
}

}  // namespace server
