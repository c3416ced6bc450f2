/*
 * Parses a recipe's text into voices and pieces, and stops at the first error with a message that
 * gives file and line. Reader groups the text into blocks, each a header at the margin with
 * indented lines below, then runs them in order. Blocks build on earlier ones: a voice comes
 * before the sounds and music that use it, music before its parts, and parts before play, which
 * places them in time and adds the finished piece. Settings are looked up in tables of member
 * pointers, which take applies.
 */
#include "recipe.h"

#include "mix.h"
#include "notation.h"
#include "play.h"

namespace synth {
namespace {

float number(const std::string& text) {
  // A value may also be a pitch name, as in "from C3". Otherwise the whole text must be a number:
  // from_chars stops at the first character it can't use, so "12x" fails, and so does "+3".
  if (auto pitch = pitchNamed(text)) return *pitch;
  float value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) throw std::runtime_error("'" + text + "' is not a number");
  return value;
}

// Settings are written "name value", or "name value value" if they have more than one value.
template <class T>
struct Setting {
  std::string_view name;
  std::vector<float T::*> values;
};

// The order of the fields is the order of the values in a recipe: "bend 12 .1" sets bend, then
// bendTime. Both must be given.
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

// The speed of a sound or a piece of music, and how its notes are written.
struct Tempo {
  float step = .1f;  // seconds
  float beats = 0;   // for music: beats per minute, with four steps each
  float bar = 16;    // for music: steps per bar
  float swing = 0;   // delay of every second step, in steps
  float up = 0;      // semitones to transpose by
};

struct Player {
  Track track;
  float from = 48;  // lowest pitch for the notes of chords
};

const Setting<Track> trackSettings[] = {
    {"level", {&Track::level}}, {"pan", {&Track::pan}}, {"room", {&Track::room}}, {"echo", {&Track::echo}}};
const Setting<Player> playerSettings[] = {{"from", {&Player::from}}};
// Here, room and echo are times for the whole piece; in trackSettings, the same words set how much
// of a track goes into each effect.
const Setting<Piece> pieceSettings[] = {
    {"loud", {&Piece::loudness}}, {"lead", {&Piece::lead}}, {"room", {&Piece::room}}, {"echo", {&Piece::echo}}};
const Setting<Tempo> tempoSettings[] = {{"step", {&Tempo::step}},
                                        {"tempo", {&Tempo::beats}},
                                        {"bar", {&Tempo::bar}},
                                        {"swing", {&Tempo::swing}},
                                        {"up", {&Tempo::up}}};

// Applies one setting and removes it from the words, if the table knows it.
template <class T, size_t N>
bool take(std::span<const std::string>& words, const Setting<T> (&table)[N], T& object) {
  // The words must not be empty. With "bend 12 .1 low 800", two values are read and three words
  // removed, so the caller's next round begins at "low". An unknown name leaves the words as they
  // were, so that the caller can try another table.
  for (const auto& [name, values] : table) {
    if (words[0] != name) continue;
    if (words.size() <= values.size()) throw std::runtime_error("'" + words[0] + "' lacks a value");
    for (size_t i = 0; i < values.size(); ++i) object.*values[i] = number(words[i + 1]);
    words = words.subspan(values.size() + 1);
    return true;
  }
  return false;
}

class Reader {
 public:
  explicit Reader(Recipes& recipes) : recipes_(recipes) {}

  void read(const std::string& text) {
    std::vector<Block> blocks;
    int number = 0;
    for (const std::string& whole : split(text, '\n')) {
      ++number;
      const size_t comment = whole.starts_with('#') ? 0 : whole.find(" #");  // F#4 isn't a comment
      const std::string line = whole.substr(0, comment);
      if (split(line).empty()) continue;
      if (line[0] != ' ') {
        blocks.push_back({number, split(line), {}});
      } else if (blocks.empty()) {
        throw std::runtime_error("line " + std::to_string(number) + ": indented, but nothing is above it");
      } else {
        blocks.back().lines.push_back({number, line});
      }
    }
    for (const Block& block : blocks) {
      // The methods move line_ on as they go through a block's lines, so that a message names the
      // line that failed and not just the header.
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
    std::map<std::string, std::string> notes = {};  // by track
  };
  struct Music {
    Piece piece;
    Tempo tempo;
    std::vector<std::pair<std::string, Player>> players;
    std::map<std::string, Part> parts;
  };

  void readBlock(const Block& block) {
    const std::string& kind = block.header[0];
    if (block.header.size() < 2) throw std::runtime_error("'" + kind + "' needs a name");
    if (kind == "voice") return readVoice(block);
    // Replaces earlier usual settings instead of adding to them. There is no name here, so the
    // settings start at the second word.
    if (kind == "usual") return void(defaults_.assign(block.header.begin() + 1, block.header.end()));
    if (kind == "sound") return readSound(block);
    if (kind == "music") return readMusic(block);
    if (kind == "part") return readPart(block);
    if (kind == "play") return playParts(block);
    throw std::runtime_error("'" + kind + "' is neither voice, usual, sound, music, part nor play");
  }

  void readVoice(const Block& block) {
    static const std::map<std::string, Layer::Wave> waves = {
        {"sine", Layer::Wave::sine},     {"triangle", Layer::Wave::triangle}, {"saw", Layer::Wave::saw},
        {"square", Layer::Wave::square}, {"noise", Layer::Wave::noise},       {"string", Layer::Wave::string}};
    // Tracks point at this object, so defining a voice again also changes it for pieces that were
    // read before.
    Voice& voice = recipes_.voices[block.header[1]];
    voice.clear();
    for (const auto& [number, text] : block.lines) {
      line_ = number;
      const Words words = split(text);
      const auto wave = waves.find(words[0]);
      if (wave == waves.end()) throw std::runtime_error("'" + words[0] + "' is not a wave");
      Layer layer{.wave = wave->second};
      for (std::span<const std::string> rest(words.begin() + 1, words.end()); !rest.empty();) {
        if (!take(rest, layerSettings, layer)) unknown(rest[0]);
      }
      voice.push_back(layer);
    }
    normalize(voice);
  }

  // Gives all voices the same loudness, so that only a track's level decides how loud it is.
  static void normalize(Voice& voice) {
    Random random(1);
    Audio note;
    play(voice, {.length = 1}, random, note.samples);
    // The target is -20 dB: a voice measured at -26 needs 6 dB more, a factor of about 2. Using
    // one factor for all layers keeps their balance.
    const float gain = std::pow(10.f, (-20 - loudness({}, note)) / 20);
    for (Layer& layer : voice) layer.level *= gain;
  }

  // "sound SE/SE_Coin step .07": each line has a voice, its settings, a | and its notes.
  void readSound(const Block& block) {
    Piece piece;
    Tempo tempo;
    std::vector<Numbered> lines;
    begin(block, piece, tempo, lines);
    sounds_[piece.path] = {block.line, block.header, lines};
    for (const auto& [number, text] : lines) {
      line_ = number;
      const size_t bar = text.find('|');
      if (bar == std::string::npos) throw std::runtime_error("no notes: they must follow a |");
      Player player = readPlayer(split(text.substr(0, bar)));
      Line line({.from = player.from, .up = tempo.up});
      line.read(text.substr(bar + 1));
      for (Note& note : line.notes()) {
        note.start *= tempo.step;
        note.length *= tempo.step;
      }
      player.track.notes = std::move(line.notes());
      piece.tracks.push_back(std::move(player.track));
    }
    recipes_.pieces.push_back(std::move(piece));
  }

  // Reads the header's settings. "like OTHER" first copies another sound's settings and lines. Any other sound starts with
  // the file's usual settings.
  void begin(const Block& block, Piece& piece, Tempo& tempo, std::vector<Numbered>& lines) {
    std::span<const std::string> rest(block.header.begin() + 2, block.header.end());
    if (rest.size() > 1 && rest[0] == "like") {
      const auto other = sounds_.find(rest[1]);
      if (other == sounds_.end()) throw std::runtime_error("there is no sound '" + rest[1] + "' above");
      begin(other->second, piece, tempo, lines);
      // Must replace what the call gathered, since stored lines already include inherited ones. If
      // B is like A and each has one line of its own, the call for B gathers three, and this
      // leaves the right two.
      lines = other->second.lines;
      rest = rest.subspan(2);
    } else {
      apply(defaults_, piece, tempo);
    }
    // The sound's own settings and path come after the inherited ones, and so override them.
    apply(rest, piece, tempo);
    piece.path = block.header[1];
    lines.insert(lines.end(), block.lines.begin(), block.lines.end());
  }

  static void apply(std::span<const std::string> settings, Piece& piece, Tempo& tempo) {
    while (!settings.empty()) {
      // The order of the && matters: once the first table has taken the last setting, nothing is
      // left, and the second must not look for a word.
      if (!take(settings, pieceSettings, piece) && !take(settings, tempoSettings, tempo)) unknown(settings[0]);
    }
  }

  // "music BGM/BGM_Lobby tempo 92": each line has a track's name, its voice and its settings.
  void readMusic(const Block& block) {
    music_ = {};
    std::vector<Numbered> lines;
    begin(block, music_.piece, music_.tempo, lines);
    music_.piece.music = true;
    if (music_.tempo.beats <= 0) throw std::runtime_error("music needs a tempo");
    // A beat has four steps, so a step lasts 60 / 4 / beats seconds: .163 at tempo 92. This
    // overrides any "step" setting.
    music_.tempo.step = 15 / music_.tempo.beats;
    for (const auto& [number, text] : lines) {
      line_ = number;
      const Words words = split(text);
      music_.players.emplace_back(words[0], readPlayer({words.begin() + 1, words.end()}));
    }
  }

  Player readPlayer(const Words& words) {
    if (words.empty()) throw std::runtime_error("name a voice");
    const auto voice = recipes_.voices.find(words[0]);
    if (voice == recipes_.voices.end()) throw std::runtime_error("there is no voice '" + words[0] + "'");
    Player player;
    // Points into the map. It stays valid while voices are added, since std::map doesn't move its
    // elements.
    player.track.voice = &voice->second;
    for (std::span<const std::string> rest(words.begin() + 1, words.end()); !rest.empty();) {
      if (!take(rest, trackSettings, player.track) && !take(rest, playerSettings, player)) unknown(rest[0]);
    }
    return player;
  }

  // "part B 8" has eight bars. "part B like A" copies A, and changes some of its tracks. A track that is too short repeats.
  void readPart(const Block& block) {
    const Words& header = block.header;
    if (header.size() < 3) throw std::runtime_error("the number of bars is missing");
    const bool like = header[2] == "like" && header.size() > 3;
    // With 16 steps per bar, 8 bars are 128 steps. A copy keeps the length of the part it comes
    // from.
    Part part = like ? findPart(header[3]) : Part{.steps = int(number(header[2]) * music_.tempo.bar)};
    std::set<std::string> begun;
    for (const auto& [number, text] : block.lines) {
      line_ = number;
      const std::string name = split(text)[0];
      const auto plays = [&](const auto& player) { return player.first == name; };
      if (name != "chords" && std::none_of(music_.players.begin(), music_.players.end(), plays))
        throw std::runtime_error("there is no track '" + name + "'");
      std::string& notes = part.notes[name];
      // A track's first line in this block discards the copied notes; further lines add to it, so
      // a long track can span several lines.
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

  // "play A A B": the piece consists of these parts.
  void playParts(const Block& block) {
    int start = 0;
    for (const std::string& name : std::span(block.header).subspan(1)) {
      try {
        // start counts steps: parts of 128, 128 and 64 begin at 0, 128 and 256, and the piece is
        // 320 steps long.
        start = playPart(findPart(name), start);
      } catch (const std::exception& error) {
        throw std::runtime_error("part " + name + ": " + error.what());
      }
    }
    Piece& piece = music_.piece;
    piece.length = float(start) * music_.tempo.step;
    for (auto& [name, player] : music_.players) piece.tracks.push_back(std::move(player.track));
    recipes_.pieces.push_back(std::move(piece));
  }

  int playPart(const Part& part, int start) {
    const auto chords = part.notes.find("chords");
    // Has one chord for each step, hence the check against the part's steps. Notation holds only a
    // span of it, so it must outlive the lines read below.
    std::vector<Chord> harmony;
    if (chords != part.notes.end()) harmony = chordsOf(chords->second, int(music_.tempo.bar));
    if (!harmony.empty() && int(harmony.size()) != part.steps) throw std::runtime_error("each bar needs chords");
    for (auto& [name, player] : music_.players) {
      const auto notes = part.notes.find(name);
      if (notes == part.notes.end() || split(notes->second).empty()) continue;
      Line line({.bar = music_.tempo.bar, .from = player.from, .up = music_.tempo.up, .chords = harmony});
      try {
        // A short track is read again until it fills the part: 16 steps are read four times for
        // 64. Text that adds no steps leaves the length at 0, which ends the loop after one round.
        do line.read(notes->second);
        while (line.length() > 0 && line.length() < float(part.steps));
      } catch (const std::exception& error) {
        throw std::runtime_error(name + ", " + error.what());
      }
      for (const Note& note : line.notes()) {
        // The last repeat may go past the end of the part. Notes that start there are dropped, but
        // one that starts inside may sound on into the next part.
        if (note.start < float(part.steps)) player.track.notes.push_back(humanized(note, float(start)));
      }
    }
    return start + part.steps;
  }

  // Converts a note to seconds. Varies it a little, as a musician would, and makes beats louder.
  Note humanized(Note note, float partStart) {
    // Both need the start in steps, before the next line turns it into seconds. Step 5 is late: in
    // a part that begins at step 128, a swing of .2 puts it at 133.2.
    const bool late = int(note.start) % 2 == 1, onBeat = std::fmod(note.start, 4.f) == 0;
    note.start = (partStart + note.start + (late ? music_.tempo.swing : 0)) * music_.tempo.step;
    // Gives a delay from 0 to 8 ms, never an advance, so a note at step 0 doesn't get a negative
    // time.
    note.start += .004f + .004f * variation_.next();
    note.length *= music_.tempo.step;
    note.level *= (onBeat ? 1 : .85f) * (1 + .1f * variation_.next());
    return note;
  }

  [[noreturn]] static void unknown(const std::string& word) {
    throw std::runtime_error("'" + word + "' is not a setting here");
  }

  Recipes& recipes_;
  Words defaults_;
  std::map<std::string, Block> sounds_;
  Music music_;
  // The fixed seed gives the same variations in each run. It runs on from note to note, so an
  // added note changes the variations of later ones.
  Random variation_{1};
  int line_ = 0;
};

}  // namespace

void readRecipe(const std::string& file, const std::string& text, Recipes& recipes) {
  try {
    // A new Reader for each file means that usual settings, sounds to copy and music don't carry
    // over; voices do, through recipes. After an error, recipes keeps what was already added.
    Reader(recipes).read(text);
  } catch (const std::exception& error) {
    throw std::runtime_error(file + ", " + error.what());
  }
}

}  // namespace synth
