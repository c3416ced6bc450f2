// The town's own people talk: in rooms now and then, to friends who whisper, and to whoever speaks in an empty room.
#pragma once

namespace server {

struct World;

void talk(World& world);  // several times a second: whose turn it is
void answerWhisper(World& world, const std::string& player, const std::string& person, std::string_view line);
void answerInRoom(World& world, const std::string& player, const std::string& room, std::string_view line);

}  // namespace server
