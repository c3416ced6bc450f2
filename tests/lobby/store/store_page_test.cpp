// The store page, controlled by taps, with a real local server.
#include "lobby/store/store_page.h"
#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/platform.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/chests/opening_summary.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/lobby.h"
#include "lobby/shell/shortage.h"
#include "lobby/store/package_contents.h"
#include "lobby/store/product.h"
#include "lobby/store/purchase.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "tests/lobby/collection/dice_page_player.h"
#include "ui/back_key.h"
#include "ui/message_box.h"

namespace {

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;
using server::Number, server::Text;

struct Store : DicePagePlayer {
  void enter(int tab, const std::function<void(server::Account&)>& prepareAccount) {
    open(prepareAccount);
    OnClickTopGoldAndDiaButton(tab);
    run(0.5f);
  }
  static Node goods(const char* grid, int place) {
    return lobbyPage(UI_STATE::store).find("Shelf/Scroll/Pack").find(grid).child(place);
  }
  static Node popup(const char* window) { return uiRoot().find("base").findOptional(std::string(window) + "(Clone)"); }
  // Buys a box and waits for the list of rewards.
  void openFirstBox() {
    preferences::set("StoreFxSkip" + FileManager::id, 1);
    tap(goods("ChestPackGrid", 0));
    tap(popup("DiceStoreBox").find("Buy"));
    ASSERT_TRUE(runUntil([] { return DiceChestOpenObj || DiceAllOpenObj; }));
    while (!DiceAllOpenObj) tap(DiceChestOpenObj.find("Background"));
  }
  static int64_t owned(ST_characterdata_int goods) { return playerinfo::Data_int[goods]; }
};

constexpr int beginner = 1, daily = 3, boxes = 4, diamonds = 5, goldShop = 7, vip = 8;

TEST_F(Store, HasFreeOffersAndSellsCards) {
  enter(daily, [](server::Account& account) {
    account[Number::money] = 1000;
    account[Text::dailyStore] = "2020-01-01 00:00:00#1*0*1*400*400#4*0*4*2*30";  // 400 free gold, and 30 cards for 300 gold
  });
  EXPECT_EQ(badge(RedDot::store), 1);
  tap(goods("SpecialPackGrid", 0));
  ASSERT_TRUE(runUntil([] { return gold() == 1400; }));
  EXPECT_EQ(badge(RedDot::store), 0);
  EXPECT_TRUE(goods("SpecialPackGrid", 0).shown("Cover"));
  tap(goods("SpecialPackGrid", 1));
  tap(popup("DiceStoreList").find("Buy"));
  ASSERT_TRUE(runUntil([] { return gold() == 1100; }));
  EXPECT_EQ(field(2, playerinfo::ST_Inventory_Dice::exp), "30");
}

TEST_F(Store, NewDayBringsNewOffers) {
  enter(daily, [](server::Account& account) {
    account[Text::dailyStore] = "2020-01-01 00:00:00#1*1*1*400*400";
    account[Text::GoldStoreData] = "0#3";
    account.notes["day"] = "0";
  });
  EXPECT_TRUE(goods("SpecialPackGrid", 5)) << "must offer six packs";
  EXPECT_EQ(badge(RedDot::store), 1);
  tap(lobbyPage(UI_STATE::store).find("Shelf/AllTap/TapGrid").child(6));
  EXPECT_EQ(goods("GoldPackGrid", 0).textOf("Limit"), "Daily 0/3");
}

TEST_F(Store, TheSecondBoxIsCheaper) {
  enter(boxes, [](server::Account& account) { account[Number::crystal] = 150; });
  const auto buy = [&] {
    tap(goods("ChestPackGrid", 0));
    tap(popup("DiceStoreBox").find("Buy"));
  };
  const auto price = [] { return goods("ChestPackGrid", 0).textOf("Price/Label"); };
  EXPECT_EQ(price(), "100");
  buy();
  ASSERT_TRUE(runUntil([&] { return owned(ST_characterdata_int::crystal) == 50 && price() == "80"; }));
  buy();
  ASSERT_TRUE(runUntil([] { return bool(notEnoughBtuObj); }));
  EXPECT_EQ(owned(ST_characterdata_int::crystal), 50);

  Clock::setDeviceDate(Clock::deviceDate());  // restarts the clock, which then follows the game's ticks
  playerinfo::Data_string[playerinfo::ST_characterdata_string::StoreSaleTime] =
      formatDate(GameManager::GetDatetimeNow() + 2000);
  tap(lobbyPage(UI_STATE::store).find("Shelf/AllTap/TapGrid").child(3));
  EXPECT_EQ(price(), "80");
  run(3);
  EXPECT_EQ(price(), "100") << "must cost the normal price after the sale";
}

TEST_F(Store, TheListOfRewardsUpdatesItsPrices) {
  enter(boxes, [](server::Account& account) {
    account[Number::crystal] = 100;
    account[Number::checkFirstBilling] = 1;
  });
  openFirstBox();
  const auto price = [] { return DiceAllOpenObj.textOf("Again/OneMoreBtn/Label"); };
  EXPECT_EQ(price(), "[FF0000]80");
  const auto sheet = std::exchange(shop::paymentSheet, nullptr);
  purchase(2);
  ASSERT_TRUE(runUntil([&] { return price() == "80"; }));
  shop::paymentSheet = sheet;
  EXPECT_TRUE(runUntil([] { return bool(popup("Purse")); })) << "the diamonds must fly to their counter at once";

  Clock::setDeviceDate(Clock::deviceDate());
  playerinfo::Data_string[playerinfo::ST_characterdata_string::StoreSaleTime] =
      formatDate(GameManager::GetDatetimeNow() + 2000);
  GameManager::ReceiveDataST("181,,$");
  EXPECT_TRUE(DiceAllOpenObj.shown("Again"));
  run(3);
  EXPECT_FALSE(DiceAllOpenObj.shown("Again")) << "must not offer another box after the sale";
  BackKeyManager::press();
  run(0.5f);
  EXPECT_FALSE(DiceAllOpenObj);
}

TEST_F(Store, NewDiceCountEvenIfTheNextBoxIsntBought) {
  enter(boxes, [](server::Account& account) { account[Number::crystal] = 500; });
  const int64_t before = playerinfo::combatPower();
  openFirstBox();
  tap(DiceAllOpenObj.find("Again/OneMoreBtn"));
  tap(popup("DiceStoreBox").find("BtnClose"));
  EXPECT_TRUE(runUntil([&] { return playerinfo::combatPower() > before; }));
}

TEST_F(Store, EachTabHasItsOwnTitleBackground) {
  enter(boxes, [](server::Account&) {});
  const Node head = lobbyPage(UI_STATE::store).find("Shelf/Head");
  EXPECT_EQ(head.textOf("StoreName"), "Boxes");
  std::set<std::string> backgrounds;
  for (const int tab : {starterPacks, limitedOffer, offersOfTheDay, boxes, diamondShop, premiumPage, market, buffShop}) {
    OnClickTopGoldAndDiaButton(tab);
    for (const Node background : head.find("StoreNameBg").children())
      if (background.shown()) backgrounds.insert(background.name());
  }
  EXPECT_EQ(backgrounds.size(), 8u);
}

TEST_F(Store, OpensThePageOfOdds) {
  enter(boxes, [](server::Account&) {});
  http::Request page;
  platform::browser = [&](const std::string& address) { page = http::get(address); };
  tap(lobbyPage(UI_STATE::store).find("Shelf/ChestNotice"));
  platform::browser = nullptr;
  ASSERT_TRUE(runUntil([&] { return page.ok(); }));
  for (const char* line : {"Gold box", "<td>Legendary<td>x1 (10%)", "<td>Cinder<td>"})
    EXPECT_NE(page.text().find(line), std::string::npos) << line;
}

TEST_F(Store, TheGoldShopHasDailyLimitsAndClassLimits) {
  enter(goldShop, [](server::Account& account) {
    account[Number::money] = 5000;
    account[Text::GoldStoreData] = "0#2";
  });
  tap(goods("GoldPackGrid", 0));
  tap(popup("DiceStoreList").find("Buy"));
  ASSERT_TRUE(runUntil([] { return owned(ST_characterdata_int::composeStone) == 10; }));
  EXPECT_EQ(gold(), 4000);
  for (const int place : {0, 1}) {  // one is sold out, one needs class 3
    EXPECT_TRUE(goods("GoldPackGrid", place).shown("Cover"));
    tap(goods("GoldPackGrid", place));
    EXPECT_FALSE(popup("DiceStoreList"));
  }
}

TEST_F(Store, SellsNothingForThingsAtTheHighestLevel) {
  enter(goldShop, [](server::Account& account) {
    account[Number::grade] = 3;
    account[Number::castleLv] = 50;
    account.dice.rows[0][server::Dice::diceClass] = "20";
    account[Text::dailyStore] = "2020-01-01 00:00:00#4*0*4*1*30#4*0*4*2*30";
  });
  EXPECT_TRUE(goods("GoldPackGrid", 2).shown("Cover"));
  EXPECT_FALSE(goods("GoldPackGrid", 3).shown("Cover")) << "must stay on sale, as the other castle can still be upgraded";
  OnClickTopGoldAndDiaButton(daily);
  EXPECT_TRUE(goods("SpecialPackGrid", 0).shown("Cover"));
  EXPECT_FALSE(goods("SpecialPackGrid", 1).shown("Cover"));
}

TEST_F(Store, MarksNewVipLevelUntilSeen) {
  enter(diamonds, [](server::Account& account) {
    account[Number::vip] = 1;
    account[Text::vipFreereward] = "0#1";
    account[Text::dailyStore] = "2020-01-01 00:00:00#1*1*1*400*400";
  });
  EXPECT_EQ(badge(RedDot::store), 1);
  OnClickTopGoldAndDiaButton(vip);
  EXPECT_EQ(badge(RedDot::store), 0);
}

TEST_F(Store, VipPageOpensAtPlayersLevel) {
  enter(vip, [](server::Account& account) { account[Number::vip] = 3; });
  const auto page = [] { return goods("VIPPackGrid", 0); };
  tap(page().find("Arrow/ArrowRight"));
  GameManager::ReceiveDataST("181,,$");
  EXPECT_EQ(page().textOf("Top/VipNumber"), "VIP 4") << "must stay at the selected level when the page is drawn again";
  OnClickTopGoldAndDiaButton(diamonds);
  OnClickTopGoldAndDiaButton(vip);
  EXPECT_EQ(page().textOf("Top/VipNumber"), "VIP 3");
}

struct Purchases : Store {
  Node window() { return popup("PackageDetailpopUp"); }
  void pay(const char* answer) {
    tap(window().find("Lower/BtnYes"));
    tap(popup("Payment").find(answer));
  }
};

TEST_F(Purchases, ArePaidForAndArriveOnce) {
  enter(beginner, [](server::Account&) {});
  EXPECT_EQ(goods("beginnerPackGrid", 0).textOf("Price/Label"), "$0.99");
  tap(goods("beginnerPackGrid", 0));
  for (const char* answer : {"BtnFail", "BtnClose"}) pay(answer);
  run(1);
  EXPECT_EQ(gold(), 0);
  tap(window().find("Lower/BtnYes"));
  popup("Payment").find("BtnPay").get<TouchArea>()->click();
  window().find("Lower/BtnYes").get<TouchArea>()->click();
  EXPECT_FALSE(popup("Payment")) << "must not sell again while a payment is pending";
  ASSERT_TRUE(runUntil([this] { return gold() == 5000 && !window(); }));
  EXPECT_TRUE(goods("beginnerPackGrid", 0).shown("Cover"));
  EXPECT_TRUE(shop::receipts(FileManager::perAccount("")).empty());
}

TEST_F(Purchases, HaveThePricesOfThePlayersCountry) {
  enter(diamonds, [](server::Account&) {});
  const std::string country = preferences::getText("deviceSelectedCountry");
  const Product pack{18};
  EXPECT_EQ(pack.price() + ", not " + pack.originalPrice(), "$9.99, not $17.98");
  preferences::set("deviceSelectedCountry", "KR");
  EXPECT_EQ(pack.price() + ", not " + pack.originalPrice(), "₩11,000, not ₩19,800");
  EXPECT_EQ(pack.discount(), 45);
  preferences::set("deviceSelectedCountry", country);
}

TEST_F(Purchases, ArriveLaterOrAreRefunded) {
  enter(diamonds, [](server::Account& account) { server::setItem(account[Text::binary_billing], 7, "1"); });
  const auto sheet = std::exchange(shop::paymentSheet, nullptr);
  const std::string elsewhere = FileManager::id + "2020-01-01 00:00:00";  // an account on another server
  for (const auto& [account, product] : {std::pair{FileManager::id, "2"}, {FileManager::id, "7"}, {elsewhere, "2"}})
    // The game is closed before the purchase arrives; the second product is sold out.
    shop::pay(account, {.id = product}, [](shop::Outcome) {});
  shop::paymentSheet = sheet;
  ChangeUI(UI_STATE::battle_single);
  run(0.5f);
  ChangeUI(UI_STATE::lobby);
  ShowPackageDetailpopUp(18);
  ASSERT_TRUE(runUntil([] { return owned(ST_characterdata_int::crystal) == 550 && popup("NoResourse"); }));
  EXPECT_TRUE(window()) << "must stay open, as the player is looking at another product";
  EXPECT_EQ(popup("NoResourse").textOf("NotEnough"), TextManager::GetString("UI_Payment_Refunded"));
  EXPECT_TRUE(shop::receipts(FileManager::id).empty());
  EXPECT_EQ(shop::receipts(elsewhere).size(), 1u);
}

}  // namespace
