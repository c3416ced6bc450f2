// Chance. The same seed gives the same draws on every machine, in the same order.
#pragma once

class Random {
 public:
  explicit Random(uint64_t seed) : state(seed) {}
  static Random unseeded();

  int range(int low, int high);  // low up to high - 1, or low when they are equal; their order doesn't matter
  float range(float low, float high);

 private:
  uint32_t next();
  uint64_t state;
};

// Beside the battle's own seeded streams:
inline Random chance = Random::unseeded();  // what rules and the computer player draw; local battles seed it
inline Random looks = Random::unseeded();   // what is only seen: no rule ever depends on it

constexpr size_t secretSize = 32;
std::string secret();  // so many digits that nobody can guess
