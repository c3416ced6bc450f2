/*
 * Reads the text notation for chords and notes. chordsOf turns chord names into one chord per
 * step, and a Line reads words from left to right, moving its position on in steps. Notes can be
 * named directly or by their place in the chord that sounds at that position, so the position must
 * be up to date before a note is read. Pitches count semitones, with C4 at 60, and text that can't
 * be understood throws an error that quotes it.
 */
#include "notation.h"

namespace synth {

// With a separator, empty words are kept: "a//b" gives three words, and empty text gives one.
// Without one (0), it splits at white space and drops empty words.
Words split(const std::string& text, char separator) {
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

std::optional<float> pitchNamed(std::string_view text) {
  // A letter's place in this string is its distance from C in semitones: D is at 2, F at 5 and B
  // at 11. The spaces stand for the black keys, so a space has to be refused below.
  const size_t letter = text.empty() ? std::string::npos : std::string_view("C D EF G A B").find(text[0]);
  if (letter == std::string::npos || text[0] == ' ') return {};
  text.remove_prefix(1);
  float pitch = float(letter);
  if (text.starts_with('#')) ++pitch, text.remove_prefix(1);
  if (text.starts_with('b')) --pitch, text.remove_prefix(1);
  // Exactly one digit must be left, the octave. F#4 gives 5 + 1 + 60 = 66.
  if (text.size() != 1 || !std::isdigit(static_cast<unsigned char>(text[0]))) return {};
  return pitch + 12 * float(text[0] - '0' + 1);
}

namespace {

// The lowest pitch of this note that isn't below `from`.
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
  // The octave is added only because pitchNamed requires one; % 12 removes it again below. In
  // "Bbm7/F" the root is Bb, the kind m7 and the bass F.
  const auto root = pitchNamed(parts[0].substr(0, length) + "4");
  // Without a slash, back() is the same part as the first, so the bass is the root.
  const auto bass = pitchNamed(parts.back().substr(0, parts.size() > 1 ? std::string::npos : length) + "4");
  // The min keeps substr from throwing its own error for an empty name, which then fails the check
  // below.
  const auto kind = kinds.find(parts[0].substr(std::min(length, parts[0].size())));
  if (!root || !bass || kind == kinds.end()) throw std::runtime_error("'" + name + "' is not a chord");
  Chord chord{.bass = int(*bass) % 12};
  for (int interval : kind->second) {
    chord.notes.push_back((int(*root) + interval) % 12);
    // Takes a diminished, perfect or augmented fifth, whichever the chord has.
    if (interval >= 6 && interval <= 8) chord.fifth = chord.notes.back();
  }
  return chord;
}

}  // namespace

std::vector<Chord> chordsOf(const std::string& text, int bar) {
  std::vector<Chord> steps;
  for (const std::string& names : split(text, '|')) {
    const Words words = split(names);
    // Shares the bar's steps among its chords: with 16 steps, two chords get 8 each, and three get
    // 6, 5 and 5. Text without a chord between two bar lines adds no steps.
    for (int i = 0; !words.empty() && i < bar; ++i)
      steps.push_back(chordNamed(words[size_t(i) * words.size() / size_t(bar)]));
  }
  return steps;
}

void Line::read(const std::string& text) {
  for (const std::string& word : split(text)) {
    // Each leading dot is a rest of one step. A word of nothing but dots only moves the position.
    const size_t rests = std::min(word.find_first_not_of('.'), word.size());
    position_ += float(rests);
    if (word == "|") {
      endBar();
    } else if (rests < word.size()) {
      readNotes(word.substr(rests));
    }
  }
}

void Line::endBar() {
  const float length = position_ - barStart_;
  barStart_ = position_;
  // An empty bar passes, so a line may start with "|", and a bar length of 0 turns the check off.
  // With 16 steps per bar, a second bar that ends at step 30 is reported as bar 2 with 14 steps.
  if (notation_.bar && length && length != notation_.bar) {
    throw std::runtime_error("bar " + std::to_string(int(std::ceil(position_ / notation_.bar))) + " has " +
                             std::to_string(int(length)) + " steps");
  }
}

// Takes the signs off from the end: dashes, then "!" and ",", then the vowels after ":". So
// "C4+E4:a!--" is two louder notes of three steps, both sung on "a".
void Line::readNotes(std::string word) {
  const size_t end = word.find_last_not_of('-') + 1;
  const float longer = float(word.size() - end);
  word.resize(end);
  if (word.empty()) {  // only extends the notes that are still sounding
    for (Note& note : notes_) {
      // Comparing floats exactly works because positions and lengths are sums of whole steps. All
      // notes of a chord end together, so all are extended; after a rest none match.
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
      throw std::runtime_error("'" + note.vowels + "' are not vowels");
    }
    word.resize(colon);
  }
  for (const std::string& one : split(word, '+')) {
    // Without ">", front and back are the same word, and the note ends on the pitch it starts
    // with.
    const Words ends = split(one, '>');
    note.pitch = pitch(ends.front()) + notation_.up;
    note.endPitch = pitch(ends.back()) + notation_.up;
    notes_.push_back(note);
  }
  // Moved only after the loop, so that all notes joined by "+" start together and look up the same
  // chord.
  position_ += note.length;
}

float Line::pitch(const std::string& name) const {
  if (name == "x") return 60;
  if (auto pitch = pitchNamed(name)) return *pitch;
  if (name.size() != 1 || notation_.chords.empty()) throw std::runtime_error("'" + name + "' is not a note");
  // The chords start again from the beginning when the line is longer than they are.
  const Chord& chord = notation_.chords[size_t(position_) % notation_.chords.size()];
  const float bass = above(chord.bass, notation_.from);
  if (name == "r") return bass;
  if (name == "R") return bass + 12;
  if (name == "f") return above(chord.fifth, bass);
  if (int left = name[0] - '0'; left >= 1 && left <= 9) {
    // Digit n is the nth chord note counted upwards from `from`: with 48 and C major, 1 to 4 give
    // 48, 52, 55 and 60. It starts one lower because the loop raises the pitch before it looks, so
    // `from` itself can count.
    float pitch = notation_.from - 1;
    while (left > 0) left -= int(std::count(chord.notes.begin(), chord.notes.end(), int(++pitch) % 12));
    return pitch;
  }
  throw std::runtime_error("'" + name + "' is not a note");
}

}  // namespace synth
