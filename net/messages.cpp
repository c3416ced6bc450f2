#include "messages.h"

#include "central_manager.h"
#include "core/signed_in.h"
#include "engine/format.h"
#include "engine/registry.h"
#include "engine/tree.h"

namespace GameManager {
namespace {

struct Handler {
  Timing timing = Timing::immediate;
  void (*handle)(const Message&) = [](const Message&) {};
};

Registry<Handler>& handlers() {
  static Registry<Handler> all("message");
  return all;
}

// Messages without a handler count as `immediate`, so that nothing waits for them.
const Handler& findHandler(std::string_view type) {
  static const Handler noHandler;
  const Handler* handler = handlers().find(parseInt(type));
  return handler ? *handler : noHandler;
}

struct Dropped {};

// Returns the next message that isn't empty, and removes it from the list.
std::string_view next(std::string_view& list) {
  while (!list.empty()) {
    const size_t end = std::min(list.find('$'), list.size());
    const std::string_view message = list.substr(0, end);
    list.remove_prefix(std::min(end + 1, list.size()));
    if (!message.empty()) return message;
  }
  return {};
}

void handle(const Handler& handler, std::vector<std::string_view> fields, bool replayed) {
  fields.resize(std::max<size_t>(fields.size(), 6));
  handler.handle({fields[1], fields[2], fields[3], fields[4], fields[5], replayed});
}

void replay(const std::vector<std::string_view>& fields) {
  const Handler& handler = findHandler(fields[0]);
  if (handler.timing == Timing::immediateOnly) return;
  if (handler.timing == Timing::replacedByBoards && battleTime.awaitsBoards && battleTime.awaitsBoards()) dropRest();
  handle(handler, fields, true);
}

// Handles the messages before the first one that waits. That one and all after it wait together, to keep their order.
void handleList(std::string_view time, std::string_view list) {
  for (std::string_view rest = list; !rest.empty(); list = rest) {
    const auto fields = split(next(rest), ',');
    if (fields.size() < 3) continue;
    const Handler& handler = findHandler(fields[0]);
    if (handler.timing == Timing::immediate || handler.timing == Timing::immediateOnly) {
      handle(handler, fields, false);
      continue;
    }
    const bool waits = handler.timing != Timing::screenChange && battleTime.keep && battleTime.keep(parseFloat(time), list);
    if (!waits) ReceiveDataTCP(list);
    return;
  }
}

}  // namespace

void listen(Timing timing, MessageHandlers all) {
  for (const auto& [type, handle] : all) handlers().add(int(type), {timing, handle});
}

bool Message::isOwn() const { return user == FileManager::id; }

void dropRest() { throw Dropped(); }

void ParsePacket(std::string_view text) {
  const auto lists = split(text, '*');
  try {
    for (size_t i = 1; i < lists.size(); ++i) handleList(lists[0], lists[i]);
  } catch (const Dropped&) {
  }
}

void ReceiveDataTCP(std::string_view messages) {
  try {
    for (std::string_view message; !(message = next(messages)).empty();) {
      const auto fields = split(message, ',');
      if (fields.size() >= 3) guarded("message", fields[0], [&] { replay(fields); });
    }
  } catch (const Dropped&) {
  }
}

}  // namespace GameManager
