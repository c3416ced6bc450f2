/*
 * Turns the notes of a piece into finished samples. perform plays each track in mono, then adds it
 * to the left and right sums and to the shared inputs of echo and reverb; the echo comes first
 * because it also feeds the reverb. mix then treats music and sounds differently: music stays
 * stereo and is folded into a loop of exact length, while a sound becomes mono, is brightened and
 * trimmed. Finally, the level is measured and corrected in turns, as softening the peaks changes
 * it.
 */
#include "mix.h"

#include <numeric>

#include "play.h"

namespace synth {
namespace {

using Samples = std::vector<float>;

// From decibels to a factor for samples: -20 dB gives 0.1, and 6 dB about 2.
float factor(float dB) { return std::pow(10.f, dB / 20); }

struct Stereo {
  Samples left, right;
};

// Lengthens `to` with silence where needed, so sounds of different lengths can be summed.
void add(const Samples& from, float level, Samples& to, size_t at = 0) {
  if (to.size() < from.size() + at) to.resize(from.size() + at);
  for (size_t i = 0; i < from.size(); ++i) to[i + at] += level * from[i];
}

// Reverb: eight delay lines that feed one another.
void addReverb(const Samples& in, float seconds, Stereo& out) {
  // Different primes, so the repeats of the lines seldom fall on the same sample.
  constexpr std::array<size_t, 8> lengths = {1031, 1327, 1523, 1871, 2089, 2333, 2741, 3079};
  std::array<Samples, 8> lines;
  std::array<float, 8> keep, damped{};
  for (size_t i = 0; i < 8; ++i) {
    lines[i].resize(lengths[i]);
    // Sets the loss per pass so that each line falls by 60 dB in `seconds`: one that is passed 30
    // times in that time loses 2 dB per pass. Longer lines are passed less often and lose more
    // each time.
    keep[i] = factor(-60 * float(lengths[i]) / (seconds * sampleRate));
  }
  const size_t length = in.size() + size_t(seconds * sampleRate);
  out.left.resize(std::max(length, out.left.size()));
  out.right.resize(out.left.size());
  std::array<size_t, 8> place{};
  for (size_t t = 0; t < length; ++t) {
    float sum = 0;
    for (size_t i = 0; i < 8; ++i) {
      // Moves only 60% of the way to the new value, which smooths the signal, so high notes die
      // away sooner.
      damped[i] += .6f * (lines[i][place[i]] * keep[i] - damped[i]);
      sum += damped[i];
    }
    const float fresh = t < in.size() ? in[t] : 0;
    for (size_t i = 0; i < 8; ++i) {
      // Subtracting a quarter of the sum of eight lines mixes them without changing their total
      // energy: a lone 1 becomes .75 in its own line and -.25 in the seven others, and the squares
      // still add up to 1. With another divisor the reverb could grow or fade too fast. The sum
      // must be complete before the first line is overwritten.
      lines[i][place[i]] = fresh + damped[i] - sum / 4;
      if (++place[i] == lengths[i]) place[i] = 0;
    }
    out.left[t] += .35f * (damped[0] - damped[2] + damped[4] - damped[6]);
    out.right[t] += .35f * (damped[1] - damped[3] + damped[5] - damped[7]);
  }
}

// Echoes that alternate between left and right, and lose their high notes.
void addEcho(Samples echo, float seconds, Stereo& out, Samples& room) {
  for (size_t turn = 1; turn <= 5; ++turn) {
    float damped = 0;
    for (float& value : echo) value = damped += .5f * (.6f * value - damped);
    const size_t at = turn * size_t(seconds * sampleRate);
    add(echo, turn % 2 ? 1 : .4f, out.left, at);
    add(echo, turn % 2 ? .4f : 1, out.right, at);
    add(echo, .2f, room, at);
  }
}

void removeRumble(Samples& samples, float hertz) {
  Filter filter;
  filter.tune(hertz, .7f);
  for (float& value : samples) value = filter.high(value);
}

// Starts at 1e-9 so that brighten doesn't divide by zero when there is silence.
float power(const Samples& samples) { return std::inner_product(samples.begin(), samples.end(), samples.begin(), 1e-9f); }

// A phone's speaker plays almost nothing below 500 Hz. So low sounds get more of their overtones.
void brighten(Samples& samples) {
  Samples high = samples;
  for (int turn = 0; turn < 2; ++turn) {  // forwards and backwards, so that the phase doesn't change
    removeRumble(high, 500);
    std::ranges::reverse(high);
  }
  const float low = std::max(0.f, power(samples) - power(high));
  // The weaker the high part is, the more of it is added: if the low part has 9 times its power,
  // the root is 3 and twice the high part is added. At equal power nothing is added, and the most
  // is three times.
  add(high, std::clamp(std::sqrt(low / power(high)), 1.f, 4.f) - 1, samples);
}

// Adds what still sounds after the end of a loop to its beginning.
void wrap(Samples& samples, size_t length) {
  // The modulo lets a tail longer than the loop go round several times: with a length of 100,
  // sample 250 is added to sample 50.
  for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
}

// The square makes the fade gentle at its quiet end: four samples fading in are multiplied by 0,
// 1/16, 1/4 and 9/16.
void fade(std::span<float> samples, bool in) {
  for (size_t i = 0; i < samples.size(); ++i) {
    const float part = float(in ? i : samples.size() - 1 - i) / float(samples.size());
    samples[i] *= part * part;
  }
}

// Cuts off the inaudible end. Fades the sound in and out, also at its lead, where the game may start it.
void trim(Samples& samples, float lead) {
  float peak = 0;
  for (float value : samples) peak = std::max(peak, std::abs(value));
  while (!samples.empty() && std::abs(samples.back()) < peak * .002f) samples.pop_back();
  constexpr size_t rise = sampleRate / 700, fall = sampleRate / 80;
  const size_t middle = size_t(lead * sampleRate);
  // The fades below need this many samples; the spans don't check their bounds.
  if (samples.size() < middle + rise + fall) throw std::runtime_error("the sound is too short");
  const std::span<float> all = samples;
  fade(all.first(rise), true);
  fade(all.last(fall), false);
  if (!middle) return;
  // The level reaches 0 just before the lead and rises from 0 after it, so that starting there
  // makes no click.
  fade(all.subspan(middle - fall, fall), false);
  fade(all.subspan(middle, rise), true);
}

// Reduces peaks so that they stay below full scale. Leaves everything else unchanged.
float softClip(float value) {
  constexpr float knee = .6f, top = .95f;
  const float size = std::abs(value);
  if (size <= knee) return value;
  const float over = (size - knee) / (top - knee);
  // The curve leaves the knee with slope 1, so there is no kink, and approaches .95 without
  // passing it. A value of 1.3 gives over = 2 and becomes about .91.
  return std::copysign(knee + (top - knee) * over / std::sqrt(1 + over * over), value);
}

// One filter of the loudness weighting: people hear high notes louder than low ones.
struct Weighting {
  double b0, b1, b2, a1, a2;
  double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
  double next(double x) {
    const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = std::exchange(x1, x);
    y2 = std::exchange(y1, y);
    return y;
  }
};

Weighting headShelf() {
  // The tangent makes up for the way a digital filter bends frequencies, so the corner stays in
  // place at any sample rate.
  const double k = std::tan(M_PI * 1681.97 / sampleRate), q = .70718, high = std::pow(10, 4. / 20),
               middle = std::pow(high, .49967);
  const double a0 = 1 + k / q + k * k;
  return {(high + middle * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - middle * k / q + k * k) / a0,
          2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

Weighting lowCut() {
  const double k = std::tan(M_PI * 38.135 / sampleRate), q = .50033, a0 = 1 + k / q + k * k;
  // The factors 1, -2, 1 cancel a constant offset completely.
  return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// Plays all tracks with their pan, echo and reverb.
Stereo perform(const Piece& piece) {
  Stereo out;
  Samples samples, room, echo;
  for (size_t i = 0; i < piece.tracks.size(); ++i) {
    const Track& track = piece.tracks[i];
    // Seeded with the track's index, so a piece sounds the same each time, and changing the notes
    // of one track doesn't alter the random values of another.
    Random random{uint32_t(i)};
    samples.clear();
    for (const Note& note : track.notes) play(*track.voice, note, random, samples);
    // Pan -1 to 1 becomes an angle from 0 to 90 degrees. In the middle both sides get .707, and
    // the squares of both factors add up to 1 for any pan.
    const float level = factor(track.level), angle = (track.pan + 1) * float(M_PI) / 4;
    add(samples, level * std::cos(angle), out.left);
    add(samples, level * std::sin(angle), out.right);
    if (track.room) add(samples, level * track.room, room);
    if (track.echo) add(samples, level * track.echo, echo);
  }
  if (!echo.empty()) addEcho(echo, piece.echo, out, room);
  if (!room.empty()) addReverb(room, piece.room, out);
  return out;
}

}  // namespace

float loudness(const Piece& piece, const Audio& audio) {
  constexpr size_t slice = sampleRate / 20;
  const size_t begin = size_t(piece.lead * sampleRate), end = audio.samples.size() / size_t(audio.channels);
  // Three empty slices in front let the first real one be averaged like the others, and one more
  // takes an incomplete slice at the end: 10.5 slices need 14 places. The min keeps the unsigned
  // difference from wrapping if the lead is longer than the sound.
  std::vector<double> power((end - std::min(begin, end)) / slice + 4);
  for (int channel = 0; channel < audio.channels; ++channel) {
    Weighting shelf = headShelf(), cut = lowCut();
    for (size_t i = begin; i < end; ++i) {
      const double heard = cut.next(shelf.next(audio.samples[i * size_t(audio.channels) + size_t(channel)]));
      power[(i - begin) / slice + 3] += heard * heard / slice;
    }
  }
  double loudest = 0, sum = 0;
  for (size_t i = 3; i < power.size(); ++i) {
    // Four slices of 50 ms form the window of a fifth of a second, which moves on by one slice at
    // a time.
    loudest = std::max(loudest, (power[i] + power[i - 1] + power[i - 2] + power[i - 3]) / 4);
    sum += power[i];
  }
  // 1e-12 keeps the logarithm finite: silence gives about -120.7 dB.
  return float(-.691 + 10 * std::log10((piece.music ? sum / double(power.size() - 3) : loudest) + 1e-12));
}

Audio mix(const Piece& piece) {
  Stereo out = perform(piece);
  Audio audio;
  if (piece.music) {
    audio.channels = 2;
    const size_t length = size_t(std::lround(piece.length * sampleRate));
    for (Samples* side : {&out.left, &out.right}) {
      removeRumble(*side, 30);
      wrap(*side, length);
    }
    audio.samples.resize(2 * length);
    // Even places take the left side and odd ones the right. wrap has given both sides exactly
    // `length` samples.
    for (size_t i = 0; i < 2 * length; ++i) audio.samples[i] = (i % 2 ? out.right : out.left)[i / 2];
  } else {
    audio.samples = std::move(out.left);
    add(out.right, 1, audio.samples);
    removeRumble(audio.samples, 90);
    brighten(audio.samples);
    trim(audio.samples, piece.lead);
  }
  const float wanted = piece.loudness + (piece.music ? musicLoudness : soundLoudness);
  for (int turn = 0; turn < 3; ++turn) {  // reducing the peaks makes it a little quieter
    // Measures again in each turn, so what the last clipping took away is added to the next gain.
    const float gain = factor(wanted - loudness(piece, audio));
    for (float& value : audio.samples) value = softClip(value * gain);
  }
  return audio;
}

}  // namespace synth
