// What the games have written of their battle, and whether they tell the same.
#pragma once

struct Story {
  std::map<int, std::string> states;  // by tick
  std::set<int> late, gone, back;     // ticks of actions that came late; when nothing came any more; when it was back
  std::vector<std::string> notes;
  std::string end = "no end";  // as the boards stood; empty: the player read of it in the lobby
  std::optional<bool> won;     // as the result said

  explicit Story(const std::filesystem::path& file);
  bool saw(int tick, const std::string& state) const;
};

struct Comparison {
  int seconds = 0, alike = 0, late = 0;
  std::vector<std::string> faults;
};
Comparison compare(const Story& one, const Story& other);
