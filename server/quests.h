// The quests of the day and the guide quest: whatever a player does is counted here.
#pragma once

#include "request.h"
#include "wire/listed_quest.h"

namespace server {

using Quest = wire::DailyQuestIndex_;
using wire::ListedQuest;

struct Deed {  // what a player has done
  Quest kind;
  int64_t amount, value;
};
// Where a table of quests tells what is to be done, how often, and the value that it takes.
struct QuestTable {
  Column kind, goal, value;
};
// Those that name a later day than today don't count yet.
void countIn(const Content& content, std::string& list, const QuestTable& table, const Deed& deed, int64_t today = 0);
void countEvents(Request& request, const Deed& deed);

// The value belongs to kinds that name one: the star grade that was reached.
void count(Request& request, Quest kind, int64_t amount = 1, int64_t value = 0);

}  // namespace server
