// What the events share: when they run, their quests, and what of these can be claimed.
#pragma once
#include "engine/node.h"
#include "engine/state.h"

namespace ProcessButton {

enum class EventKind { special = 2, monthly, ranking };  // as requests and records number them

struct EventPeriod {
  int64_t start = 0, end = 0;
  bool runs(int64_t longer = 0) const;  // now, or until so long after its end
  std::string text() const;             // "2026-12-21 ~ 2026-12-27"
};
std::string endsIn(int64_t end);  // "Ends in 05:12:44", above a day "Ends in 2d"

inline PerLogin<std::string> eventPeriods;  // of both, as the server writes them
EventPeriod periodOf(EventKind kind);       // of the special and the monthly one
EventPeriod periodOfRanking(int event);

struct EventQuest {
  int place = 0, row = 0;  // in the account's list; in the table
  int64_t progress = 0;
  bool taken = false;

  float goal() const;
  bool reached() const { return float(progress) >= goal(); }
  bool claimable() const { return !taken && reached(); }
};
std::vector<EventQuest> eventQuests(std::string_view list);
std::vector<EventQuest> eventQuests(EventKind kind);  // of the special and the monthly one
int claimable(const std::vector<EventQuest>& quests);

struct RankingQuests {
  int event;
  std::vector<EventQuest> quests;
};
std::vector<RankingQuests> rankingQuests();  // place by place as the account lists them, by which requests name them

int claimableEventQuests();  // of all that run
void refillEventQuests();    // in the open window, whichever it is

}  // namespace ProcessButton
