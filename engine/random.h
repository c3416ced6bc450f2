// Random numbers. The same seed gives the same numbers on every machine, in the same order.
#pragma once

class Random {
 public:
  explicit Random(uint64_t seed) : state(seed) {}
  static Random unseeded();

  int range(int low, int high);  // from low to high - 1, or low if both are equal; accepts swapped limits
  float range(float low, float high);

 private:
  uint32_t next();
  uint64_t state;
};

// In addition to the battle's own seeded streams:
inline Random ruleRandom = Random::unseeded();    // for rules and the computer player; local battles seed it
inline Random visualRandom = Random::unseeded();  // for visual effects only: no rule may depend on it

constexpr size_t secretSize = 32;
std::string secret();  // secretSize random digits, impossible to guess
