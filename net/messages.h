// Messages of the battle, chat and match servers. Each number is handled in the .cpp of the feature that it belongs to. The
// name of the list says when its messages count:
//
//   void EnemyBackground(const Message& message) { ... }
//   const MessagesAtOnce messages{{BT_battle::EnemyBackground, EnemyBackground}};
#pragma once
#include "wire/battle_messages.h"

namespace GameManager {

using wire::BT_battle;

struct Message {
  std::string_view user, data, extra, extra2, extra3;  // whom it concerns, and values; missing ones are empty
  bool replayed = false;                               // it waited for its time on the battle's clock
  bool own() const;                                    // it concerns the player at this machine
};

enum class Counts { inTime, unlessBoardsCome, inAnyBattle, atOnce, onlyAtOnce };

using MessageHandlers = std::initializer_list<std::pair<BT_battle, void (*)(const Message&)>>;
void listen(Counts when, MessageHandlers handlers);

template <Counts when>
struct MessagesThatCount {
  MessagesThatCount(MessageHandlers handlers) { listen(when, handlers); }
};

// At their time on the battle's clock, so that both players see them at the same instant. The rest of their text waits, too.
using Messages = MessagesThatCount<Counts::inTime>;
// The same, but they end their text for a player who is about to get the whole boards: those hold it already.
using BoardMessages = MessagesThatCount<Counts::unlessBoardsCome>;
// These open another screen, for which the rest of their text is meant: they wait for no battle, since it may stand still.
using ScreenMessages = MessagesThatCount<Counts::inAnyBattle>;
// As they arrive.
using MessagesAtOnce = MessagesThatCount<Counts::atOnce>;
// The same, and behind one that waits they come too late to count.
using MessagesOnlyAtOnce = MessagesThatCount<Counts::onlyAtOnce>;

// The clock of the battle, as battle/ sets it.
struct BattleTime {
  bool (*keep)(float time, std::string_view messages) = nullptr;  // until that time. False: there is no battle to wait for
  bool (*boardsCome)() = nullptr;                                 // the whole ones are on their way to this player
};
inline BattleTime battleTime;

// For a handler: nothing of the text that its message came in counts any more.
[[noreturn]] void dropRest();

}  // namespace GameManager
