// Rewards for videos: once for each video, again after a pause, and limited for each day.
#include <gtest/gtest.h>

#include "engine/format.h"
#include "wire/videos.h"

#include "game.h"

using wire::VideoReward;
using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

struct Videos : testing::Test {
  Game game{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content"};

  void SetUp() override { game.signIn("u1"); }
  bool watch(VideoReward reward) { return game.post(19, formatText("{0},0", int(reward))).starts_with("19,True"); }
};

TEST_F(Videos, PayOncePerCooldown) {
  game.set(Number::coop_enter, 0);
  EXPECT_TRUE(watch(VideoReward::coopTicket));
  EXPECT_FALSE(watch(VideoReward::coopTicket));
  EXPECT_EQ(game.number(Number::coop_enter), 1);
  game.now += 30 * minuteMs;
  EXPECT_TRUE(watch(VideoReward::coopTicket));
  EXPECT_EQ(game.number(Number::coop_enter), 2);
}

TEST_F(Videos, BringNewOffers) {
  const std::string offers = game.text(Text::dailyStore), big = game.text(Text::premiumStore);
  game.now += 1000;
  EXPECT_TRUE(watch(VideoReward::offersOfTheDay));
  EXPECT_NE(game.text(Text::dailyStore), offers);
  EXPECT_EQ(game.text(Text::premiumStore), big);
  EXPECT_TRUE(watch(VideoReward::limitedOffer));
  EXPECT_NE(game.text(Text::premiumStore), big);
}

TEST_F(Videos, ThreeDefeatsAllowComfortBoxes) {
  EXPECT_FALSE(watch(VideoReward::comfortBox)) << "must refuse a player who hasn't lost yet";
  game.set(Number::PVP_LoseStreak, 3);
  for (int box = 1; box <= 4; ++box) {
    const int64_t gold = game.number(Number::money);
    EXPECT_EQ(watch(VideoReward::comfortBox), box <= 3);
    EXPECT_EQ(game.number(Number::money) > gold, box <= 3);
    game.now += hourMs;
  }
}

TEST_F(Videos, AreLimitedToTenPerDay) {
  int watched = 0;
  for (int i = 0; i < 11; ++i, game.now += 30 * minuteMs) watched += watch(VideoReward::coopTicket);
  EXPECT_EQ(watched, 10);
  game.now += dayMs;
  EXPECT_TRUE(watch(VideoReward::coopTicket));
}

TEST_F(Videos, DoubleDuelGoldForAnHour) {
  game.set(Number::tutorialindex, 20);
  const auto moreGold = [&] {
    game.ask("FindAI,1,,");
    game.now += 5 * minuteMs;
    return server::item(game.ask("BattleReward,1#7,,").header, 10, ',');
  };
  EXPECT_EQ(moreGold(), "0");
  EXPECT_TRUE(watch(VideoReward::burningTime));
  EXPECT_EQ(moreGold(), "60");
  game.now += hourMs;
  EXPECT_EQ(moreGold(), "0");
}

}  // namespace
