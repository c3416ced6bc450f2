// Messages from the battle, chat and match servers. Features register handlers in their own .cpp. The type of the list says
// when the messages take effect:
//
//   void EnemyBackground(const Message& message) { ... }
//   const MessagesAtOnce messages{{BT_battle::EnemyBackground, EnemyBackground}};
#pragma once
#include "wire/battle_messages.h"

namespace GameManager {

using wire::BT_battle;

struct Message {
  std::string_view user, data, extra, extra2, extra3;  // a player's id, and values; missing ones are empty
  bool replayed = false;                               // false if it and all before it in its text are MessagesAtOnce
  bool isOwn() const;                                  // true if `user` is the player on this machine
};

enum class Timing { scheduled, replacedByBoards, screenChange, immediate, immediateOnly };

using MessageHandlers = std::initializer_list<std::pair<BT_battle, void (*)(const Message&)>>;
void listen(Timing timing, MessageHandlers handlers);

template <Timing timing>
struct TimedMessages {
  TimedMessages(MessageHandlers handlers) { listen(timing, handlers); }
};

// These wait for their time on the battle's clock, so that both players see them at the same moment. All messages after them
// in the same text wait, too.
using Messages = TimedMessages<Timing::scheduled>;
// The same. But if this player is about to receive complete boards, they and the rest of their text are dropped: the boards
// already contain these changes.
using BoardMessages = TimedMessages<Timing::replacedByBoards>;
// These open another screen, for which the rest of their text is meant. They don't wait: the clock may have stopped.
using ScreenMessages = TimedMessages<Timing::screenChange>;
// These take effect when they arrive.
using MessagesAtOnce = TimedMessages<Timing::immediate>;
// The same, but they are dropped if they come after a message that waits.
using MessagesOnlyAtOnce = TimedMessages<Timing::immediateOnly>;

// Access to the battle's clock. battle/ sets these functions.
struct BattleTime {
  bool (*keep)(float time, std::string_view messages) = nullptr;  // keeps them until this time; false if there is no battle
  bool (*awaitsBoards)() = nullptr;                               // true if this player is about to receive complete boards
};
inline BattleTime battleTime;

// Handlers call this to drop the rest of the text in which their message came.
[[noreturn]] void dropRest();

}  // namespace GameManager
