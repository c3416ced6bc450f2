// Measures loading the tables, and reading cells and texts, which all screens and battles do all the time.
#include <benchmark/benchmark.h>

#include "core/game_data.h"
#include "core/text_manager.h"
#include "engine/files.h"
#include "server/content.h"

using namespace GameDataManager;

namespace {

const std::string& gameData() {
  static const server::Content content(files::shippedFolder() / "data");
  return content.gameData();
}

void loadGameData(benchmark::State& state) {
  // LoadGameData takes its text by value, so each pass also pays for a copy of the whole text.
  for (auto _ : state) LoadGameData(gameData());
  state.SetLabel(std::to_string(gameData().size() / 1024) + " KB");
}
BENCHMARK(loadGameData)->Unit(benchmark::kMillisecond);

void readCell(benchmark::State& state) {
  LoadGameData(gameData());
  int row = 0;
  // The row goes from 1 to 77, then to 0 and round again, so the reads don't repeat one cell; cell
  // throws for a row outside the table. DoNotOptimize keeps the compiler from dropping reads whose
  // result is not used.
  for (auto _ : state) benchmark::DoNotOptimize(cell(diceTemplate_::damage1, row = (row + 1) % 78));
}
BENCHMARK(readCell);

void readText(benchmark::State& state) {
  LoadGameData(gameData());
  TextManager::SelectLanguage("english");
  for (auto _ : state) benchmark::DoNotOptimize(TextManager::GetString("PB_TEXT_WILLYOUQUITGAME"));
}
BENCHMARK(readText);

}  // namespace

BENCHMARK_MAIN();
