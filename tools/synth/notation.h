// How recipes write notes down.
#pragma once
#include "recipe.h"

namespace synth {

using Words = std::vector<std::string>;

Words split(const std::string& text, char separator = 0);  // at blanks, or at each separator

std::optional<float> pitchNamed(std::string_view text);  // "C4", "F#3", "Bb5"

struct Chord {  // notes are numbered 0 to 11, from C on
  int bass = 0, fifth = 0;
  std::vector<int> notes;
};

std::vector<Chord> chordsOf(const std::string& text, int bar);  // "Am | F G |" as one chord for each step

struct Notation {
  float bar = 0;                       // steps; 0 for sounds, which have no bars
  float from = 48;                     // chords are counted upwards from this pitch
  float up = 0;                        // transposes
  std::span<const Chord> chords = {};  // one for each step
};

// Reads a line of notes. A word is a step: "C4", a chord "C4+E4", a glide "C4>G4", with vowels "C4:oa",
// softer "C4," or louder "C4!", held one step longer by each "-". Dots are rests, "x" is a drum's stroke.
// Where there are chords, 1 to 9 are their notes from the track's lowest on, r and R their bass, f their
// fifth.
class Line {
 public:
  explicit Line(Notation notation) : notation_(notation) {}

  void read(const std::string& text);
  float length() const { return position_; }
  std::vector<Note>& notes() { return notes_; }  // start and length in steps

 private:
  void endBar();
  void readNotes(std::string word);
  float pitch(const std::string& name) const;

  Notation notation_;
  std::vector<Note> notes_;
  float position_ = 0, barStart_ = 0;
};

}  // namespace synth
