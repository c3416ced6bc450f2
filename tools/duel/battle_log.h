// What the two games have logged about their battle, and whether both logs agree.
#pragma once

struct BattleLog {
  std::map<int, std::string> states;  // the boards by tick
  std::set<int> late, gone, back;  // ticks when an action came late, when the connection broke, and when the player was back
  std::vector<std::string> notes;
  std::string end = "no end";  // the boards at the end; empty: the battle ended in the lobby
  std::optional<bool> won;     // according to the result screen

  explicit BattleLog(const std::filesystem::path& file);
  bool hasState(int tick, const std::string& state) const;
};

struct Comparison {
  int seconds = 0, alike = 0, late = 0;
  std::vector<std::string> faults;
};
Comparison compare(const BattleLog& one, const BattleLog& other);
