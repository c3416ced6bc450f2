// Opening a box: the box bursts, its cards appear one by one, and a summary shows all of them.
#include "lobby/chests/chest_opening.h"

#include "core/playerinfo.h"
#include "core/text_manager.h"
#include "engine/label.h"
#include "lobby/chests/opening_summary.h"
#include "lobby/shell/busy.h"
#include "lobby/shell/popup_queue.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"
#include "ui/back_key.h"

using namespace ProcessButton;
using playerinfo::ST_characterdata_int;

namespace {

struct Opening : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    curUIState = {};
    ChangeUI(UI_STATE::lobby);
  }
  static void win(const std::string& goods, const std::string& reaction = "14") {
    GameManager::ReceiveDataST("102," + reaction + "," + goods + "$");
    run(0.5f);
  }
  static void tapCard() {
    tap(DiceChestOpenObj, "Background");
    run(0.5f);
  }
  static std::string count() { return DiceChestOpenObj.textOf("Information/DiceGetNumber"); }
  static std::vector<std::string> summary() {
    std::vector<std::string> counts;
    for (const Node item : DiceAllOpenObj.find("DiceGrid/ScrollView/Grid2").children())
      counts.push_back(item.textOf("DiceGetNumber"));
    return counts;
  }
};

TEST_F(Opening, ShowsCardsOneByOneAndThenTheSummary) {
  win("1*400*1&4*1*3&4*2*5&1*100*1");
  for (const auto& [cards, button] : {std::pair{"x5", "PB_TEXT_NEXT"}, {"x3", "UI_OK"}}) {  // the last card comes first
    run(5);
    EXPECT_EQ(count(), cards);
    EXPECT_EQ(DiceChestOpenObj.textOf("Yes/Label"), TextManager::GetString(button));
    tap(DiceChestOpenObj, "Yes");
    run(0.5f);
  }
  EXPECT_FALSE(DiceChestOpenObj || Box_FX_a01_Obj);
  EXPECT_EQ(summary(), (std::vector<std::string>{"x3", "x5", "x500"}));
}

TEST_F(Opening, LaterResultsWaitUntilTheFirstAreClosed) {
  win("4*1*3&4*2*5");
  win("4*3*4&4*4*7");
  for (const auto& counts : {std::vector<std::string>{"x3", "x5"}, {"x4", "x7"}}) {
    while (DiceChestOpenObj) tapCard();
    EXPECT_EQ(summary(), counts);
    tap(DiceAllOpenObj, "YesBtn2");
    run(0.5f);
  }
  EXPECT_FALSE(uiRoot().find("base").findOptional("Box_FX_a01(Clone)"));
}

TEST_F(Opening, ResultsDuringABattleAppearAfterIt) {
  ChangeUI(UI_STATE::battle_single);
  win("50*1*1");
  EXPECT_FALSE(DiceAllOpenObj);
  ChangeUI(UI_STATE::lobby);
  run(0.5f);
  EXPECT_TRUE(DiceAllOpenObj);
}

TEST_F(Opening, OpeningInterruptedByABattleEndsWithItsSummary) {
  for (const auto& [won, counts] : {std::pair{"4*1*3&4*2*5", std::vector<std::string>{"x3", "x5"}}, {"4*1*3", {"x3"}}}) {
    win(won);
    ChangeUI(UI_STATE::battle_single);
    run(0.5f);
    EXPECT_FALSE(DiceChestOpenObj || DiceAllOpenObj);
    ChangeUI(UI_STATE::lobby);
    run(0.5f);
    EXPECT_EQ(summary(), counts);
    destroy(DiceAllOpenObj);
  }
}

TEST_F(Opening, BoughtBoxBurstsFirstAndATapSkipsAhead) {
  const std::string box = "4*1*3&4*2*5#41#1";
  win(box);
  EXPECT_TRUE(DiceChestOpenObj) << "a box that wasn't bought must open without the burst";
  tap(DiceChestOpenObj, "OpenAll");
  tap(DiceAllOpenObj, "YesBtn2");
  run(0.5f);
  *isBuying = wire::Totalpacket_type::OpenChestBox;
  win(box);
  EXPECT_FALSE(DiceChestOpenObj);
  EXPECT_TRUE(Box_FX_a01_Obj.shown("Box/Drop/Body/Lid"));
  for (int taps = 0; taps < 3; ++taps) {
    taps ? tap(Box_FX_a01_Obj, "Background") : BackKeyManager::press();
    run(0.2f);
  }
  EXPECT_TRUE(Box_FX_a01_Obj.shown("Box/Drop/Body/Open"));
  EXPECT_TRUE(DiceChestOpenObj);
}

TEST_F(Opening, BoxForAVideoOpensBeforeTheNextPopup) {
  const std::string battle = std::to_string(int(wire::Totalpacket_type::BattleReward));
  GameManager::ReceiveDataHeader("13,True," + battle + ",0,0,0,0,0,0,0,0,0,0,9");
  bool isOpen = false;
  AddListPopupInLobby([&] { isOpen = true; });
  run(3);
  ASSERT_TRUE(DiceChestObj);
  GameManager::ReceiveDataST("102,14,4*1*3&4*2*5#41#1$");
  GameManager::ReceiveDataHeader("19,True");
  run(0.5f);
  EXPECT_TRUE(Box_FX_a01_Obj.shown("Box"));
  run(2);
  EXPECT_FALSE(isOpen);
  tap(DiceChestOpenObj, "OpenAll");
  tap(DiceAllOpenObj, "YesBtn2");
  run(3);
  EXPECT_TRUE(isOpen);
}

TEST_F(Opening, OpenAllSkipsToSummary) {
  win("1*9*1&4*30*1&4*1*3&4*2*5&4*3*5");
  tap(DiceChestOpenObj, "OpenAll");
  EXPECT_FALSE(DiceChestOpenObj) << "must skip all cards, including legendary ones";
  EXPECT_EQ(summary().size(), 5u);
}

TEST_F(Opening, SingleGoodsNeedNoSummary) {
  win("1*400*1", "15");
  EXPECT_FALSE(DiceChestOpenObj || DiceAllOpenObj) << "gold alone must only fly to its counter";
  win("13*60&13*40", "15");
  EXPECT_EQ(summary(), std::vector<std::string>{"x100"}) << "goods without a counter must be shown";
  tap(DiceAllOpenObj, "YesBtn2");
  run(0.5f);
  win("4*1*1*259200");
  EXPECT_EQ(count(), "3d") << "a lent die must show its time";
  EXPECT_FALSE(DiceChestOpenObj.shown("Information/Gage"));
  tap(DiceChestOpenObj, "Yes");
  run(0.5f);
  EXPECT_FALSE(DiceChestOpenObj || DiceAllOpenObj);
}

}  // namespace
