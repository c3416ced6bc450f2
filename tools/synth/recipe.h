// What the recipe files describe: voices, and the sounds and music whose notes they play.
// Times are seconds, frequencies hertz, pitches semitones (middle C is 60), levels factors unless called dB.
#pragma once

namespace synth {

struct Layer {  // a voice sounds all its layers at once
  enum class Wave { sine, triangle, saw, square, noise, string };
  Wave wave = Wave::sine;
  float level = 1;
  float wait = 0;                            // begins so much later than the note
  float ratio = 1, hertz = 0;                // frequency: a multiple of the note's, or a fixed one
  float attack = .002f, decay = .3f;         // decay: until it is 60 dB softer
  float sustain = 0, release = .08f;         // a layer that sustains ends with its note, any other rings on
  float bend = 0, bendTime = .05f;           // begins so many semitones off and comes to pitch
  float vibrato = 0, vibratoRate = 5.5f;     // semitones
  float shake = 0, shakeRate = 12;           // how deep the level trembles
  float pair = 0;                            // two of them, so many semitones apart
  float fm = 0, fmRatio = 1, fmDecay = .3f;  // frequency modulation: depth, modulator's frequency ratio
  float low = 0, high = 0, band = 0;         // filters; 0 is none
  float resonance = .7f;
  float follow = 0;                  // how far the filters follow the note, 1 is fully
  float sweep = 0, sweepTime = .1f;  // the filters begin so many octaves off
  float drive = 0;                   // overdrive
  float throat = 0;                  // sings the note's vowels; 1 is a grown-up, 1.5 a small creature
};

using Voice = std::vector<Layer>;

struct Note {
  float start = 0, length = 0;
  float pitch = 60, endPitch = 60;  // glides from one to the other
  float level = 1;
  std::string vowels;
};

struct Track {
  const Voice* voice = nullptr;
  float level = 0;              // dB
  float pan = 0;                // -1 left, 1 right
  float room = .15f, echo = 0;  // how much of it goes there
  std::vector<Note> notes;
};

struct Piece {
  std::string path;    // "SE/SE_Coin"
  bool music = false;  // stereo, and its end runs into its beginning
  float length = 0;    // of music; a sound ends when it has died away
  float loudness = 0;  // dB above what its kind usually has
  float lead = 0;      // the game may start the sound here, past its wind-up
  float room = .8f;    // how long the room rings
  float echo = .3f;    // time between echoes
  std::vector<Track> tracks;
};

struct Recipes {
  std::map<std::string, Voice> voices;
  std::vector<Piece> pieces;
};

// Adds what a recipe says. `file` names it in errors. The voices it uses must be known by then.
void readRecipe(const std::string& file, const std::string& text, Recipes& recipes);

}  // namespace synth
