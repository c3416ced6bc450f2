// endurance coop|totalwar|randomtotalwar [--battles=12] [--kinds=1,2,3,4,5] [--level=1] [--critical=100]
// The computer plays battles that only end when a monster gets through. Prints the last wave and the time of each battle.
#include <iostream>

#include "arguments.h"
#include "engine/format.h"
#include "tests/modes_local/local_battles.h"

using ProcessButton::UI_STATE;

namespace {

// Limit handed to runUntil for a single battle, not for the whole run.
constexpr int maxSeconds = 2 * 60 * 60;

const std::map<std::string_view, UI_STATE> modes{{"coop", UI_STATE::battle_coop_ai},
                                                 {"totalwar", UI_STATE::battle_totalwar},
                                                 {"randomtotalwar", UI_STATE::battle_randomtotalwar}};

struct Options {
  // The zero value stands for "no battle named yet"; read rejects it, so play gets a real mode.
  UI_STATE mode{};
  int battles = 12;
  Fighter player{.critical = 100};
};

struct Outcome {
  int waves = 0, seconds = 0;
};

// Both sides fight with the same player settings. The field is closed and opened again, so that a
// battle doesn't continue in the one before.
Outcome play(LocalBattles& field, const Options& options, uint64_t seed) {
  field.me = field.you = options.player;
  field.close();
  field.open();
  // Seeded before ChangeUI starts the battle, so that its draws from visualRandom begin at the
  // same point for the same seed.
  visualRandom = Random(seed);
  ProcessButton::ChangeUI(options.mode);
  const auto battle = BattleMode::current;
  LocalBattles::runUntil([&] { return bool(battle->resultobj); }, maxSeconds);
  return {monstergenerate::instance->WaveCount, int(BattleManager::instance->TotalTime)};
}

// --kinds needs five numbers: with fewer, at() throws, and further ones are ignored. --level sets
// the same value for the whole of classes.
Options read(std::span<char*> words) {
  Options options;
  for (const auto& [name, value] : argumentsIn(words)) {
    // Modes are bare words without dashes. If several are given, the last one counts.
    if (const auto mode = modes.find(name); mode != modes.end()) options.mode = mode->second;
    else if (name == "--battles") options.battles = parseInt(value);
    else if (name == "--level") options.player.classes.fill(parseInt(value));
    else if (name == "--critical") options.player.critical = parseInt(value);
    else if (name == "--kinds")
      for (size_t i = 0; i < 5; ++i) options.player.dice[i] = parseInt(split(value, ',').at(i));
    else throw std::runtime_error("there is no option " + std::string(name));
  }
  if (options.mode == UI_STATE{}) throw std::runtime_error("name a battle: coop, totalwar or randomtotalwar");
  return options;
}

}  // namespace

int main(int count, char** words) try {
  const Options options = read({words + 1, words + count});
  logs::setSink([](logs::Level level, std::string_view text) {
    if (level == logs::Level::error) std::cerr << text << '\n';
  });
  LocalBattles field;
  std::vector<Outcome> all;
  // The battle's index is its seed, so --battles=20 repeats the seeds of a run with 12 and adds
  // eight more.
  for (int i = 0; i < options.battles; ++i) all.push_back(play(field, options, uint64_t(i)));
  // Sorted from the fewest waves to the most, so the middle lines show the typical result. Nothing
  // is printed until all battles are over.
  std::ranges::sort(all, {}, &Outcome::waves);
  for (const auto& [waves, seconds] : all)
    std::cout << "wave " << waves << " after " << seconds / 60 << ':' << std::setfill('0') << std::setw(2) << seconds % 60
              << '\n';
} catch (const std::exception& error) {
  std::cerr << "endurance: " << error.what() << '\n';
  return 1;
}
