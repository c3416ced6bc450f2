#include <gtest/gtest.h>

#include <fstream>
#include <future>
#include <sstream>

#include "core/sound_type.h"
#include "tools/synth/mix.h"
#include "tools/synth/play.h"

using namespace synth;

namespace {

std::string textOf(const std::filesystem::path& path) { return (std::stringstream() << std::ifstream(path).rdbuf()).str(); }

const Recipes& recipes() {
  static const Recipes all = [] {
    Recipes recipes;
    const std::filesystem::path folder = "content/sounds", voices = folder / "voices.txt";
    readRecipe(voices, textOf(voices), recipes);
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      if (file.path() != voices) readRecipe(file.path(), textOf(file.path()), recipes);
    }
    return recipes;
  }();
  return all;
}

float peak(std::span<const float> samples) {
  float peak = 0;
  for (float value : samples) peak = std::max(peak, std::abs(value));
  return peak;
}

// Describes what is wrong with the audio; empty if nothing is.
std::string faults(const Piece& piece, const Audio& audio) {
  const std::span<const float> samples = audio.samples;
  if (samples.size() < 1000) return "is too short";
  std::string faults;
  if (!(peak(samples) < .97f)) faults += " clips";
  const float wanted = piece.loudness + (piece.music ? musicLoudness : soundLoudness);
  if (const float off = loudness(piece, audio) - wanted; !(std::abs(off) < 2)) {
    faults += " is " + std::to_string(off) + " dB too loud";
  }
  double sum = 0;
  for (float value : samples) sum += value;
  if (std::abs(sum / double(samples.size())) > .005) faults += " isn't centred";
  if (piece.music) {
    float step = 0;  // the largest jump between two samples in the last millisecond
    for (size_t i = samples.size() - 90; i < samples.size(); ++i)
      step = std::max(step, std::abs(samples[i] - samples[i - 2]));
    if (std::abs(samples[0] - samples[samples.size() - 2]) > 2 * step + .003f) faults += " clicks where it begins again";
  } else {
    if (peak(samples.first(2)) > .02f || peak(samples.last(5)) > .005f) faults += " clicks";
    const size_t lead = size_t(piece.lead * sampleRate);
    if (lead && (samples.size() <= lead || peak(samples.subspan(lead, 2)) > .02f)) faults += " clicks at its lead";
  }
  return faults;
}

}  // namespace

TEST(Sounds, AreCleanAndEquallyLoud) {
  std::map<std::string, std::future<std::string>> found;
  for (const Piece& piece : recipes().pieces) {
    // All music is made in the same way, so one piece is enough.
    if (piece.music && piece.path != "BGM/BGM_Knight") continue;
    found[piece.path] = std::async(std::launch::async, [&] { return faults(piece, mix(piece)); });
  }
  for (auto& [path, faults] : found) EXPECT_EQ(faults.get(), "") << path;
}

TEST(Sounds, ExistForAllSoundTypes) {
  std::set<std::string> made;
  for (const Piece& piece : recipes().pieces) made.insert(piece.path.substr(piece.path.rfind('/') + 1));
  const std::set<std::string> silent = {"Buttion01",
                                        "Buttion02",
                                        "Buttion04",
                                        "SE_ItemEvolution",
                                        "SE_RewardItem",
                                        "Button13",
                                        "CollectionClick",
                                        "SE_GetRoyalPass",
                                        "BossSelect",
                                        "SE_HeroGhach",
                                        "Temp3",
                                        "BGM_Max",
                                        "SE_Max",
                                        "Voice_Dice_Start",
                                        "Voice_Awake_Siro",
                                        "Voice_SpecailSkill_Start"};
  const std::map<std::string, int> sounds = {
#define SOUND(name, number) {#name, number},
#include "core/sound_types.def"
#undef SOUND
  };
  for (const auto& [name, number] : sounds) {
    const bool awakened = number > 350 && number < 373;  // awakened dice share the voices of their original kinds
    if (number < 510 && !awakened && !silent.contains(name)) EXPECT_TRUE(made.contains(name)) << name;
  }
}

TEST(Recipe, ReadsNotesAndChords) {
  Recipes recipes;
  readRecipe("test", R"(
voice bell
  sine
sound SE/One step .5
  bell | C4 . D4+F4- ..A4,
sound SE/Two like SE/One up 12
music BGM/Three tempo 60
  low bell from C3
part A 2
  chords | Am | G7/B |
  low | r--- 1 2 3 4 ........ |
play A
)",
             recipes);
  const auto pitches = [&](size_t piece) {
    std::string text;
    for (const Note& note : recipes.pieces.at(piece).tracks.at(0).notes) {
      text += std::to_string(int(note.pitch)) + "@" + std::to_string(int(note.start * 4 + .2f)) + " ";
    }
    return text;
  };
  EXPECT_EQ(pitches(0), "60@0 62@4 65@4 69@12 ");
  EXPECT_EQ(pitches(1), "72@0 74@4 77@4 81@12 ");
  EXPECT_EQ(pitches(2), "57@0 48@4 52@5 57@6 60@7 59@16 50@20 53@21 55@22 59@23 ");
}

TEST(Recipe, ReportsErrorsWithLineNumbers) {
  const std::pair<const char*, const char*> cases[] = {
      {"voice a\n  sinus", "test, line 2: 'sinus' is not a wave"},
      {"voice a\n  sine decay", "test, line 2: 'decay' lacks a value"},
      {"voice a\n  sine\nsound S/A\n  b | C4", "test, line 4: there is no voice 'b'"},
      {"voice a\n  sine\nsound S/A\n  a | C4 H4", "test, line 4: 'H4' is not a note"},
      {"sound S/A like S/B", "test, line 1: there is no sound 'S/B' above"},
      {"music B/A tempo 90\npart A 1\n  chords | Xm\nplay A", "test, line 4: part A: 'Xm' is not a chord"},
  };
  for (const auto& [text, message] : cases) {
    Recipes recipes;
    try {
      readRecipe("test", text, recipes);
      ADD_FAILURE() << "accepted: " << text;
    } catch (const std::exception& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}
