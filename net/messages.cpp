#include "messages.h"

#include "central_manager.h"
#include "core/util.h"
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

// These take effect as they arrive; all others wait for their time on the battle's clock, so that both players see them at
// the same instant. Behind one that waits, those that only make sense at once are dropped.
struct Immediate {
  BT_battle first, last;
  bool canWait;
};
using enum BT_battle;
constexpr Immediate immediate[] = {{ChangeState, ChangeState, true},
                                   {settingtimePVP, settingtimePVP, true},
                                   {settingtimeMulti, settingtimeMulti, true},
                                   {restart, restart, true},
                                   {streamdatareq, clearPoolData, false},
                                   {matchCancelFriend, createFriendMatchRoom, true},
                                   {Logout, Logout, true},
                                   {streamDataForSyncReq, settingseedForSync, false},
                                   {goBattleServer, ShowMatchWaitingPopUp, true},
                                   {updateBossTime, streamdataSubMissileCombine, false},
                                   {streamdataMonster_Exist, streamMonstersHPData, false},
                                   {setFriendMatch, releaseWillDie, true},
                                   {initwavedata, pongBattle, false},
                                   {sendFriendChat, setFriendState, false}};

const Immediate* countsAtOnce(BT_battle type) {
  const auto found =
      std::ranges::find_if(immediate, [=](const auto& types) { return types.first <= type && type <= types.last; });
  return found == std::end(immediate) ? nullptr : found;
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

void handle(BT_battle type, std::vector<std::string_view> fields, bool replayed) {
  fields.resize(std::max<size_t>(fields.size(), 6));
  if (const Handler* handler = handlers().find(int(type)))
    (*handler)({fields[1], fields[2], fields[3], fields[4], fields[5], replayed});
}

void replay(BT_battle type, const std::vector<std::string_view>& fields) {
  if (const auto* at = countsAtOnce(type); at && !at->canWait) return;
  if (battleTime.boardsHold && battleTime.boardsHold(type)) dropRest();
  handle(type, fields, true);
}

// Up to the first message that waits; it and all behind it keep their order.
void handleList(std::string_view time, std::string_view list) {
  for (std::string_view rest = list; !rest.empty(); list = rest) {
    const auto fields = split(next(rest), ',');
    if (fields.size() < 3) continue;
    const auto type = BT_battle(parseInt(fields[0]));
    if (countsAtOnce(type)) {
      handle(type, fields, false);
      continue;
    }
    if (!battleTime.keep || !battleTime.keep(parseFloat(time), list)) ReceiveDataTCP(list);
    return;
  }
}

}  // namespace

Messages::Messages(std::initializer_list<std::pair<BT_battle, Handler>> all) {
  for (const auto& [type, handler] : all) handlers().add(int(type), handler);
}

bool Message::own() const { return user == FileManager::id; }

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
      if (fields.size() >= 3) guarded("message", fields[0], [&] { replay(BT_battle(parseInt(fields[0])), fields); });
    }
  } catch (const Dropped&) {
  }
}

}  // namespace GameManager
