// Products for real money: each receipt must be accepted once, and each product must give what it promises.
#include <gtest/gtest.h>

#include "engine/format.h"

#include "game.h"
#include "server/billing.h"

using wire::BT_;
using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

constexpr int payment = 10;

struct Billing : testing::Test {
  Game game{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content"};
  int receipts = 0;

  std::string receipt(int product) { return formatText("{0}.{1}.{2:D32}", product, game.player, ++receipts); }
  std::string pay(int product, const std::string& receipt) {
    return game.post(payment, formatText("3,{0}#{1}", product, receipt));
  }
  std::string buy(int product) { return pay(product, receipt(product)); }
};

TEST_F(Billing, ReceiptIsRedeemedOnce) {
  game.signIn("u1");
  const std::string paid = receipt(2);
  EXPECT_TRUE(pay(2, paid).starts_with("10,True," + paid));
  game.restart();
  game.signIn("u1");
  EXPECT_TRUE(pay(2, paid).starts_with("10,True," + paid))
      << "must give the same answer, which the game needs to delete the receipt";
  EXPECT_EQ(game.number(Number::crystal), 550);
  const std::string number(32, '1');
  for (const std::string& forged : {receipt(1), "2.u2." + number, "2.u12020-01-01 00:00:00." + number, std::string()})
    EXPECT_TRUE(pay(2, forged).starts_with("10,False," + forged))
        << "the answer must name the receipt, so that the game deletes it";
  game.standInShop = false;
  game.restart();
  game.signIn("u1");
  EXPECT_TRUE(buy(2).starts_with("10,False,2.u1.")) << "must refuse receipts without a shop, as anybody could forge them";
  EXPECT_EQ(game.number(Number::crystal), 550);
}

TEST_F(Billing, HidesPaidProductsWithoutShop) {
  server::Content content(game.content / "data");
  server::sellNothingForMoney(content);
  using namespace wire::columns;
  EXPECT_EQ(content.cell(billingTemplate_::id, 17), "");
  EXPECT_EQ(content.cell(billingTemplate_::id, 24), "24") << "must keep this product, which is free";
  EXPECT_EQ(content.cell(DailyCharge_::index, 1), "1");
  EXPECT_EQ(content.cell(DailyCharge_::index, 2), "");
  EXPECT_EQ(content.cell(vip_::Index, 1), "") << "must hide VIP levels, which need purchases";
}

TEST_F(Billing, RepeatedPaymentGetsSameAnswer) {
  game.signIn("u1");
  const std::string paid = receipt(7);
  game.once = "receipt";
  const std::string arrived = pay(7, paid);
  for (const char* other : {"1", "2", "3", "4", "5"}) {
    game.once = other;
    game.ask("ChangeDeckpage,2,,");
  }
  game.once = "receipt";
  EXPECT_EQ(pay(7, paid), arrived + "110,,$");
}

TEST_F(Billing, PurchasesAreLimitedAndRaiseVipLevel) {
  game.signIn("u1");
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(buy(27).starts_with("10,True")) << "must be sold twice a week";
  EXPECT_TRUE(game.post(payment, "3,27").starts_with("10,False"))
      << "a third purchase must be refused before the player pays";
  EXPECT_TRUE(game.post(payment, "3,28").starts_with("10,True,,28"));
  const std::string third = receipt(27);
  EXPECT_TRUE(pay(27, third).starts_with("10,False," + third));
  EXPECT_EQ(game.number(Number::crystal), 1200);
  EXPECT_EQ(game.number(Number::billingChargePoint), 100);
  EXPECT_EQ(game.number(Number::vip), 2);
  EXPECT_EQ(game.text(Text::totalPrice), "11000");
  EXPECT_NE(game.dice().find("46#"), std::string::npos) << "the first purchase must bring a gift";
  game.now += 7 * dayMs;
  EXPECT_TRUE(buy(27).starts_with("10,True"));
}

TEST_F(Billing, VipPlayersCanRefreshOffers) {
  game.signIn("u1");
  EXPECT_TRUE(game.ask("InitStore,1,,").header.starts_with("13,False"));
  buy(5);
  game.change([](server::Account& account) { account[Number::VipBenefit_DailyStoreRefrash] = 1; });
  const std::string before = game.text(Text::dailyStore), limited = game.text(Text::premiumStore);
  EXPECT_TRUE(game.ask("InitStore,1,,").header.starts_with("13,True"));
  EXPECT_NE(game.text(Text::dailyStore), before);
  EXPECT_EQ(game.number(Number::VipBenefit_DailyStoreRefrash), 0);
  buy(parseInt(server::item(limited, 1)));
  EXPECT_EQ(server::item(game.text(Text::premiumStore), 2), "1");
  const auto taken = [&] { return server::item(server::item(game.text(Text::dailyStore), 1), 1, '*'); };
  game.now += dayMs;
  EXPECT_EQ(record(game.ask("buyDailyStore,1,,"), BT_::SimpleTextMessage, "UI_Store_NewOffers"), "")
      << "must refuse, as the game still showed yesterday's offers";
  EXPECT_EQ(taken(), "0");
  EXPECT_TRUE(game.ask("buyDailyStore,1,,").header.starts_with("13,True"));
  EXPECT_EQ(taken(), "1");
}

TEST_F(Billing, BuffsApplyToNextVictory) {
  game.signIn("u1");
  game.set(Number::tutorialindex, 9);
  game.set(Number::BraveMark, 180);
  for (const char* buff : {"buySpecial,49,,", "buySpecial,50,,", "buySpecial,51,,"})
    EXPECT_TRUE(game.ask(buff).header.starts_with("13,True"));
  const auto win = [&] {
    game.ask("FindAI,1,,");
    game.now += minuteMs;
    game.ask("BattleReward,0#7,,Ember#420#1500#1*0&2*0&3*0&4*0&5*0&#ai1");
    return game.number(Number::BraveMark);
  };
  game.set(Number::BraveMarkBuff_M, 1);
  const int64_t first = win(), second = win(), third = win();
  EXPECT_EQ(second - first, 5);
  EXPECT_EQ(third - second, 5);
  EXPECT_EQ(first, 60 + 6) << "a banner must add its share";
  EXPECT_EQ(game.number(Number::FireEssence), 60);
  EXPECT_EQ(game.number(Number::WindEssence), 60);
}

TEST_F(Billing, PassesExtendAndPackagesAreComplete) {
  game.signIn("u1");
  for (int i = 0; i < 2; ++i) buy(31), buy(32);
  for (const Text end : {Text::premiumCoopTime, Text::SpecialIdleTime})
    EXPECT_EQ(parseDate(game.text(end)), game.now + 60 * dayMs);
  EXPECT_EQ(game.number(Number::premiumPlus), 2);
  game.now += 61 * dayMs;
  buy(39);
  EXPECT_EQ(game.number(Number::premiumPlus), 0) << "must end when the pass has expired";
  EXPECT_EQ(game.text(Text::everydaySummonPackageTime), formatDate(game.now - game.now % dayMs) + "#1");
  const int64_t diamonds = game.number(Number::crystal);
  buy(10);
  EXPECT_EQ(game.number(Number::crystal), diamonds + 300);
  EXPECT_NE(game.dice().find("29#"), std::string::npos);
  buy(40);
  EXPECT_EQ(game.number(Number::crystal), diamonds + 800) << "must include the diamonds beside all other goods";
  buy(33);
  EXPECT_EQ(game.number(Number::RoyalPassRewardCheck), 1);
}

TEST_F(Billing, IdleGoldStaysWhenPassEnds) {
  game.signIn("u1");
  game.change([&](server::Account& account) { account[Text::SpecialIdleTime] = formatDate(game.now + 6 * hourMs); });
  const auto gold = [&] { return parseLong(server::item(game.ask("GetCurrentIdleReward,,,").header, 4, ',')); };
  game.now += 6 * hourMs - minuteMs;
  const int64_t before = gold();
  game.now += 2 * minuteMs;
  EXPECT_GE(gold(), before);
  EXPECT_GT(before, 0);
}

TEST_F(Billing, MissionPacksPayOncePerDayOrGoal) {
  game.signIn("u1");
  const auto claim = [&](int mission, int product) {
    return game.ask(formatText("55,{0},{1},", mission, product)).header.starts_with("13,True");
  };
  constexpr int firstDay = 16, growth = 40, summons = 39;
  game.set(Number::missionWinCount, 150);
  EXPECT_FALSE(claim(firstDay, summons) || claim(1, growth)) << "must refuse before the pack is bought";
  buy(summons), buy(growth);
  EXPECT_TRUE(claim(firstDay, summons));
  EXPECT_FALSE(claim(firstDay, summons));
  EXPECT_FALSE(claim(firstDay + 1, summons)) << "must refuse the second day's reward on the first day";
  game.now += 5 * dayMs;
  EXPECT_TRUE(claim(firstDay + 1, summons));
  EXPECT_FALSE(claim(firstDay + 2, summons)) << "must pay only one day at a time";
  game.set(Number::missionWinCount, 150);
  const int64_t diamonds = game.number(Number::crystal);
  EXPECT_TRUE(claim(1, growth));
  EXPECT_FALSE(claim(1, growth));
  EXPECT_FALSE(claim(2, growth)) << "must refuse below 200 trophies";
  EXPECT_FALSE(claim(1, summons)) << "must refuse a goal of the other pack";
  EXPECT_EQ(game.number(Number::crystal), diamonds + 100);
  game.set(Number::missionWinCount, 250);
  game.now += 8 * 7 * dayMs;
  EXPECT_TRUE(claim(2, growth)) << "trophies of the previous season must count";
}

TEST_F(Billing, EachVipLevelHasGiftAndOffer) {
  game.signIn("u1");
  const auto ask = [&](const char* what) { return game.ask(what).header.starts_with("13,True"); };
  EXPECT_FALSE(ask("getVipFreeReward,1,,")) << "must refuse a player without VIP";
  game.set(Number::vip, 2);
  game.set(Number::crystal, 0);
  EXPECT_TRUE(ask("getVipFreeReward,2,,"));
  EXPECT_FALSE(ask("getVipFreeReward,2,,"));
  EXPECT_FALSE(ask("buyVipSaleRewward,2,,")) << "must refuse a player who can't pay";
  EXPECT_EQ(game.number(Number::crystal), 100);
  game.set(Number::crystal, 700);
  EXPECT_TRUE(ask("buyVipSaleRewward,2,,"));
  EXPECT_FALSE(ask("buyVipSaleRewward,2,,"));
  EXPECT_FALSE(ask("buyVipSaleRewward,3,,"));
  EXPECT_TRUE(ask("buyPremiumEmoticon,27,,")) << "must sell the pack of emoticons";
  EXPECT_FALSE(ask("buyPremiumEmoticon,27,,"));
  EXPECT_EQ(game.number(Number::crystal), 0) << "both purchases must be paid for";
}

TEST_F(Billing, SeasonEndBringsGift) {
  game.signIn("u1");
  EXPECT_TRUE(game.ask("GetRoyalPassSeasonData,,,").header.ends_with(",0")) << "must be the player's first season";
  EXPECT_TRUE(game.ask("GetRoyalPassSeasonReward,,,").header.starts_with("13,False"));
  game.change([](server::Account& account) { account[Text::UserSeasonData] = "9999"; });
  EXPECT_EQ(server::item(game.ask("GetRoyalPassSeasonData,,,").header, 3), "100");
  const int64_t diamonds = game.number(Number::crystal);
  EXPECT_TRUE(game.ask("GetRoyalPassSeasonReward,,,").header.starts_with("13,True"));
  EXPECT_TRUE(game.ask("GetRoyalPassSeasonReward,,,").header.starts_with("13,False"));
  EXPECT_EQ(game.number(Number::crystal), diamonds + 100);
}

}  // namespace
