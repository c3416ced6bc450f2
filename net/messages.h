// Messages of the battle, chat and match servers. Each number is handled in the .cpp of the feature that it belongs to:
//
//   void pongChat(const Message&) { (*pingcount)[chat] = 0; }
//   const Messages messages{{BT_battle::pongChat, pongChat}};
#pragma once
#include "wire/battle_messages.h"

namespace GameManager {

using wire::BT_battle;

struct Message {
  std::string_view user, data, extra, extra2, extra3;  // whom it concerns, and values; missing ones are empty
  bool replayed = false;                               // it waited for its time on the battle's clock
  bool own() const;                                    // it concerns the player at this machine
};

struct Messages {
  Messages(std::initializer_list<std::pair<BT_battle, void (*)(const Message&)>> handlers);
};

// The clock of the battle, as battle/ sets it.
struct BattleTime {
  bool (*keep)(float time, std::string_view messages) = nullptr;  // until that time. False: there is no battle to wait for
  bool (*boardsHold)(BT_battle type) = nullptr;                   // whole boards are about to come, which hold it already
};
inline BattleTime battleTime;

// For a handler: nothing of the text that its message came in counts any more.
[[noreturn]] void dropRest();

}  // namespace GameManager
