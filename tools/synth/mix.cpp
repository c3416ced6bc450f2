#include "mix.h"

#include "play.h"

namespace synth {
namespace {

using Samples = std::vector<float>;

float factor(float dB) { return std::pow(10.f, dB / 20); }

struct Stereo {
  Samples left, right;
  void grow(size_t length) {
    if (left.size() < length) left.resize(length), right.resize(length);
  }
};

// Eight delays that feed one another.
void addRoom(const Samples& in, float seconds, Stereo& out) {
  constexpr std::array<size_t, 8> lengths = {1031, 1327, 1523, 1871, 2089, 2333, 2741, 3079};
  std::array<Samples, 8> lines;
  std::array<float, 8> keep, dull{};
  for (size_t i = 0; i < 8; ++i) {
    lines[i].resize(lengths[i]);
    keep[i] = factor(-60 * float(lengths[i]) / (seconds * sampleRate));
  }
  const size_t length = in.size() + size_t(seconds * sampleRate);
  out.grow(length);
  std::array<size_t, 8> place{};
  for (size_t t = 0; t < length; ++t) {
    float sum = 0;
    for (size_t i = 0; i < 8; ++i) {
      dull[i] += .6f * (lines[i][place[i]] * keep[i] - dull[i]);
      sum += dull[i];
    }
    const float fresh = t < in.size() ? in[t] : 0;
    for (size_t i = 0; i < 8; ++i) {
      lines[i][place[i]] = fresh + dull[i] - sum / 4;
      if (++place[i] == lengths[i]) place[i] = 0;
    }
    out.left[t] += .35f * (dull[0] - dull[2] + dull[4] - dull[6]);
    out.right[t] += .35f * (dull[1] - dull[3] + dull[5] - dull[7]);
  }
}

// Echoes that swap sides and grow duller.
void addEcho(const Samples& in, float seconds, Stereo& out) {
  const size_t gap = size_t(seconds * sampleRate);
  Samples echo = in;
  for (int turn = 1; turn <= 5; ++turn) {
    float dull = 0;
    for (float& value : echo) value = dull += .5f * (.6f * value - dull);
    out.grow(in.size() + gap * size_t(turn));
    Samples& near = turn % 2 ? out.left : out.right;
    Samples& far = turn % 2 ? out.right : out.left;
    for (size_t i = 0; i < echo.size(); ++i) {
      near[i + gap * size_t(turn)] += echo[i];
      far[i + gap * size_t(turn)] += .4f * echo[i];
    }
  }
}

void removeRumble(Samples& samples, float hertz) {
  Filter filter;
  filter.tune(hertz, .7f);
  for (float& value : samples) value = filter.high(value);
}

// What rings on past the end of a loop belongs to its beginning.
void wrap(Samples& samples, size_t length) {
  for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
  samples.resize(length);
}

// Cuts what nobody hears any more off the end, and lets beginning and end start from nothing.
void trim(Samples& samples, float lead) {
  float peak = 0;
  for (float value : samples) peak = std::max(peak, std::abs(value));
  while (!samples.empty() && std::abs(samples.back()) < peak * .002f) samples.pop_back();
  const size_t in = 30, out = std::min(samples.size(), size_t(.012f * sampleRate));
  for (size_t i = 0; i < std::min(in, samples.size()); ++i) samples[i] *= float(i) / float(in);
  for (size_t i = 0; i < out; ++i) samples[samples.size() - 1 - i] *= float(i) / float(out);
  const size_t middle = size_t(lead * sampleRate), before = size_t(.006f * sampleRate);
  for (size_t i = 0; lead && i < before; ++i) {
    samples.at(middle - 1 - i) *= float(i) / float(before);
    if (i < in) samples.at(middle + i) *= float(i) / float(in);
  }
}

// Leaves all but the peaks as it is and bends those below full scale.
float bounded(float value) {
  constexpr float knee = .6f, top = .95f;
  const float size = std::abs(value);
  if (size <= knee) return value;
  const float over = (size - knee) / (top - knee);
  return std::copysign(knee + (top - knee) * over / std::sqrt(1 + over * over), value);
}

// One step of the weighting by which the ear hears high notes louder than low ones.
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
  const double k = std::tan(M_PI * 1681.97 / sampleRate), q = .70718, high = std::pow(10, 4. / 20),
               middle = std::pow(high, .49967);
  const double a0 = 1 + k / q + k * k;
  return {(high + middle * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - middle * k / q + k * k) / a0,
          2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

Weighting lowCut() {
  const double k = std::tan(M_PI * 38.135 / sampleRate), q = .50033, a0 = 1 + k / q + k * k;
  return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

}  // namespace

float loudness(const Audio& audio, bool music) {
  constexpr size_t slice = sampleRate / 20;
  const size_t length = audio.samples.size() / size_t(audio.channels);
  std::vector<double> power(length / slice + 4);
  for (int channel = 0; channel < audio.channels; ++channel) {
    Weighting shelf = headShelf(), cut = lowCut();
    for (size_t i = 0; i < length; ++i) {
      const double heard = cut.next(shelf.next(audio.samples[i * size_t(audio.channels) + size_t(channel)]));
      power[i / slice + 3] += heard * heard / slice;
    }
  }
  double loudest = 0, sum = 0;
  for (size_t i = 3; i < power.size(); ++i) {
    loudest = std::max(loudest, (power[i] + power[i - 1] + power[i - 2] + power[i - 3]) / 4);
    sum += power[i];
  }
  return float(-.691 + 10 * std::log10((music ? sum / double(power.size() - 3) : loudest) + 1e-12));
}

Audio mix(const Piece& piece) {
  Stereo out;
  Samples room, echo;
  const auto send = [](const Samples& from, float level, Samples& to) {
    if (to.size() < from.size()) to.resize(from.size());
    for (size_t i = 0; i < from.size(); ++i) to[i] += level * from[i];
  };
  for (size_t i = 0; i < piece.tracks.size(); ++i) {
    const Track& track = piece.tracks[i];
    Random random{uint32_t(i)};
    Samples samples;
    for (const Note& note : track.notes) play(*track.voice, note, random, samples);
    out.grow(samples.size());
    const float level = factor(track.level), angle = (track.pan + 1) * float(M_PI) / 4;
    send(samples, level * std::cos(angle), out.left);
    send(samples, level * std::sin(angle), out.right);
    if (track.room) send(samples, level * track.room, room);
    if (track.echo) send(samples, level * track.echo, echo);
  }
  if (!echo.empty()) {
    Stereo echoes;
    addEcho(echo, piece.echo, echoes);
    send(echoes.left, 1, out.left);
    send(echoes.right, 1, out.right);
    send(echoes.left, .2f, room);
  }
  if (!room.empty()) addRoom(room, piece.room, out);

  Audio audio;
  if (piece.music) {
    audio.channels = 2;
    for (Samples* side : {&out.left, &out.right}) {
      removeRumble(*side, 30);
      wrap(*side, size_t(std::lround(piece.length * sampleRate)));
    }
    for (size_t i = 0; i < out.left.size(); ++i)
      audio.samples.insert(audio.samples.end(), {out.left[i], out.right[i]});
  } else {
    for (size_t i = 0; i < out.left.size(); ++i) audio.samples.push_back(out.left[i] + out.right[i]);
    removeRumble(audio.samples, 60);
    trim(audio.samples, piece.lead);
  }
  const float wanted = piece.loudness + (piece.music ? musicLoudness : soundLoudness);
  for (int turn = 0; turn < 3; ++turn) {  // bounding the peaks takes a little away
    const float gain = factor(wanted - loudness(audio, piece.music));
    for (float& value : audio.samples) value = bounded(value * gain);
  }
  return audio;
}

}  // namespace synth
