#include "recipe.h"

#include "mix.h"
#include "play.h"

namespace synth {
namespace {

using Words = std::vector<std::string>;

Words split(const std::string& text, char separator = 0) {
  Words words;
  std::string word;
  for (char c : text) {
    const bool ends = separator ? c == separator : std::isspace(static_cast<unsigned char>(c));
    if (!ends) word += c;
    if (ends && (separator || !word.empty())) words.push_back(std::exchange(word, ""));
  }
  if (separator || !word.empty()) words.push_back(word);
  return words;
}

// "C4", "F#3" or "Bb5" as a pitch; none for anything else.
std::optional<float> pitchNamed(std::string_view text) {
  const size_t letter = text.empty() ? std::string::npos : std::string_view("C D EF G A B").find(text[0]);
  if (letter == std::string::npos || text[0] == ' ') return {};
  text.remove_prefix(1);
  float pitch = float(letter);
  if (text.starts_with('#')) ++pitch, text.remove_prefix(1);
  if (text.starts_with('b')) --pitch, text.remove_prefix(1);
  if (text.size() != 1 || !std::isdigit(static_cast<unsigned char>(text[0]))) return {};
  return pitch + 12 * float(text[0] - '0' + 1);
}

float number(const std::string& text) {
  if (auto pitch = pitchNamed(text)) return *pitch;
  float value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error("'" + text + "' is no number");
  return value;
}

// Settings are written "name value" or, where two belong together, "name value value".
template <class T>
struct Setting {
  std::string_view name;
  std::vector<float T::*> values;
};

const Setting<Layer> layerSettings[] = {
    {"level", {&Layer::level}},
    {"wait", {&Layer::wait}},
    {"x", {&Layer::ratio}},
    {"at", {&Layer::hertz}},
    {"attack", {&Layer::attack}},
    {"decay", {&Layer::decay}},
    {"sustain", {&Layer::sustain}},
    {"release", {&Layer::release}},
    {"bend", {&Layer::bend, &Layer::bendTime}},
    {"vibrato", {&Layer::vibrato, &Layer::vibratoRate}},
    {"shake", {&Layer::shake, &Layer::shakeRate}},
    {"pair", {&Layer::pair}},
    {"fm", {&Layer::fm, &Layer::fmRatio, &Layer::fmDecay}},
    {"low", {&Layer::low}},
    {"high", {&Layer::high}},
    {"band", {&Layer::band}},
    {"resonance", {&Layer::resonance}},
    {"follow", {&Layer::follow}},
    {"sweep", {&Layer::sweep, &Layer::sweepTime}},
    {"drive", {&Layer::drive}},
    {"throat", {&Layer::throat}},
};

// How a sound or a piece of music writes its notes down.
struct Writing {
  float step = .1f;  // seconds
  float tempo = 0;   // of music: beats a minute, each of four steps
  float bar = 16;    // of music: steps
  float swing = 0;   // how much later every second step comes, in steps
  float up = 0;      // transposes
};

struct TrackPlan {
  std::string voice;
  Track track;
  float from = 48;  // chord notes are counted upwards from this pitch
};

const Setting<Track> trackSettings[] = {
    {"level", {&Track::level}}, {"pan", {&Track::pan}}, {"room", {&Track::room}}, {"echo", {&Track::echo}}};
const Setting<TrackPlan> planSettings[] = {{"from", {&TrackPlan::from}}};
const Setting<Piece> pieceSettings[] = {{"loud", {&Piece::loudness}},
                                        {"lead", {&Piece::lead}},
                                        {"room", {&Piece::room}},
                                        {"echo", {&Piece::echo}}};
const Setting<Writing> writingSettings[] = {{"step", {&Writing::step}},
                                            {"tempo", {&Writing::tempo}},
                                            {"bar", {&Writing::bar}},
                                            {"swing", {&Writing::swing}},
                                            {"up", {&Writing::up}}};

// Takes one setting off the words, if the table knows it.
template <class T, size_t N>
bool take(std::span<const std::string>& words, const Setting<T> (&table)[N], T& object) {
  for (const auto& [name, values] : table) {
    if (words[0] != name) continue;
    if (words.size() <= values.size()) throw std::runtime_error("'" + words[0] + "' lacks a value");
    for (size_t i = 0; i < values.size(); ++i) object.*values[i] = number(words[i + 1]);
    words = words.subspan(values.size() + 1);
    return true;
  }
  return false;
}

struct Chord {
  int root = 0, bass = 0;
  std::vector<int> notes;  // 0 to 11

  int fifth() const {
    for (int note : notes) {
      if (const int above = (note - root + 12) % 12; above >= 6 && above <= 8) return note;
    }
    return root;
  }
};

// The lowest such note from this pitch on.
float above(int note, float from) { return from + float((note - int(from) % 12 + 12) % 12); }

Chord chordNamed(const std::string& name) {
  static const std::map<std::string, std::vector<int>> kinds = {
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}},       {"maj7", {0, 4, 7, 11}},
      {"m7", {0, 3, 7, 10}},   {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}},       {"sus2", {0, 2, 7}},
      {"sus4", {0, 5, 7}},     {"7sus4", {0, 5, 7, 10}}, {"add9", {0, 2, 4, 7}},     {"madd9", {0, 2, 3, 7}},
      {"dim", {0, 3, 6}},      {"dim7", {0, 3, 6, 9}},   {"m7b5", {0, 3, 6, 10}},    {"aug", {0, 4, 8}},
      {"9", {0, 2, 4, 7, 10}}, {"m9", {0, 2, 3, 7, 10}}, {"maj9", {0, 2, 4, 7, 11}}, {"5", {0, 7}}};
  const Words parts = split(name, '/');
  const size_t length = parts[0].size() > 1 && (parts[0][1] == '#' || parts[0][1] == 'b') ? 2 : 1;
  const auto root = pitchNamed(parts[0].substr(0, length) + "4");
  const auto bass = pitchNamed(parts.back().substr(0, parts.size() > 1 ? std::string::npos : length) + "4");
  const auto kind = kinds.find(parts[0].substr(std::min(length, parts[0].size())));
  if (!root || !bass || kind == kinds.end()) throw std::runtime_error("'" + name + "' is no chord");
  Chord chord{int(*root) % 12, int(*bass) % 12, kind->second};
  for (int& note : chord.notes) note = (note + chord.root) % 12;
  return chord;
}

// "Am | F G |" as one chord for each step.
std::vector<Chord> chordsOf(const std::string& text, int bar) {
  std::vector<Chord> steps;
  for (const std::string& names : split(text, '|')) {
    const Words words = split(names);
    for (int i = 0; !words.empty() && i < bar; ++i)
      steps.push_back(chordNamed(words[size_t(i) * words.size() / size_t(bar)]));
  }
  return steps;
}

// Reads a line of notes. A word is a step: "C4", a chord "C4+E4", a glide "C4>G4", with vowels "C4:oa",
// softer "C4," or louder "C4!", held one step longer by each "-". Dots are rests, "x" is a drum's stroke.
// Where there are chords, 1 to 9 are their notes from the track's lowest on, r and R their bass, f their
// fifth.
class Line {
 public:
  Line(const TrackPlan& plan, const Writing& writing, std::span<const Chord> chords)
      : plan_(plan), writing_(writing), chords_(chords) {}

  void read(const std::string& text) {
    for (const std::string& word : split(text)) {
      const size_t rests = std::min(word.find_first_not_of('.'), word.size());
      position_ += float(rests);
      if (word == "|") {
        endBar();
      } else if (rests < word.size()) {
        readNotes(word.substr(rests));
      }
    }
  }
  float length() const { return position_; }
  std::vector<Note>& notes() { return notes_; }  // start and length in steps

 private:
  void endBar() {
    const float length = position_ - barStart_;
    barStart_ = position_;
    if (writing_.tempo && length && length != writing_.bar) {
      throw std::runtime_error("bar " + std::to_string(int(std::ceil(position_ / writing_.bar))) + " has " +
                               std::to_string(int(length)) + " steps");
    }
  }

  void readNotes(std::string word) {
    const size_t end = word.find_last_not_of('-') + 1;
    const float longer = float(word.size() - end);
    word.resize(end);
    if (word.empty()) {  // only holds what sounds already
      for (Note& note : notes_) {
        if (note.start + note.length == position_) note.length += longer;
      }
      position_ += longer;
      return;
    }
    Note note{.start = position_, .length = 1 + longer};
    if (word.back() == '!') note.level = 1.5f, word.pop_back();
    if (word.back() == ',') note.level = .55f, word.pop_back();
    if (const size_t colon = word.find(':'); colon != std::string::npos) {
      note.vowels = word.substr(colon + 1);
      if (note.vowels.empty() || note.vowels.find_first_not_of("aeiou") != std::string::npos) {
        throw std::runtime_error("'" + note.vowels + "' are no vowels");
      }
      word.resize(colon);
    }
    for (const std::string& one : split(word, '+')) {
      const Words ends = split(one, '>');
      note.pitch = pitch(ends.front()) + writing_.up;
      note.endPitch = pitch(ends.back()) + writing_.up;
      notes_.push_back(note);
    }
    position_ += note.length;
  }

  float pitch(const std::string& name) const {
    if (name == "x") return 60;
    if (auto pitch = pitchNamed(name)) return *pitch;
    if (name.size() != 1 || chords_.empty()) throw std::runtime_error("'" + name + "' is no note");
    const Chord& chord = chords_[std::min(size_t(position_), chords_.size() - 1)];
    const float bass = above(chord.bass, plan_.from);
    if (name == "r") return bass;
    if (name == "R") return bass + 12;
    if (name == "f") return above(chord.fifth(), bass);
    if (int left = name[0] - '0'; left >= 1 && left <= 9) {
      float pitch = plan_.from - 1;
      while (left > 0) left -= int(std::count(chord.notes.begin(), chord.notes.end(), int(++pitch) % 12));
      return pitch;
    }
    throw std::runtime_error("'" + name + "' is no note");
  }

  const TrackPlan& plan_;
  const Writing& writing_;
  std::span<const Chord> chords_;
  std::vector<Note> notes_;
  float position_ = 0, barStart_ = 0;
};

class Reader {
 public:
  explicit Reader(Recipes& recipes) : recipes_(recipes) {}

  void read(const std::string& text) {
    std::vector<Block> blocks;
    int number = 0;
    for (const std::string& whole : split(text, '\n')) {
      ++number;
      const size_t comment = whole.starts_with('#') ? 0 : whole.find(" #");  // F#4 is none
      const std::string line = whole.substr(0, comment);
      if (split(line).empty()) continue;
      if (line[0] != ' ') {
        blocks.push_back({number, split(line), {}});
      } else if (blocks.empty()) {
        throw std::runtime_error("line " + std::to_string(number) + ": belongs to nothing");
      } else {
        blocks.back().lines.push_back({number, line});
      }
    }
    for (const Block& block : blocks) {
      line_ = block.line;
      try {
        readBlock(block);
      } catch (const std::exception& error) {
        throw std::runtime_error("line " + std::to_string(line_) + ": " + error.what());
      }
    }
  }

 private:
  struct Numbered {
    int number;
    std::string text;
  };
  struct Block {
    int line;
    Words header;
    std::vector<Numbered> lines;
  };
  struct Part {
    int steps = 0;
    std::map<std::string, std::string> notes;  // of each track
  };
  struct Music {
    Piece piece;
    Writing writing;
    std::vector<std::pair<std::string, TrackPlan>> tracks;
    std::map<std::string, Part> parts;
  };

  void readBlock(const Block& block) {
    const std::string& kind = block.header[0];
    if (block.header.size() < 2) throw std::runtime_error("'" + kind + "' needs a name");
    if (kind == "voice") return readVoice(block);
    if (kind == "sound") return readSound(block);
    if (kind == "music") return readMusic(block);
    if (kind == "part") return readPart(block);
    if (kind == "play") return playParts(block);
    throw std::runtime_error("'" + kind + "' is neither voice, sound, music, part nor play");
  }

  void readVoice(const Block& block) {
    static const std::map<std::string, Layer::Wave> waves = {
        {"sine", Layer::Wave::sine},   {"triangle", Layer::Wave::triangle},
        {"saw", Layer::Wave::saw},     {"square", Layer::Wave::square},
        {"noise", Layer::Wave::noise}, {"string", Layer::Wave::string}};
    Voice& voice = recipes_.voices[block.header[1]];
    voice.clear();
    for (const auto& [number, text] : block.lines) {
      line_ = number;
      const Words words = split(text);
      const auto wave = waves.find(words[0]);
      if (wave == waves.end()) throw std::runtime_error("'" + words[0] + "' is no wave");
      Layer layer{.wave = wave->second};
      for (std::span<const std::string> rest(words.begin() + 1, words.end()); !rest.empty();) {
        if (!take(rest, layerSettings, layer)) unknown(rest[0]);
      }
      voice.push_back(layer);
    }
    makeEven(voice);
  }

  // Gives all voices the same loudness, so that a track's level says how far in front it stands.
  static void makeEven(Voice& voice) {
    Random random(1);
    Audio note;
    play(voice, {.length = 1}, random, note.samples);
    const float gain = std::pow(10.f, (-20 - loudness({}, note)) / 20);
    for (Layer& layer : voice) layer.level *= gain;
  }

  // "sound SE/SE_Coin step .07": each line is a voice, its settings and, after a bar line, its notes.
  void readSound(const Block& block) {
    Piece piece;
    Writing writing;
    std::vector<Numbered> lines;
    begin(block, piece, writing, lines);
    sounds_[piece.path] = {block.line, block.header, lines};
    for (const auto& [number, text] : lines) {
      line_ = number;
      const size_t bar = text.find('|');
      if (bar == std::string::npos) throw std::runtime_error("no notes: they stand behind a |");
      TrackPlan plan = readTrack(split(text.substr(0, bar)));
      Line line(plan, writing, {});
      line.read(text.substr(bar + 1));
      for (Note& note : line.notes()) {
        note.start *= writing.step;
        note.length *= writing.step;
      }
      plan.track.notes = std::move(line.notes());
      piece.tracks.push_back(std::move(plan.track));
    }
    recipes_.pieces.push_back(std::move(piece));
  }

  // The header's settings; "like OTHER" takes over another sound's settings and lines first.
  void begin(const Block& block, Piece& piece, Writing& writing, std::vector<Numbered>& lines) {
    std::span<const std::string> rest(block.header.begin() + 2, block.header.end());
    if (rest.size() > 1 && rest[0] == "like") {
      const auto other = sounds_.find(rest[1]);
      if (other == sounds_.end()) throw std::runtime_error("there is no sound '" + rest[1] + "' above");
      begin(other->second, piece, writing, lines);
      lines = other->second.lines;
      rest = rest.subspan(2);
    }
    piece.path = block.header[1];
    while (!rest.empty()) {
      if (!take(rest, pieceSettings, piece) && !take(rest, writingSettings, writing)) unknown(rest[0]);
    }
    lines.insert(lines.end(), block.lines.begin(), block.lines.end());
  }

  // "music BGM/BGM_Lobby tempo 92": each line is a track's name, its voice and settings.
  void readMusic(const Block& block) {
    music_ = {};
    std::vector<Numbered> lines;
    begin(block, music_.piece, music_.writing, lines);
    music_.piece.music = true;
    if (music_.writing.tempo <= 0) throw std::runtime_error("music needs a tempo");
    music_.writing.step = 15 / music_.writing.tempo;
    for (const auto& [number, text] : lines) {
      line_ = number;
      const Words words = split(text);
      music_.tracks.emplace_back(words[0], readTrack({words.begin() + 1, words.end()}));
    }
  }

  TrackPlan readTrack(const Words& words) {
    if (words.empty()) throw std::runtime_error("which voice?");
    const auto voice = recipes_.voices.find(words[0]);
    if (voice == recipes_.voices.end()) throw std::runtime_error("there is no voice '" + words[0] + "'");
    TrackPlan plan;
    plan.track.voice = &voice->second;
    for (std::span<const std::string> rest(words.begin() + 1, words.end()); !rest.empty();) {
      if (!take(rest, trackSettings, plan.track) && !take(rest, planSettings, plan)) unknown(rest[0]);
    }
    return plan;
  }

  // "part B 8" has eight bars; "part B like A" changes some tracks of A. A shorter track repeats.
  void readPart(const Block& block) {
    const Words& header = block.header;
    if (header.size() < 3) throw std::runtime_error("how many bars?");
    Part part;
    if (header[2] == "like") {
      part = findPart(header.at(3));
    } else {
      part.steps = int(number(header[2]) * music_.writing.bar);
    }
    std::set<std::string> begun;
    for (const auto& [number, text] : block.lines) {
      line_ = number;
      const std::string name = split(text)[0];
      const bool known =
          name == "chords" || std::any_of(music_.tracks.begin(), music_.tracks.end(),
                                          [&](const auto& track) { return track.first == name; });
      if (!known) throw std::runtime_error("there is no track '" + name + "'");
      std::string& notes = part.notes[name];
      if (begun.insert(name).second) notes.clear();
      for (char c : text.substr(text.find(name) + name.size())) notes += c == '|' ? " | " : std::string(1, c);
    }
    music_.parts[header[1]] = part;
  }

  const Part& findPart(const std::string& name) const {
    const auto part = music_.parts.find(name);
    if (part == music_.parts.end()) throw std::runtime_error("there is no part '" + name + "'");
    return part->second;
  }

  // "play A A B": the piece is these parts.
  void playParts(const Block& block) {
    int start = 0;
    for (const std::string& name : std::span(block.header).subspan(1)) {
      try {
        start = playPart(findPart(name), start);
      } catch (const std::exception& error) {
        throw std::runtime_error("part " + name + ": " + error.what());
      }
    }
    Piece& piece = music_.piece;
    piece.length = float(start) * music_.writing.step;
    for (auto& [name, plan] : music_.tracks) piece.tracks.push_back(std::move(plan.track));
    recipes_.pieces.push_back(std::move(piece));
  }

  int playPart(const Part& part, int start) {
    const auto chords = part.notes.find("chords");
    std::vector<Chord> harmony;
    if (chords != part.notes.end()) harmony = chordsOf(chords->second, int(music_.writing.bar));
    if (!harmony.empty() && int(harmony.size()) != part.steps)
      throw std::runtime_error("not each bar has its chords");
    for (auto& [name, plan] : music_.tracks) {
      const auto notes = part.notes.find(name);
      if (notes == part.notes.end() || split(notes->second).empty()) continue;
      Line line(plan, music_.writing, harmony);
      try {
        while (line.length() < float(part.steps)) line.read(notes->second);
      } catch (const std::exception& error) {
        throw std::runtime_error(name + ", " + error.what());
      }
      for (const Note& note : line.notes()) {
        if (note.start < float(part.steps)) plan.track.notes.push_back(performed(note, float(start)));
      }
    }
    return start + part.steps;
  }

  // In seconds, and as a player would: beats a little stronger, nothing quite alike.
  Note performed(Note note, float partStart) {
    const bool late = int(note.start) % 2 == 1, onBeat = std::fmod(note.start, 4.f) == 0;
    note.start = (partStart + note.start + (late ? music_.writing.swing : 0)) * music_.writing.step;
    note.start += .004f + .004f * hand_.next();
    note.length *= music_.writing.step;
    note.level *= (onBeat ? 1 : .85f) * (1 + .1f * hand_.next());
    return note;
  }

  [[noreturn]] static void unknown(const std::string& word) {
    throw std::runtime_error("'" + word + "' is no setting here");
  }

  Recipes& recipes_;
  std::map<std::string, Block> sounds_;
  Music music_;
  Random hand_{1};
  int line_ = 0;
};

}  // namespace

void readRecipe(const std::string& file, const std::string& text, Recipes& recipes) {
  try {
    Reader(recipes).read(text);
  } catch (const std::exception& error) {
    throw std::runtime_error(file + ", " + error.what());
  }
}

}  // namespace synth
