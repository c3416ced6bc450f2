// The same seed and the same actions at the same ticks lead to the same battle, at any frame rate.
#include "tests/modes_local/local_battle_test.h"

namespace {

// Records the number of random draws and the dice on both boards, at the start of each wave and at the end.
struct Recorder : Component {
  static constexpr Order order = Order::rest;
  std::string recorded;
  int wave = 0;

  void update() override {
    const int now = Battle_single::instance->resultobj ? 1000 : monstergenerate::instance->WaveCount;
    if (now == wave) return;
    wave = now;
    recorded += "\nwave " + std::to_string(wave) + ":";
    for (const int count : BattleManager::instance->randCountList()) recorded += " " + std::to_string(count);
    for (const bool isme : {true, false})
      for (const auto& die : GetPlayerbyBattle(isme)->dice())
        recorded +=
            " " + std::to_string(die->tileindex) + "/" + std::to_string(die->id) + "*" + std::to_string(die->stargrade);
  }
};

struct Determinism : LocalBattleTest {
  std::string play(uint64_t seed, double frameTime, uint64_t visualSeed = 0) {
    close();
    open();
    begin(BattleManager::battletype::single, seed);
    visualRandom = Random(visualSeed);
    const auto recorder = create("witness").add<Recorder>();
    while (recorder->wave < 4) Loop::run(frameTime);
    return recorder->recorded;
  }
};

TEST_F(Determinism, FrameRateAndVisualRandomnessDontChangeABattle) {
  const std::array<int, 5> decks[] = {
      {1, 2, 3, 4, 5}, {7, 17, 33, 30, 47}, {64, 41, 44, 12, 23}, {1, 29, 36, 40, 43}, {3, 20, 22, 39, 35}};
  for (const auto& deck : decks) {
    me.dice = you.dice = deck;
    const std::string once = play(3, 1 / 60.0);
    EXPECT_GE(std::ranges::count(once, '\n'), 2);
    EXPECT_EQ(once, play(3, 1 / 30.0));
    EXPECT_EQ(once, play(3, 1 / 60.0, 99)) << "the rules must not draw from the random stream that is only for visuals";
    EXPECT_NE(once, play(4, 1 / 60.0));
  }
}

}  // namespace
