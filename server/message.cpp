#include "message.h"

#include "engine/registry.h"
#include "engine/format.h"

namespace server {
namespace {

constexpr int unknownUser = 0;  // INVAILD_USERID

Registry<MessageHandler>& commands() {
  static Registry<MessageHandler> all("command");
  return all;
}

}  // namespace

Commands::Commands(std::initializer_list<std::pair<Totalpacket_type_battle, MessageHandler>> handlers) {
  for (const auto& [type, handler] : handlers) commands().add(int(type), handler);
}

std::string answer(World& world, const wire::Command& command) {
  if (!world.isKey(command.user, command.authKey)) return wire::errorFrame(unknownUser);
  const size_t comma = command.text.find(',');
  const std::string_view text = command.text;
  try {
    const int number = parseInt(text.substr(0, comma));
    const MessageHandler* handler = commands().find(number);
    if (!handler) {
      logs::errorOnce("command " + std::to_string(number) + " has no answer yet");
      return "";
    }
    Message message{world, command.user, split(comma == text.npos ? "" : text.substr(comma + 1), '|'),
                    ""};
    (*handler)(message);
    return message.answers.empty() ? "" : wire::answerFrame("0*" + message.answers);
  } catch (const std::exception& error) {
    logs::error("command: " + std::string(error.what()));
    return "";
  }
}

}  // namespace server
