// Shared by all events: their periods, their quests, and the number of quests to claim.
#pragma once
#include "engine/node.h"
#include "engine/state.h"

namespace ProcessButton {

enum class EventKind { special = 2, monthly, ranking };  // numbered as in requests and records

struct EventPeriod {
  int64_t start = 0, end = 0;
  bool isRunning(int64_t extraTime = 0) const;  // true from the start until `extraTime` ms after the end
  std::string text() const;                     // "2026-12-21 ~ 2026-12-27", in the player's language
};
std::string dayOf(int64_t date);  // "2026-12-21"
std::string endsIn(int64_t end);  // "Ends in 05:12:44", or "Ends in 2d" if more than a day is left

inline PerLogin<std::string> eventPeriods;  // of the special and the monthly event, in the server's format
EventPeriod periodOf(EventKind kind);       // special or monthly event only
EventPeriod periodOfRanking(int event);

struct EventQuest {
  int place = 0, row = 0;  // in the account's list; in the table
  int64_t progress = 0;
  bool claimed = false;

  float goal() const;
  bool reached() const { return float(progress) >= goal(); }
  bool claimable() const { return !claimed && reached(); }
};
std::vector<EventQuest> eventQuests(std::string_view list);
std::vector<EventQuest> eventQuests(EventKind kind);  // special or monthly event only
int claimable(const std::vector<EventQuest>& quests);

struct RankingQuests {
  int event;
  std::vector<EventQuest> quests;
};
std::vector<RankingQuests> rankingQuests();  // in the account's order: requests name an event by its place there

int claimableEventQuests();  // number of quests to claim in all running events
void redrawEventQuests();    // redraws the quests in the open window

}  // namespace ProcessButton
