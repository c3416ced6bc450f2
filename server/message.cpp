#include "message.h"

#include "engine/format.h"
#include "engine/registry.h"

namespace server {
namespace {

Registry<MessageHandler>& commands() {
  static Registry<MessageHandler> all("command");
  return all;
}

}  // namespace

int Message::number(size_t place, int min, int max) const {
  const int value = parseInt(place < values.size() ? values[place] : "");
  if (value < min || value > max) throw std::runtime_error("out of bounds: " + std::to_string(value));
  return value;
}

Commands::Commands(std::initializer_list<std::pair<Totalpacket_type_battle, MessageHandler>> handlers) {
  for (const auto& [type, handler] : handlers) commands().add(int(type), handler);
}

void receive(World& world, Channel channel, const wire::Command& command) {
  const std::string_view text = command.text;
  const size_t comma = std::min(text.find(','), text.size());
  try {
    const int number = parseInt(text.substr(0, comma));
    const MessageHandler* handler = commands().find(number);
    if (!handler) throw std::runtime_error("has no answer yet");
    const std::string_view values = text.substr(std::min(comma + 1, text.size()));
    Message message{world, command.user, channel, Totalpacket_type_battle(number), values, split(values, '|')};
    (*handler)(message);
  } catch (const std::exception& error) {
    world.log(logs::error, command.user, "command " + std::string(text.substr(0, comma)) + ": " + error.what());
  }
}

}  // namespace server
