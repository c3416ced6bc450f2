// The notation for notes in recipes.
#pragma once
#include "recipe.h"

namespace synth {

using Words = std::vector<std::string>;

Words split(const std::string& text, char separator = 0);  // at white space, or at each separator

std::optional<float> pitchNamed(std::string_view text);  // "C4", "F#3", "Bb5"

struct Chord {  // notes are numbers from 0 (C) to 11 (B)
  int bass = 0, fifth = 0;
  std::vector<int> notes;
};

std::vector<Chord> chordsOf(const std::string& text, int bar);  // reads "Am | F G |", and returns a chord for each step

struct Notation {
  float bar = 0;                       // steps per bar; 0 for sounds, which have no bars
  float from = 48;                     // lowest pitch for the notes of chords
  float up = 0;                        // semitones to transpose by
  std::span<const Chord> chords = {};  // one for each step
};

// Reads a line of notes. A word is a step: a note "C4", a chord "C4+E4", a glide "C4>G4", vowels "C4:oa", softer "C4," or
// louder "C4!". Each "-" holds it one step longer. Dots are rests, and "x" is a drum beat. If there are chords, 1 to 9 are
// the notes of the current one, from the track's lowest pitch upwards; r and R are its bass, and f its fifth.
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
