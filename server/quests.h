// The daily quests and the guide quest. Everything that players do is counted here.
#pragma once

#include "request.h"
#include "wire/listed_quest.h"

namespace server {

using Quest = wire::DailyQuestIndex_;
using wire::ListedQuest;

struct PlayerAction {  // something that quests count
  Quest kind;
  int64_t amount, value;
};
// The columns of a quest table: what to do, how often, and the value that it must have.
struct QuestTable {
  Column kind, goal, value;
};
// Counts an action in a list of quests. Quests with a day later than `today` don't count yet.
void countIn(const Content& content, std::string& list, const QuestTable& table, const PlayerAction& action,
             int64_t today = 0);
void countEvents(Request& request, const PlayerAction& action);

// Counts what a player has done. Some kinds also need a value, such as the star grade that was reached.
void count(Request& request, Quest kind, int64_t amount = 1, int64_t value = 0);

}  // namespace server
