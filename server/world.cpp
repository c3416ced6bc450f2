#include "world.h"

#include <ranges>

#include "engine/random.h"

namespace server {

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

std::optional<Outcome> World::takeOutcome(const std::string& player, int mode) {
  const auto found = outcomes.find(player);
  if (found == outcomes.end() || found->second.mode != mode) return {};
  return outcomes.extract(found).mapped();
}

void World::lost(Channel channel, const std::string& player) {
  if (channel == Channel::chat) {
    changeState(*this, player, -1);
    for (auto& [name, chatRoom] : chat.rooms) chatRoom.members.erase(player);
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
