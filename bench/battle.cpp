// A battle at its fullest: 30 dice at work, 60 monsters, 150 projectiles and their effects.
//   its rules: at most 0.5 ms a tick, and no memory taken in a tick in which nothing is created
//   drawn as well: at most 12 ms a picture
//   a whole battle without a picture: at least 100 times faster than the clock
#include <SDL.h>
#include <benchmark/benchmark.h>

#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/weapons/missile.h"
#include "engine/clock.h"
#include "engine/display.h"
#include "tests/modes_local/local_battles.h"

namespace {
thread_local int64_t allocations = 0;  // of the thread that plays
}

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

constexpr int monstersASide = 30;
constexpr size_t projectiles = 150;

size_t flying() {
  return size_t(std::ranges::count_if(missilemanager::instance->MissilePoolList(),
                                      [](Node shot) { return shot.get<Missile>()->isLife; }));
}

// Wave one, with all boards, paths and skies full; nobody falls and nothing else comes.
struct FullBattle : LocalBattles {
  Ref<Battle_single> battle;

  FullBattle() {
    battle = beginEmpty();
    for (const bool isme : {true, false}) {
      const auto side = GetPlayerbyBattle(isme);
      for (int tile = 0; tile < board::tiles; ++tile) side->place(tile, {tile % 5 + 1, 1, 1, tile % 7 + 1}, false);
      for (int i = 0; i < monstersASide; ++i) {
        const Node monster =
            monstergenerate::instance->SpawnMonster(isme, i % 3 + 1, 1000 + i, int64_t(1e15), 0, int64_t(1e15));
        for (int ticks = 0; ticks < i * 30; ++ticks) monster.get<Monster>()->move();
        monster.get<Monster>()->kind.speed = 1;
      }
    }
    for (int i = 0; i < 120; ++i) tick();
  }

  // One tick, with the projectiles that have landed replaced.
  void tick() {
    for (size_t i = flying(); i < projectiles; ++i) {
      const bool isme = i % 2;
      const auto& die = GetPlayerbyBattle(isme)->tile_character[i % board::tiles];
      const auto& targets = monstergenerate::instance->targets(isme);
      if (targets.empty()) break;
      die->fireMissile(targets[i % targets.size()].node(), {.damage = 10, .skills = {10, 10, 10, 10}});
    }
    Loop::tick();
  }
};

void aTickOfAFullBattle(benchmark::State& state) {
  FullBattle full;
  const int64_t before = allocations;
  for (auto _ : state) full.tick();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(aTickOfAFullBattle)->Unit(benchmark::kMillisecond);

// The dice rest and the projectiles have far to go: everything moves, and nothing is created.
void aTickThatCreatesNothing(benchmark::State& state) {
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
BENCHMARK(aTickThatCreatesNothing)->Unit(benchmark::kMillisecond)->Iterations(5000);  // then monsters arrive

void draw() {
  Display::draw();
  uint32_t pixel;  // waits until it is done
  const SDL_Rect corner{0, 0, 1, 1};
  SDL_RenderReadPixels(SDL_GetRenderer(SDL_GetWindowFromID(1)), &corner, SDL_PIXELFORMAT_ARGB8888, &pixel, 4);
}

void aPictureOfAFullBattle(benchmark::State& state) {
  FullBattle full;
  for (int i = 0; i < 60; ++i) full.tick(), draw();  // what is seen for the first time is unpacked
  for (auto _ : state) full.tick(), draw();
}
BENCHMARK(aPictureOfAFullBattle)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

void aWholeBattle(benchmark::State& state) {
  double played = 0;
  uint64_t seed = 0;
  for (auto _ : state) {
    LocalBattles battles;
    battles.begin(BattleManager::battletype::single, ++seed);
    battles.runUntil([] { return bool(Battle_single::instance->resultobj); }, 3600);
    played += double(Clock::ticks()) / Clock::ticksPerSecond;
  }
  state.counters["times faster than the clock"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
}
BENCHMARK(aWholeBattle)->Unit(benchmark::kSecond);

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Display::open("battle", 720, 1280);
  benchmark::RunSpecifiedBenchmarks();
  Display::close();
}
