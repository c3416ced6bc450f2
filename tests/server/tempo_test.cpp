#include "server/tempo.h"

#include <gtest/gtest.h>

TEST(Tempo, WhoIsAheadWaits) {
  int64_t now = 1'000'000;
  const std::function<int64_t()> steady = [&] { return now; };
  server::BattleClock clock(steady);
  clock.set(0);
  server::Tempo tempo(steady, clock);
  tempo.enter(0);
  const auto report = [&](double first, double second) {
    const std::pair waits(tempo.report(0, first, false, true), tempo.report(1, second, false, true));
    now += 500;
    return waits;
  };
  EXPECT_EQ(report(0, 0), std::pair(0., 0.));
  EXPECT_EQ(report(0.5, 0.5), std::pair(0., 0.));
  EXPECT_EQ(report(1, 0.25), std::pair(0., 0.));  // the second one has stood still
  EXPECT_EQ(report(1.5, 0.75), std::pair(0.75, 0.));
  EXPECT_EQ(report(1.5, 1.25), std::pair(0., 0.)) << "it is waiting already";
}
