// Turns notes into samples.
#pragma once
#include "recipe.h"

namespace synth {

constexpr int sampleRate = 44100;

class Random {
 public:
  explicit Random(uint32_t seed) : state_(seed * 2654435761u + 1) {}
  float next() {  // from -1 to 1
    state_ = state_ * 1664525u + 1013904223u;
    return float(int32_t(state_)) / 2147483648.f;
  }

 private:
  uint32_t state_;
};

class Filter {
 public:
  void tune(float hertz, float resonance);
  float low(float in) { return step(in), low_; }
  float band(float in) { return step(in), band_ * damping_; }
  float high(float in) { return step(in), in - damping_ * band_ - low_; }

 private:
  void step(float in) {
    const float rest = in - state2_;
    band_ = a1_ * state1_ + a2_ * rest;
    low_ = state2_ + a2_ * state1_ + a3_ * rest;
    state1_ = 2 * band_ - state1_;
    state2_ = 2 * low_ - state2_;
  }
  float damping_ = 1, a1_ = 0, a2_ = 0, a3_ = 0;
  float state1_ = 0, state2_ = 0, low_ = 0, band_ = 0;
};

// Adds the note to the samples, and extends them until it has faded away.
void play(const Voice& voice, const Note& note, Random& random, std::vector<float>& samples);

}  // namespace synth
