/*
 * Renders a note of a voice by adding each layer's samples to a shared mix that grows as needed.
 * String layers become a plucked loop of noise; the others pass an oscillator, optional overdrive
 * and vowel resonances, filters and an envelope. In that second path, pitch, filters and the
 * loudness target change once per block, while waves and envelopes advance with each sample. The
 * layers share one random generator, so their order affects the noise they get.
 */
#include "play.h"

#include <numeric>

namespace synth {
namespace {

constexpr float pi = 3.14159265f;
constexpr int block = 32;  // samples between two updates of slowly changing values
constexpr float silence = 3e-4f;

// -6.9078 is the natural logarithm of .001, so applying this factor once per sample leaves a
// thousandth after the given seconds. The lower limit avoids a division by zero.
float decayPerSample(float seconds) { return std::exp(-6.9078f / (std::max(seconds, .001f) * sampleRate)); }
float hertzOf(float pitch) { return 440 * std::exp2((pitch - 69) / 12); }

// The sine of an angle, in full turns.
float sine(float turns) {
  // These steps fold the angle into a quarter turn either side of 0, where the short polynomial is
  // accurate: .7 becomes -.3, then -.2, which has the same sine.
  turns -= float(int(turns));
  if (turns > .5f) turns -= 1;
  if (turns < -.5f) turns += 1;
  if (turns > .25f) turns = .5f - turns;
  if (turns < -.25f) turns = -.5f - turns;
  const float x = 2 * pi * turns, xx = x * x;
  return x * (1 - xx * (1 / 6.f - xx * (1 / 120.f - xx * (1 / 5040.f - xx / 362880))));
}

// Smooths the jump of a saw or square wave, which would otherwise sound metallic.
float roundedJump(float phase, float step) {
  // Changes only the samples within one step of the jump. At phase 0 this returns -1, so saw gives
  // 0, midway between its two ends, instead of -1.
  if (phase < step) return phase /= step, 2 * phase - phase * phase - 1;
  if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + 2 * phase + 1;
  return 0;
}

float saw(float phase, float step) { return 2 * phase - 1 - roundedJump(phase, step); }

class Oscillator {
 public:
  float next(Layer::Wave wave, float step, float modulation, Random& random) {
    phase_ += step;
    if (phase_ >= 1) phase_ -= 1;
    const float phase = float(phase_);
    switch (wave) {
      case Layer::Wave::sine: return sine(phase + modulation);
      case Layer::Wave::triangle: return 1 - 4 * std::abs(phase < .75f ? phase - .25f : phase - 1.25f);
      case Layer::Wave::saw: return saw(phase, step);
      case Layer::Wave::square: return .6f * (saw(phase, step) - saw(phase < .5f ? phase + .5f : phase - .5f, step));
      default: return random.next();
    }
  }

 private:
  double phase_ = 0;
};

class Envelope {
 public:
  Envelope(const Layer& layer, float length)
      : layer_(layer),
        attack_(1 / std::max(1.f, layer.attack * sampleRate)),
        decay_(decayPerSample(layer.decay)),
        release_(decayPerSample(layer.release)),
        held_(int(length * sampleRate)) {}

  // The rise is linear but squared on output, and the decay waits until it is complete. Without
  // sustain, the release never applies, so the note's length doesn't matter here.
  float next() {
    if (rise_ < 1) {
      rise_ = std::min(1.f, rise_ + attack_);
    } else {
      fall_ = layer_.sustain + (fall_ - layer_.sustain) * decay_;
    }
    if (--held_ < 0 && layer_.sustain > 0) end_ *= release_;
    return rise_ * rise_ * fall_ * end_;
  }
  bool over() const { return rise_ >= 1 && fall_ * end_ < silence; }

 private:
  const Layer& layer_;
  float attack_, decay_, release_;
  int held_;
  float rise_ = 0, fall_ = 1, end_ = 1;
};

// Forms a vowel with three resonances, as a mouth does.
class Throat {
 public:
  // `progress` goes through the vowels from 0 to 1.
  void shape(const std::string& vowels, float progress, float size) {
    const float place = progress * float(vowels.size() - 1);
    // At progress 1, both indexes stay on the last vowel. Halfway through "oa", place is .5, and
    // the first resonance lies between 460 and 800, at 630 for size 1.
    const size_t first = std::min(size_t(place), vowels.size() - 1), second = std::min(first + 1, vowels.size() - 1);
    for (int i = 0; i < 3; ++i) {
      const float from = resonance(vowels[first])[i], to = resonance(vowels[second])[i];
      const float hertz = size * (from + (to - from) * (place - float(first)));
      filters_[i].tune(std::min(hertz, 12000.f), hertz / (90 + hertz * .04f));
    }
  }
  float next(float in) {
    return 1.4f * filters_[0].band(in) + 1.1f * filters_[1].band(in) + .6f * filters_[2].band(in) + .04f * in;
  }

 private:
  static const std::array<float, 3>& resonance(char vowel) {
    static const std::array<float, 3> table[] = {
        {800, 1200, 2700}, {450, 1900, 2600}, {300, 2300, 3100}, {460, 820, 2600}, {320, 700, 2500}};
    return table[std::string_view("aeiou").find(vowel)];
  }
  Filter filters_[3];
};

void addAt(std::vector<float>& samples, size_t at, float value) {
  if (at >= samples.size()) samples.resize(at + sampleRate / 2);
  samples[at] += value;
}

class Filters {
 public:
  explicit Filters(const Layer& layer) : layer_(layer) {}
  void tune(float octaves) {
    const float factor = std::exp2(octaves);
    if (layer_.low) low_.tune(layer_.low * factor, layer_.resonance);
    if (layer_.high) high_.tune(layer_.high * factor, .7f);
    if (layer_.band) band_.tune(layer_.band * factor, layer_.resonance);
  }
  float next(float value) {
    if (layer_.low) value = low_.low(value);
    if (layer_.high) value = high_.high(value);
    if (layer_.band) value = band_.band(value);
    return value;
  }

 private:
  const Layer& layer_;
  Filter low_, high_, band_;
};

void playWave(const Layer& layer, const Note& note, Random& random, std::vector<float>& samples) {
  Oscillator first, second, modulator;
  // Subtracting the wait makes the release start where the note ends, although the layer began
  // later.
  Envelope envelope(layer, note.length - layer.wait);
  Filters filters(layer);
  Throat throat;
  const std::string vowels = note.vowels.empty() ? "a" : note.vowels;
  // Each of the two waves moves by half of pair: .2 puts one .1 semitones down and the other .1
  // up.
  const float detune = std::exp2(layer.pair / 24);
  const size_t start = size_t((note.start + layer.wait) * sampleRate);
  float tremolo = 1;
  for (size_t done = 0; !envelope.over(); done += block) {
    const float time = float(done) / sampleRate;
    const float progress = std::min(1.f, time / std::max(note.length, .01f));
    const float glide = note.pitch + (note.endPitch - note.pitch) * progress;
    // After bendTime, about 2% of the bend is left, as exp(-4) is .018. The vibrato fades in over
    // the first sixth of a second.
    const float bend = layer.bend * std::exp(-4 * time / layer.bendTime) +
                       layer.vibrato * sine(time * layer.vibratoRate) * std::min(1.f, time * 6);
    const float hertz = (layer.hertz ? layer.hertz : hertzOf(glide) * layer.ratio) * std::exp2(bend / 12);
    const float step = std::min(hertz / sampleRate, .45f);
    const float depth = layer.fm * std::exp(-4 * time / layer.fmDecay) / (2 * pi);
    const float loud = 1 - layer.shake * (.5f + .5f * sine(time * layer.shakeRate));
    filters.tune(layer.follow * (glide - 60) / 12 + layer.sweep * std::exp(-4 * time / layer.sweepTime));
    if (layer.throat) throat.shape(vowels, progress, layer.throat);
    for (int i = 0; i < block; ++i) {
      const float modulation =
          layer.fm ? depth * modulator.next(Layer::Wave::sine, std::min(step * layer.fmRatio, .45f), 0, random) : 0;
      float value = first.next(layer.wave, step / detune, modulation, random);
      if (layer.pair) value = .7f * (value + second.next(layer.wave, step * detune, modulation, random));
      if (layer.drive) value = value * (1 + layer.drive) / (1 + layer.drive * std::abs(value));
      if (layer.throat) value = throat.next(value);
      // Follows loud gradually, since a new value arrives only with each block and a sudden step
      // would click.
      tremolo += .02f * (loud - tremolo);
      addAt(samples, start + done + i, filters.next(value) * envelope.next() * tremolo * layer.level * note.level);
    }
  }
}

// A plucked string: noise that repeats in a loop, and gets softer each time.
void playString(const Layer& layer, const Note& note, Random& random, std::vector<float>& samples) {
  const float hertz = hertzOf(note.pitch) * layer.ratio;
  // The averaging below delays by half a sample, so the loop and the allpass filter share the
  // remainder. At 440 hertz, period is 99.73: 99 samples in the loop, and .73 from the allpass
  // filter. Subtracting .1 keeps rest at .1 or more, and so the coefficient away from 1.
  const float period = sampleRate / hertz - .5f;
  const size_t length = size_t(period - .1f);
  const float rest = period - float(length), allpass = (1 - rest) / (1 + rest);
  // A pass through the loop takes one period, so 440 hertz with a decay of .5 makes 220 passes,
  // which together lose 60 dB.
  const float keep = std::pow(10.f, -3 / (hertz * layer.decay));
  std::vector<float> loop(length);
  Filter pick;
  pick.tune(layer.low ? layer.low * std::exp2(layer.follow * (note.pitch - 60) / 12) : 6000, .7f);
  for (float& value : loop) value = pick.low(random.next());
  const float mean = std::accumulate(loop.begin(), loop.end(), 0.f) / float(length);
  const size_t start = size_t((note.start + layer.wait) * sampleRate);
  const int ringing = int(layer.decay * sampleRate);
  float before = 0, in = 0, out = 0;
  for (int i = 0; i < ringing; ++i) {
    float& place = loop[size_t(i) % length];
    // A constant offset would survive the averaging and go round with the tone, so the first pass
    // removes it.
    if (size_t(i) < length) place -= mean;
    const float softer = keep * .5f * (place + before);
    before = place;
    out = allpass * (softer - out) + in;
    in = softer;
    addAt(samples, start + size_t(i),
          place * std::min(1.f, float(i) / (layer.attack * sampleRate)) * layer.level * note.level);
    place = out;
  }
}

}  // namespace

void Filter::tune(float hertz, float resonance) {
  // The clamp stays below half the sample rate, where the tangent would go to infinity. Tuning
  // keeps the filter's state, so it can happen while a note sounds.
  const float g = std::tan(pi * std::clamp(hertz, 10.f, sampleRate * .45f) / sampleRate);
  damping_ = 1 / resonance;
  a1_ = 1 / (1 + g * (g + damping_));
  a2_ = g * a1_;
  a3_ = g * a2_;
}

void play(const Voice& voice, const Note& note, Random& random, std::vector<float>& samples) {
  for (const Layer& layer : voice) {
    (layer.wave == Layer::Wave::string ? playString : playWave)(layer, note, random, samples);
  }
}

}  // namespace synth
