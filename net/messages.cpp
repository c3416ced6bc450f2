#include "messages.h"

#include "battle/board/battle_manager.h"
#include "central_manager.h"
#include "engine/format.h"
#include "engine/registry.h"
#include "engine/tree.h"

namespace GameManager {
namespace {

using Handler = void (*)(const Message&);

Registry<Handler>& handlers() {
  static Registry<Handler> all("message");
  return all;
}

struct Dropped {};

// The others wait for their time on the battle's clock, so that both players see them at the same instant.
bool countsAtOnce(int type) {
  constexpr std::pair<int, int> ranges[] = {{4, 4},   {16, 16}, {18, 18}, {23, 30}, {44, 45},  {48, 48},
                                            {50, 60}, {62, 68}, {72, 79}, {106, 112}};
  return std::ranges::any_of(ranges, [&](const auto& range) { return range.first <= type && type <= range.second; });
}

// The next message that there is; the list begins behind it then.
std::string_view next(std::string_view& list) {
  while (!list.empty()) {
    const size_t end = std::min(list.find('$'), list.size());
    const std::string_view message = list.substr(0, end);
    list.remove_prefix(std::min(end + 1, list.size()));
    if (!message.empty()) return message;
  }
  return {};
}

void handle(int type, std::vector<std::string_view> fields) {
  fields.resize(std::max<size_t>(fields.size(), 6));
  if (const Handler* handler = handlers().find(type)) (*handler)({fields[1], fields[2], fields[3], fields[4], fields[5]});
}

// Up to the first message that waits; it and all behind it keep their order.
void handleList(std::string_view time, std::string_view list) {
  for (std::string_view rest = list; !rest.empty(); list = rest) {
    const auto fields = split(next(rest), ',');
    if (fields.size() < 3) continue;
    const int type = parseInt(fields[0]);
    if (countsAtOnce(type)) {
      handle(type, fields);
    } else if (const auto battle = BattleManager::instance) {
      return battle->packetlist.push_back({parseFloat(time), std::string(list)});
    } else {
      return ReceiveDataTCP(list);   // without a battle there is nothing to wait for
    }
  }
}

}  // namespace

Messages::Messages(std::initializer_list<std::pair<BT_battle, Handler>> all) {
  for (const auto& [type, handler] : all) handlers().add(int(type), handler);
}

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
      if (fields.size() >= 3) guarded("message", fields[0], [&] { handle(parseInt(fields[0]), fields); });
    }
  } catch (const Dropped&) {
  }
}

}  // namespace GameManager
