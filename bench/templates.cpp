// Measures creating and laying out a window of 1,000 objects. Limit: 1 ms.
#include <benchmark/benchmark.h>

#include "core/plain_content.h"
#include "engine/grid.h"
#include "engine/loop.h"

namespace {

// Counts the node itself and, by recursion, its descendants; a node without children gives 1.
size_t count(Node node) {
  size_t all = 1;
  for (const Node child : node.children()) all += count(child);
  return all;
}

Node openQuests() {
  const Node window = instantiate("DiceQuest/DiceQuest");
  const Node grid = window.find("QuestScrollView/Grid");
  // 48 entries bring the window to about the size to be measured; the "objects" counter reports
  // the real number.
  for (int i = 0; i < 48; ++i) instantiate("DiceQuest/DiceQuest_Item", grid);
  grid.get<Grid>()->reposition();
  return window;
}

void openWindowOf1000Objects(benchmark::State& state) {
  PlainContent::open();
  state.counters["objects"] = double(count(openQuests()));
  // The window opened for counting must go before the timing starts.
  clear(root());
  for (auto _ : state) {
    const Node window = openQuests();
    // Taking the window down is not timed, only creating and laying it out.
    state.PauseTiming();
    destroy(window);
    Loop::tick();
    state.ResumeTiming();
  }
  Loop::reset();
}
BENCHMARK(openWindowOf1000Objects)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
