// Measures reading data from a TCP connection: finding the frames, verifying them and extracting their texts.
#include <benchmark/benchmark.h>

#include "wire/envelope.h"
#include "wire/received_texts.h"

static void readTenThousandMessages(benchmark::State& state) {
  std::string stream;
  for (int i = 0; i < 10000; ++i) stream += wire::answerFrame("12.4*3,u1,1|20|1$3,u1,2|90|1$7,u1,1$");
  for (auto _ : state) {
    wire::FrameReader frames;
    wire::ReceivedTexts texts;
    size_t found = 0;
    for (size_t i = 0; i < stream.size(); i += 8192) {
      frames.add(std::string_view(stream).substr(i, 8192));
      while (const auto frame = frames.next()) found += texts.read(*frame).size();
    }
    if (found != 10000) state.SkipWithError("messages were lost");
  }
}
BENCHMARK(readTenThousandMessages)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
