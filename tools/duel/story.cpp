/*
 * Reads the record that a game wrote of its battle and judges whether two records tell the same.
 * The constructor sorts the lines by their first word; compare then walks through the states of
 * one story and looks up the full seconds in the other. Differences in the monsters' health only
 * count while no late or lost actions explain them, and the boards at the end are compared on
 * their own.
 */
#include "story.h"

#include <fstream>

#include "engine/clock.h"
#include "engine/format.h"

namespace {

// Without the stage, the monsters' health and the draws.
std::string boardsOf(std::string state) {
  // A text without " | ", such as "no end", becomes empty.
  state.erase(0, state.find(" | "));
  for (size_t at; (at = state.find("; monsters")) != state.npos;) {
    const size_t end = std::min(state.find(" | ", at), state.size());
    state.erase(at, end - at);
  }
  return state;
}

int64_t monstersHealth(std::string_view state) {
  int64_t sum = 0;
  for (const auto part : split(state, ';')) {
    if (!part.starts_with(" monsters ")) continue;
    // " monsters 1:120 2:80" gives 200. Without a colon, npos + 1 is 0 and the whole entry is
    // read.
    for (const auto monster : split(part.substr(10), ' ')) sum += parseLong(monster.substr(monster.find(':') + 1));
  }
  return sum;
}

}  // namespace

Story::Story(const std::filesystem::path& path) {
  std::ifstream file(path);
  for (std::string line; std::getline(file, line);) {
    const size_t space = line.find(' ');
    const std::string word = line.substr(0, space), rest = space == line.npos ? "" : line.substr(space + 1);
    // Notes and returns carry no tick of their own. They get the highest one read so far, so their
    // place in the file matters.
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

// A machine may count the ticks a little differently after a return.
bool Story::saw(int tick, const std::string& state) const {
  const auto first = states.lower_bound(tick - 2), last = states.upper_bound(tick + 2);
  return std::any_of(first, last, [&](const auto& entry) { return entry.second == state; });
}

// Once a second. A shot may count a tick later here than there, but no more than that. What came late shows in the monsters
// until a return makes both equal again.
Comparison compare(const Story& one, const Story& other) {
  Comparison result{.late = int(one.late.size() + other.late.size())};
  int apart = 0;
  bool disturbed = false, parted = false;
  for (const auto& [tick, state] : one.states) {
    const auto either = [&](auto ticks) { return (one.*ticks).contains(tick) || (other.*ticks).contains(tick); };
    // Stands before the check for full seconds, so that a disturbance between two of them counts
    // too.
    disturbed = either(&Story::late) || either(&Story::gone) || (disturbed && !either(&Story::back));
    if (tick % Clock::ticksPerSecond || !other.states.contains(tick)) continue;
    const bool alike = other.saw(tick, state);
    ++result.seconds;
    result.alike += alike;
    const int64_t here = monstersHealth(state), there = monstersHealth(other.states.at(tick));
    // More than 5 % of the larger sum: with 1000 here, 940 there is far and 960 isn't.
    const bool far = !alike && std::abs(here - there) > std::max(here, there) / 20;
    apart = far && !disturbed ? apart + 1 : 0;
    // It takes three far seconds in a row to make a fault, and only the first such time is
    // reported.
    if (apart == 3 && !std::exchange(parted, true))
      result.faults.push_back(
          formatText("parted in second {0}:\n  {1}\n  {2}", tick / Clock::ticksPerSecond, state, other.states.at(tick)));
  }
  if (!one.end.empty() && !other.end.empty() && boardsOf(one.end) != boardsOf(other.end))
    result.faults.push_back("they ended differently:\n  " + one.end + "\n  " + other.end);
  return result;
}
