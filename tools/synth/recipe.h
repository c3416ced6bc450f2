// The contents of recipe files: voices, and the sounds and music that use them. Times are in seconds, frequencies in hertz,
// and pitches in semitones (middle C is 60). Levels are factors, unless marked as dB.
#pragma once

namespace synth {

struct Layer {  // a voice plays all its layers at once
  enum class Wave { sine, triangle, saw, square, noise, string };
  Wave wave = Wave::sine;
  float level = 1;
  float wait = 0;                            // starts this much later than the note
  float ratio = 1, hertz = 0;                // frequency: a multiple of the note's, or a fixed one
  float attack = .002f, decay = .3f;         // decay: time until it is 60 dB quieter
  float sustain = 0, release = .08f;         // with sustain, the layer ends with its note; otherwise it rings on
  float bend = 0, bendTime = .05f;           // starts this many semitones off, and glides to the pitch
  float vibrato = 0, vibratoRate = 5.5f;     // semitones
  float shake = 0, shakeRate = 12;           // how much the level goes up and down
  float pair = 0;                            // plays two waves, this many semitones apart
  float fm = 0, fmRatio = 1, fmDecay = .3f;  // frequency modulation: depth, modulator's frequency ratio
  float low = 0, high = 0, band = 0;         // filters; 0 is none
  float resonance = .7f;
  float follow = 0;                  // how much the filters follow the note's pitch; 1: fully
  float sweep = 0, sweepTime = .1f;  // the filters start this many octaves off
  float drive = 0;                   // overdrive
  float throat = 0;                  // sings the note's vowels; 1: an adult, 1.5: a small creature
};

using Voice = std::vector<Layer>;

struct Note {
  float start = 0, length = 0;
  float pitch = 60, endPitch = 60;  // glides from the first to the second
  float level = 1;
  std::string vowels;
};

struct Track {
  const Voice* voice = nullptr;
  float level = 0;              // dB
  float pan = 0;                // -1 left, 1 right
  float room = .15f, echo = 0;  // how much goes into the reverb and the echo
  std::vector<Note> notes;
};

struct Piece {
  std::string path;    // "SE/SE_Coin"
  bool music = false;  // stereo, and plays in a loop
  float length = 0;    // of music; a sound ends when it has faded away
  float loudness = 0;  // dB above the usual loudness of music or sounds
  float lead = 0;      // the game may start the sound here, to skip its beginning
  float room = .8f;    // how long the reverb lasts
  float echo = .3f;    // time between echoes
  std::vector<Track> tracks;
};

struct Recipes {
  std::map<std::string, Voice> voices;
  std::vector<Piece> pieces;
};

// Adds a recipe's voices, sounds and music. `file` is its name for error messages. All voices that it uses must already be
// known.
void readRecipe(const std::string& file, const std::string& text, Recipes& recipes);

}  // namespace synth
