// Measures how fast TCP messages reach the queue, and how long the game takes from the sign-in until the account is loaded.
#include <benchmark/benchmark.h>

#include <thread>

#include "core/plain_content.h"
#include "core/signed_in.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "server/server.h"
#include "ui/loaders.h"
#include "wire/envelope.h"

static void queueTenThousandMessages(benchmark::State& state) {
  std::string stream;
  // Each frame must become exactly one entry in the queue, which is what the size check below
  // counts.
  for (int i = 0; i < 10000; ++i) stream += wire::answerFrame("12.4*3,u1,1|20|1$3,u1,2|90|1$7,u1,1$");
  KzConnector connector(KzNetworkHelper::battle);
  for (auto _ : state) {
    // Pieces of 8,192 bytes cut through frames, as reads from a socket do, so the connector has to
    // join the halves. substr shortens the last piece by itself.
    for (size_t i = 0; i < stream.size(); i += 8192) connector.receive(std::string_view(stream).substr(i, 8192));
    if (GameManager::packetqueue->size() != 10000) state.SkipWithError("messages were lost");
    // Without this, the next pass would count the messages of this one too.
    GameManager::packetqueue->clear();
  }
}
BENCHMARK(queueTenThousandMessages)->Unit(benchmark::kMillisecond);

// Runs in real time, at 60 ticks per second like the game.
static void signInAndLoadAccount(benchmark::State& state) {
  const auto folder = std::filesystem::temp_directory_path() / "bench-start";
  files::setDataFolder(folder);
  PlainContent::open();
  server::Server server({.data = folder, .content = files::shippedFolder()});
  // Must be set before the sign-in starts, so that the game connects to the server in this
  // process.
  NetworkManager::koreaServer = server.url();
  for (auto _ : state) {
    state.PauseTiming();
    Loop::reset();
    // Forgets the ids of the previous pass, so that each pass signs in from the same state.
    preferences::remove("guest_id");
    FileManager::id.clear();
    ProcessButton::uiRoot();
    state.ResumeTiming();
    UIManager::instance->start(GameManager::Connect());
    // The deadline advances by a fixed 1/60 s instead of being counted from the end of a tick, so
    // a slow tick shortens the next wait and delays don't add up. The measured time therefore
    // moves in steps of about 16.7 ms.
    for (auto next = std::chrono::steady_clock::now(); !GameManager::isGameStarted; std::this_thread::sleep_until(next)) {
      Loop::tick();
      next += std::chrono::microseconds(16667);
    }
  }
  Loop::reset();
  std::filesystem::remove_all(folder);
}
BENCHMARK(signInAndLoadAccount)->Unit(benchmark::kMillisecond)->UseRealTime();

BENCHMARK_MAIN();
