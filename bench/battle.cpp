// Measures the busiest possible battle: 30 dice, 60 monsters, 150 projectiles and their effects. Limits:
//   a tick without drawing      0.5 ms, and no allocation if the tick creates nothing
//   a tick with its frame       12 ms
//   a whole battle, not drawn   at least 100 times faster than real time
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/weapons/missile.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "tests/modes_local/local_battles.h"

namespace {
thread_local int64_t allocations = 0;  // only the game's thread counts
}

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

constexpr int monstersPerSide = 30;
constexpr size_t maxProjectiles = 150;

size_t countProjectiles() {
  return size_t(std::ranges::count_if(missilemanager::instance->MissilePoolList(),
                                      [](Node shot) { return shot.get<Missile>()->isLife; }));
}

// The first wave with full boards and paths. No monster dies, and no more spawn.
struct FullBattle : LocalBattles {
  Ref<Battle_single> battle;

  FullBattle() {
    battle = beginEmpty();
    for (const bool isme : {true, false}) {
      const auto side = GetPlayerbyBattle(isme);
      for (int tile = 0; tile < board::tiles; ++tile) side->place(tile, {tile % 5 + 1, 1, 1, tile % 7 + 1}, false);
      for (int i = 0; i < monstersPerSide; ++i) {
        const Node monster =
            monstergenerate::instance->SpawnMonster(isme, i % 3 + 1, 1000 + i, int64_t(1e15), 0, int64_t(1e15));
        for (int ticks = 0; ticks < i * 30; ++ticks) monster.get<Monster>()->move();
        monster.get<Monster>()->kind.speed = 1;
      }
    }
    for (int i = 0; i < 120; ++i) tick();
  }

  // Runs one tick. Replaces projectiles that have hit, so that their number stays the same.
  void tick() {
    for (size_t i = countProjectiles(); i < maxProjectiles; ++i) {
      const bool isme = i % 2;
      const auto& die = GetPlayerbyBattle(isme)->tile_character[i % board::tiles];
      const auto& targets = monstergenerate::instance->targets(isme);
      if (targets.empty()) break;
      die->fireMissile(targets[i % targets.size()].node(), {.damage = 10, .skills = {10, 10, 10, 10}});
    }
    Loop::tick();
  }
};

void tickOfFullBattle(benchmark::State& state) {
  FullBattle full;
  const int64_t before = allocations;
  for (auto _ : state) full.tick();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(tickOfFullBattle)->Unit(benchmark::kMillisecond);

// The dice don't shoot and the projectiles never arrive, so everything moves but nothing is created.
void tickWithoutNewObjects(benchmark::State& state) {
  FullBattle full;
  for (const bool isme : {true, false})
    for (const auto& die : GetPlayerbyBattle(isme)->dice()) die->missiletiime = BattleManager::now() + int64_t(1e9);
  for (const bool isme : {true, false})
    for (const auto& monster : monstergenerate::instance->targets(isme)) {
      monster->buff_list.clear();
      monster->ComeBackSpawnPosition();
      monster->kind.speed = 60;
    }
  for (const Node shot : missilemanager::instance->MissilePoolList()) {
    const Vec2 aside = shot.get<Missile>()->vStartPosition = {0, 9};
    shot.placeWorld(aside);
    shot.get<Missile>()->missilespeed = 0;
  }
  monstergenerate::instance->iSpawnStackCount_me = monstergenerate::instance->iSpawnStackCount_you = 0;
  for (int i = 0; i < 300; ++i) Loop::tick();
  const int64_t before = allocations;
  for (auto _ : state) Loop::tick();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(tickWithoutNewObjects)->Unit(benchmark::kMillisecond)->Iterations(5000);  // later, monsters reach the castle

void draw() {
  Display::draw();
  uint32_t pixel;  // reading a pixel waits until the frame is drawn
  const SDL_Rect corner{0, 0, 1, 1};
  SDL_RenderReadPixels(SDL_GetRenderer(SDL_GetWindowFromID(1)), &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
}

void frameOfFullBattle(benchmark::State& state) {
  FullBattle full;
  for (int i = 0; i < 60; ++i) full.tick(), draw();  // loads the pictures first
  for (auto _ : state) full.tick(), draw();
}
BENCHMARK(frameOfFullBattle)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

void wholeBattle(benchmark::State& state) {
  double played = 0;
  uint64_t seed = 0;
  for (auto _ : state) {
    LocalBattles battles;
    battles.begin(BattleManager::battletype::single, ++seed);
    battles.runUntil([] { return bool(Battle_single::instance->resultobj); }, 3600);
    played += double(Clock::ticks()) / Clock::ticksPerSecond;
  }
  state.counters["times faster than real time"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
}
BENCHMARK(wholeBattle)->Unit(benchmark::kSecond);

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Display::open("battle", 720, 1280);
  benchmark::RunSpecifiedBenchmarks();
  Display::close();
}
