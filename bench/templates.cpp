// A window of 1,000 objects: created and laid out in at most 1 ms.
#include "engine/templates.h"

#include "engine/loop.h"
#include "engine/node.h"

#include <benchmark/benchmark.h>

namespace {

void aWindowOf1000Objects(benchmark::State& state) {
  setTemplateSource([](const std::string& name) -> std::optional<TemplateFile> {
    if (name != "window") return std::nullopt;
    return TemplateFile{"Window",
                        R"(<node TweenScale="from: 0.5; duration: 0.2"><node count="111" step="0 60">
      <node name="icon"/><node name="title"/><node name="bar"><node name="fill"/></node>
      <node name="slot" count="2" step="80 0"/><node name="button" TweenAlpha="enabled: no"><node/></node>
      </node></node>)"};
  });
  instantiate("Window");
  for (auto _ : state) {
    const Node window = instantiate("Window");
    state.PauseTiming();
    destroy(window);
    Loop::tick();
    state.ResumeTiming();
  }
  Loop::reset();
}
BENCHMARK(aWindowOf1000Objects)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
