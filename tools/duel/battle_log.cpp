#include "battle_log.h"

#include <fstream>

#include "engine/clock.h"
#include "engine/format.h"

namespace {

struct Snapshot {
  std::string boards;  // excludes the stage and the monsters
  int64_t health = 0;  // the life of all monsters together

  explicit Snapshot(const std::string& state) : boards(state.substr(std::min(state.find(" | "), state.size()))) {
    for (size_t at; (at = boards.find("; monsters")) != boards.npos;) {
      const size_t end = std::min(boards.find(" | ", at), boards.size());
      for (const auto monster : split(std::string_view(boards).substr(at, end - at), ' '))
        if (const size_t serial = monster.find(':'); serial != monster.npos) health += parseLong(monster.substr(serial + 1));
      boards.erase(at, end - at);
    }
  }
  // Players don't notice smaller differences.
  bool hasSimilarHealth(const Snapshot& other) const {
    return std::abs(health - other.health) <= std::max(health, other.health) / 20;
  }
  bool isSimilar(const Snapshot& other) const { return boards == other.boards && hasSimilarHealth(other); }
};

}  // namespace

BattleLog::BattleLog(const std::filesystem::path& path) {
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    const size_t space = line.find(' ');
    const std::string word = line.substr(0, space), rest = space == line.npos ? "" : line.substr(space + 1);
    const int tick = states.empty() ? 0 : states.rbegin()->first;
    if (word.empty()) notes.push_back(formatText("{0}: {1}", tick / Clock::ticksPerSecond, rest));
    else if (word == "back") back.insert(tick);
    else if (word == "late") late.insert(parseInt(rest.substr(0, rest.find(' '))));
    else if (word == "gone") gone.insert(parseInt(rest));
    else if (word == "won") won = parseBool(rest);
    else if (word == "end") end = rest;
    else states[parseInt(word)] = rest;
  }
}

// True if this machine saw the same state at about the same tick. After a return, a machine may count ticks a little
// differently.
bool BattleLog::hasState(int tick, const std::string& state) const {
  const auto first = states.lower_bound(tick - 2), last = states.upper_bound(tick + 2);
  return std::any_of(first, last,
                     [seen = Snapshot(state)](const auto& entry) { return seen.isSimilar(Snapshot(entry.second)); });
}

// Compares the two games once a second. A shot may take effect one tick later on one machine, but not more. After a late
// action, the monsters differ until a return makes both machines equal again.
Comparison compare(const BattleLog& one, const BattleLog& other) {
  Comparison result{.late = int(one.late.size() + other.late.size())};
  int secondsApart = 0;
  bool disturbed = false, parted = false;
  for (const auto& [tick, state] : one.states) {
    const auto either = [&](auto ticks) { return (one.*ticks).contains(tick) || (other.*ticks).contains(tick); };
    disturbed = either(&BattleLog::late) || either(&BattleLog::gone) || (disturbed && !either(&BattleLog::back));
    if (tick % Clock::ticksPerSecond || !other.states.contains(tick)) continue;
    const bool alike = other.hasState(tick, state);
    ++result.seconds;
    result.alike += alike;
    const bool far = !alike && !Snapshot(state).hasSimilarHealth(Snapshot(other.states.at(tick)));
    secondsApart = far && !disturbed ? secondsApart + 1 : 0;
    if (secondsApart == 3 && !std::exchange(parted, true))
      result.faults.push_back(formatText("the games differ from second {0} on:\n  {1}\n  {2}", tick / Clock::ticksPerSecond,
                                         state, other.states.at(tick)));
  }
  if (!one.end.empty() && !other.end.empty() && Snapshot(one.end).boards != Snapshot(other.end).boards)
    result.faults.push_back("the boards differ at the end:\n  " + one.end + "\n  " + other.end);
  return result;
}
