// Offers in the lobby, controlled by taps, with a real local server.
#include "engine/date.h"
#include "engine/preferences.h"
#include "lobby/offers/daily_popups.h"
#include "lobby/progression/daily_quest.h"
#include "lobby/shell/lobby.h"
#include "net/server_clock.h"
#include "tests/lobby/collection/dice_page_player.h"

namespace {

using namespace ProcessButton;
using server::Number, server::Text;

struct Offers : DicePagePlayer {
  void enter() {
    const DateParts today = dateParts(Clock::realDate());
    serverClockOffset =
        dateFrom({.year = today.year, .month = today.month + 1}) - Clock::realDate();  // each month starts with offers
    open([](server::Account& account) {
      account[Number::grade] = 5;
      account[Number::tutorialindex] = 20;
      account[Number::crystal] = 5000;
      account.notes["day"] = "0";  // makes the server start a new day with new offers
      account.notes["firstSeason"] = "0";
    });
  }
  static Node window(const char* name) { return uiRoot().find("base").findOptional(std::string(name) + "(Clone)"); }
  static Node button(const char* name) {
    for (const char* edge : {"grid", "grid2"})
      if (const Node found =
              lobbyPage(UI_STATE::lobby).find("LobbyMenu/TopButton").find(edge).find("List").findOptional(name))
        return found;
    return {};
  }
  // Opens an offer by its button, without the pop-ups that open by themselves.
  void openFrom(const char* name) {
    enter();
    for (const char* popup : {"DailyPopup", "FreePackage", "PeriodPopup"})
      preferences::set(popup + FileManager::id, formatDate(GameManager::GetDatetimeNow()));
    ChangeUI(UI_STATE::lobby);
    run(1.5f);
    button(name).get<TouchArea>()->click();
    run(0.5f);
  }
  void pay() {
    tap(window("Payment").find("BtnPay"));
    run(1);
  }
  static int64_t diamonds() { return playerinfo::Data_int[playerinfo::ST_characterdata_int::crystal]; }
};

TEST_F(Offers, OpenOneByOneAndOnlyOnceADay) {
  enter();
  const auto popups = [] {
    std::string open;
    for (const char* name : {"PackagePopUp", "FreePackagePopUp", "PeriodPackagePopUp"})
      if (window(name)) open += name;
    return open;
  };
  ChangeUI(UI_STATE::lobby);
  run(3);
  EXPECT_EQ(popups(), "") << "beginners must not see offers when they sign in";
  GameManager::leaveAccount();
  ASSERT_TRUE(signIn());
  onclicklobbyquestbutton();
  run(3);
  EXPECT_EQ(popups(), "") << "offers must wait while another window is open";
  destroy(diceQuest);
  for (const char* name : {"PackagePopUp", "FreePackagePopUp", "PeriodPackagePopUp"}) {
    run(2.5f);
    ASSERT_EQ(popups(), name);
    if (window(name) == window("FreePackagePopUp")) tap(window(name).find("Toggle"));  // the others are ticked already
    tap(window(name).find("BtnClose"));
  }
  run(2.5f);
  EXPECT_TRUE(window("SeasonNotice")) << "the season notice must come last";
  for (const char* popup : {"DailyPopup", "FreePackage", "PeriodPopup"}) EXPECT_FALSE(canShowToday(popup)) << popup;
  GameManager::DiffTime += 24 * 3600;
  EXPECT_TRUE(canShowToday("DailyPopup"));
}

TEST_F(Offers, RefundBoxCanBeBought) {
  openFrom("FreePackage");
  const Node box = window("FreePackagePopUp").find("Package0");
  tap(box.find("BtnBuy/BtnBg"));
  tap(window("DiceStoreBox").find("Buy"));
  ASSERT_TRUE(runUntil([] { return diamonds() == 4700; }));
  EXPECT_TRUE(box.shown("BtnBuy/AfterBuy"));
  EXPECT_EQ(box.find("BtnReturn/BtnBg").spriteOf(), "button_grey");
}

TEST_F(Offers, StepPackagesUnlockInOrder) {
  openFrom("FirstPackage2");
  const Node steps = window("StepPackagePopUp");
  const auto state = [&](const char* step) { return steps.find("Button").find(step).textOf("add/text"); };
  EXPECT_EQ(state("1Day") + ", " + state("2Day"), "Available, Locked");
  tap(steps.find("Buy/BtnPrice"));
  pay();
  EXPECT_EQ(state("1Day") + ", " + state("2Day"), "Bought, Available");
}

TEST_F(Offers, LimitedShopHasDailyGift) {
  openFrom("StoreDavaravo");
  const auto gift = [] { return window("StoreDavaravo").find("ScrollView/Grid").child(0).find("Grid").child(0); };
  EXPECT_EQ(gift().textOf("Litmitbase/Limit") + ", " + gift().textOf("Price"), "Daily 0/1, Free");
  tap(gift());
  ASSERT_TRUE(runUntil([] { return diamonds() == 5020; }));
  EXPECT_TRUE(gift().shown("Cover"));
}

TEST_F(Offers, ShoppingGiftCanBeClaimed) {
  openFrom("DailyCahrge");
  ASSERT_TRUE(runUntil([] { return bool(window("DiceDailyCharge")); }));
  const auto first = [] { return window("DiceDailyCharge").find("NormalScroll/Grid").child(0); };
  tap(first().find("Button"));
  ASSERT_TRUE(runUntil([] { return diamonds() == 5020; }));
  EXPECT_TRUE(first().shown("Cover"));
}

}  // namespace
