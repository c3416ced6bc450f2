// What happens to the two players of a battle, and when.
#pragma once

#include "engine/random.h"

struct Step {
  enum class What { away, cut, silence, moves, dies, givesup, rests };

  int player = 0;  // 0 or 1
  What what{};
  std::string moment;  // behind which it comes; empty: the battle's beginning
  float after = 0, length = 3;
  std::string text;  // as it was asked for

  explicit Step(std::string_view text);
};

struct Plan {
  int mode = 1, battles = 1, speed = 4;
  bool random = false, trace = false;
  std::array<int, 2> late{}, loss{};
  std::array<std::vector<int>, 2> dice;  // their decks' kinds; empty: a newcomer's
  std::vector<Step> steps;

  explicit Plan(std::span<const std::string> words);  // of the command line
  std::vector<Step> stepsOf(int player) const;
};

std::vector<std::string> randomPlan(Random& random);  // as such words
