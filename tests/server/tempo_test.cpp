#include "server/tempo.h"

#include <gtest/gtest.h>

struct Tempo : testing::Test {
  int64_t now = 1'000'000;
  const std::function<int64_t()> steady = [this] { return now; };
  server::BattleClock clock{steady};
  server::Tempo tempo{steady, clock};

  void SetUp() override {
    clock.set(0);
    tempo.enterStage(0);
  }
};

TEST_F(Tempo, TheFasterGameWaits) {
  for (const int machine : {0, 1}) tempo.pingSent(machine), tempo.pongReceived(machine);
  const auto report = [&](double first, double second) {
    const std::pair waits(tempo.report(0, first, false, true), tempo.report(1, second, false, true));
    now += 500;
    return waits;
  };
  EXPECT_EQ(report(0, 0), std::pair(0., 0.));
  EXPECT_EQ(report(0.5, 0.5), std::pair(0., 0.));
  EXPECT_EQ(report(1, 0.25), std::pair(0., 0.));  // the second machine has paused
  EXPECT_EQ(report(1.5, 0.75), std::pair(0.75, 0.));
  EXPECT_EQ(report(1.5, 1.25), std::pair(0., 0.)) << "must not wait again while the first machine is already waiting";
}

// The second machine claims to be late, and later to be on time. The first one must not wait again and again.
TEST_F(Tempo, LimitsTheTotalWait) {
  for (const int machine : {0, 1}) tempo.pingSent(machine), tempo.pongReceived(machine);
  double honest = 0;
  for (double seconds = 0; seconds < 30; seconds += 0.5, now += 500, honest += 0.5) {
    honest -= tempo.report(0, honest, false, true);
    tempo.report(1, seconds < 15 ? -0.9 : seconds + 0.9, false, true);
    EXPECT_LT(clock.seconds() - honest, 3.6) << seconds;
  }
  EXPECT_LT(honest, 25) << "the honest machine must have waited for some time";
}

// After a network failure, the answers to all questions arrive together. The true delay is half a second.
TEST_F(Tempo, IgnoresRoundTripTimesAfterAnOutage) {
  tempo.pingSent(0), tempo.pongReceived(0);
  for (int i = 0; i < 2; ++i, now += 3000) tempo.pingSent(1);
  tempo.pingSent(1), tempo.pongReceived(1), tempo.pongReceived(1);
  now += 500;
  tempo.pongReceived(1);
  for (int i = 0; i < 3; ++i, now += 500) {
    const double seconds = clock.seconds();
    EXPECT_EQ(tempo.report(0, seconds, false, true) + tempo.report(1, seconds - 0.5, false, true), 0);
    EXPECT_EQ(clock.seconds(), seconds);
  }
}

// Reports from a distant machine arrive late, which must not count as being behind. Nor may it run ahead unnoticed.
TEST_F(Tempo, SubtractsTheRoundTripTime) {
  tempo.pingSent(0), tempo.pongReceived(0);
  tempo.pingSent(1);
  now += 300;
  tempo.pongReceived(1);
  for (int i = 0; i < 3; ++i, now += 500) {
    const double seconds = clock.seconds();
    EXPECT_EQ(tempo.report(0, seconds, false, true) + tempo.report(1, seconds - 0.3, false, true), 0);
    EXPECT_EQ(clock.seconds(), seconds);
  }
  const double seconds = clock.seconds();
  tempo.report(0, seconds, false, true);
  tempo.report(1, seconds - 0.1, false, true);
  EXPECT_NEAR(clock.seconds(), seconds + 0.2, 0.001)
      << "the clock must leave enough time for messages to reach the distant machine";
}
