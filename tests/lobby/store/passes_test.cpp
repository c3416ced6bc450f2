// Passes and mission packs for real money, controlled by taps, with a real local server.
#include "lobby/progression/daily_quest.h"
#include "lobby/shell/lobby.h"
#include "lobby/store/store_page.h"
#include "tests/lobby/collection/dice_page_player.h"

namespace {

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;
using server::Number;

struct Passes : DicePagePlayer {
  static Node window(const char* name) { return uiRoot().find("base").findOptional(std::string(name) + "(Clone)"); }
  static int64_t owned(ST_characterdata_int goods) { return playerinfo::Data_int[goods]; }
  void pay() {
    run(0.5f);
    tap(window("Payment").find("BtnPay"));
  }
};

TEST_F(Passes, MissionsAreClaimedInTheQuestWindow) {
  open([](server::Account& account) { account[Number::missionWinCount] = 250; });
  onclicklobbyquestbutton();
  run(0.5f);
  tap(diceQuest.find("TapGrid/DailyDiaTap"));
  const Node pack = diceQuest.find("DailyPack"), grid = pack.find("GrowScrollView/Grid");
  EXPECT_EQ(grid.child(0).textOf("State"), "Not bought");
  tap(pack.find("BtnBuy"));
  pay();
  ASSERT_TRUE(runUntil([&] { return grid.child(1).shown("BtnGetReward"); }));
  EXPECT_FALSE(pack.shown("BtnBuy"));
  EXPECT_EQ(grid.child(2).textOf("State"), "Not yet") << "must not be claimable below 300 trophies";
  const int64_t diamonds = owned(ST_characterdata_int::crystal);
  tap(grid.child(1).find("BtnGetReward"));
  ASSERT_TRUE(runUntil([&] { return owned(ST_characterdata_int::crystal) == diamonds + 125; }));
  EXPECT_EQ(grid.child(1).textOf("State"), "Claimed");
}

TEST_F(Passes, ThePremiumPageSellsTheSeasonPass) {
  open([](server::Account&) {});
  OnClickTopGoldAndDiaButton(premiumPage);
  run(0.5f);
  const auto card = [] {
    return lobbyPage(UI_STATE::store).find("Shelf/Scroll/Pack/PremiunPackGrid").child(0).find("Falcon_Item");
  };
  tap(card());
  tap(window("StoreRewardList").find("BuyPass/RedDot"));
  EXPECT_EQ(window("StoreRewardPopUp").find("CardObject/ScrollView/Grid").child(0).textOf("CardNumber"), "x1");
  window("StoreRewardPopUp").hide();
  tap(window("StoreRewardList").find("BuyPass/BtnBuy"));
  pay();
  ASSERT_TRUE(runUntil([&] { return card().shown("Cover"); }));
  EXPECT_EQ(owned(ST_characterdata_int::RoyalPassRewardCheck), 1);
}

}  // namespace
