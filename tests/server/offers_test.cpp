// Limited-time offers: sold in their order, gifts only once, and refunds after a day.
#include <gtest/gtest.h>

#include "engine/format.h"

#include "game.h"

using wire::BT_;
using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

struct Offers : testing::Test {
  Game game{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content"};
  int receipts = 0;

  void SetUp() override {
    game.signIn("u1");
    game.change([](server::Account& account) {
      account[Number::grade] = 5;
      account[Number::crystal] = 5000;
    });
    game.now += dayMs;
    game.post(21);
  }
  bool buy(int product) {
    return game.post(10, formatText("3,{0}#{0}.{1}.{2:D32}", product, game.player, ++receipts)).starts_with("10,True");
  }
  bool ask(const std::string& data) { return game.ask(data).header.starts_with("13,True"); }
};

TEST_F(Offers, StartOnceAndLastSevenDays) {
  EXPECT_EQ(parseDate(game.text(Text::FreePackage)), game.now + 7 * dayMs);
  EXPECT_EQ(game.text(Text::orderPacakge), game.text(Text::firstPacakge) + "#13");
  const std::string end = game.text(Text::FreePackage);
  game.now += 8 * dayMs;
  game.post(21);
  EXPECT_EQ(game.text(Text::FreePackage), end) << "must start only once";
}

TEST_F(Offers, StepsAreSoldInOrder) {
  EXPECT_FALSE(buy(14));
  for (const int step : {13, 14, 15, 16}) EXPECT_TRUE(buy(step)) << step;
  EXPECT_FALSE(buy(16)) << "each must be sold only once";
}

TEST_F(Offers, SpendingUnlocksDays) {
  EXPECT_FALSE(buy(10));
  buy(1);
  EXPECT_TRUE(buy(10));
  EXPECT_FALSE(buy(11));
  buy(4);
  EXPECT_TRUE(buy(11));
}

TEST_F(Offers, RefundBoxIsRefundedOnceAfterADay) {
  const std::string box = "OpenChestBox,82,1,", refund = "getReturnPackage,0,,";
  EXPECT_FALSE(ask(refund));
  EXPECT_TRUE(ask(box));
  EXPECT_EQ(game.number(Number::crystal), 4700);
  EXPECT_FALSE(ask(box));
  game.now += dayMs - 1000;
  EXPECT_FALSE(ask(refund));
  game.now += 1000;
  EXPECT_TRUE(ask(refund));
  EXPECT_FALSE(ask(refund));
  EXPECT_EQ(game.number(Number::crystal), 5000);
  game.now += 7 * dayMs;
  EXPECT_FALSE(ask("OpenChestBox,83,1,")) << "must refuse after the sale";
}

TEST_F(Offers, ShoppingGiftsCountPerDayAndInTotal) {
  const auto claim = [&](const char* data) {
    const int64_t before = game.number(Number::crystal);
    game.ask(data);
    return game.number(Number::crystal) - before;
  };
  EXPECT_EQ(claim("getDailyChargeReward,1,,"), 20) << "the first gift must be free";
  EXPECT_EQ(claim("getDailyChargeReward,1,,"), 0);
  EXPECT_EQ(claim("getDailyChargeReward,4,,"), 0) << "must not pay a gift that isn't earned yet";
  buy(3);  // worth 50 points
  buy(3);
  EXPECT_EQ(claim("getDailyChargeReward,4,,"), 200);
  EXPECT_EQ(claim("getContinueChargeReward,1,,"), 200);
  game.now += dayMs;
  EXPECT_EQ(claim("getDailyChargeReward,3,,"), 0) << "yesterday's points must not count";
  EXPECT_EQ(claim("getDailyChargeReward,1,,"), 20);
  EXPECT_EQ(claim("getContinueChargeReward,1,,"), 0);
  const std::string letters = game.post(20);
  EXPECT_NE(letters.find("#-#2#150#UI_Charge_Title"), std::string::npos)
      << "must send the unclaimed gifts of 50 and 100: " << letters;
}

TEST_F(Offers, LimitedShopGivesOneGiftPerDay) {
  const int64_t diamonds = game.number(Number::crystal);
  for (int day = 1; day <= 2; ++day, game.now += dayMs) {
    EXPECT_TRUE(ask("buyRuradOrozStore,24,,"));
    EXPECT_FALSE(ask("buyRuradOrozStore,24,,"));
    EXPECT_FALSE(ask("buyRuradOrozStore,25,,")) << "must refuse a product that costs money";
    EXPECT_EQ(game.number(Number::crystal), diamonds + 20 * day);
  }
}

}  // namespace
