// What happens to the two players during a battle, and when.
#pragma once

#include "engine/random.h"

struct Step {
  enum class What { away, cut, silence, moves, dies, givesup, rests };

  int player = 0;  // 0 or 1
  What what{};
  std::string moment;  // the step comes after it; empty: the start of the battle
  float after = 0, length = 3;
  std::string text;  // as on the command line

  explicit Step(std::string_view text);
};

struct Plan {
  int mode = 1, battles = 1, speed = 4;
  bool random = false, trace = false;
  std::array<int, 2> delay{}, loss{};
  std::array<std::vector<int>, 2> dice;  // the kinds in both decks; empty: a newcomer's deck
  std::vector<Step> steps;

  explicit Plan(std::span<const std::string> words);  // from the command line
  std::vector<Step> stepsOf(int player) const;
};

std::vector<std::string> randomPlan(Random& random);  // returns such words
