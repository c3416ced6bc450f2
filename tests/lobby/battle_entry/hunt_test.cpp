// The hidden fort, the camp of the monster hunt, and guardians.
#include "battle/results/fight.h"
#include "engine/button.h"
#include "lobby/battle_entry/guardian_calculator.h"
#include "lobby/battle_entry/guardian_setting.h"
#include "lobby/battle_entry/hidden_fort.h"
#include "lobby/battle_entry/punitive_lobby.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"
#include "ui/ask_popup.h"

using namespace ProcessButton;
using playerinfo::Data_int, playerinfo::Data_string;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using std::string;

namespace {

struct Hunt : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    Data_int[ST_characterdata_int::currentPunitiveDeck] = 0;
    Data_int[ST_characterdata_int::punitiveWarStage] = 3;
    string tiles = "2#4";
    for (int tile = 1; tile < 15; ++tile) tiles += tile == 14 ? "*5#1" : "*0#0";
    playerinfo::inventory_Punitive[0] =
        "2026-01-01&1#1#0*2#3#1*3#1#0*4#1#0*5#1#0&" + tiles + "&14#2#0#0#0*-1#0#0#0#0*-1#0#0#0#0";
  }
  static void own(int guardian, const string& level) {
    auto& row = playerinfo::inventory_Guardian[guardian];
    int field = 0;
    for (const string& value : {std::to_string(guardian), string("0"), string("0"), string("0"), string("0"), string("1"),
                                string("2"), string("3"), level, level, level})
      row[field++] = value;
  }
  static Node camp() { return uiRoot().findOptional("base/PvpPunishLobby(Clone)"); }
};

TEST_F(Hunt, FortRequiresClassAndTicket) {
  const auto enter = [&](const char* war) {
    OpenHiddenFortPopUp();
    tap(HiddenFortPopUpObj, war);
    run(0.5f);
    const bool asked = bool(askpopupobj);
    if (asked) tap(askpopupobj, askpopupobj.findOptional("Yes") ? "Yes" : "BtnYes1");
    run(0.5f);
    return asked;
  };
  EXPECT_FALSE(enter("PopUpBg/Total/Entry")) << "must refuse a player whose class is too low";
  Data_int[ST_characterdata_int::grade] = 5;
  EXPECT_TRUE(enter("PopUpBg/Total/Entry"));
  Data_int[ST_characterdata_int::fortressTicket] = 1;
  EXPECT_TRUE(enter("PopUpBg/Total/Entry"));
  EXPECT_TRUE(enter("PopUpBg/TotalWar/Entry"));
  const string id = "," + fight::battleId();  // the same id for all, as no war has started yet
  EXPECT_EQ(newlySent(), (std::vector<string>{"13:32,1,1," + id, "13:32,,1," + id, "13:32,,2," + id}))
      << "only the first one must cost diamonds";
  Data_int[ST_characterdata_int::currentPunitiveDeck] = -1;
  EXPECT_FALSE(enter("PopUpBg/SuppressWar/Entry/Bg"));
  Data_int[ST_characterdata_int::currentPunitiveDeck] = 0;
  EXPECT_TRUE(enter("PopUpBg/SuppressWar/Entry/Bg"));
  EXPECT_EQ(curUIState, UI_STATE::battle_punitivewarLobby);
}

TEST_F(Hunt, CampShowsSavedBoard) {
  own(2, "1");
  Data_string[ST_characterdata_string::punitiveGuardian] = "0#2#0#0#0#0#0#0#0#0#";
  ChangeUI(UI_STATE::battle_punitivewarLobby);
  const auto tiles = camp().find("DiceGrid").children();
  EXPECT_EQ(tiles[0].spriteOf("PvpPunishHero_Item(Clone)/Star"), "Star4");
  EXPECT_FALSE(tiles[1].findOptional("PvpPunishHero_Item(Clone)"));
  EXPECT_EQ(tiles[14].find("Rune").childCount(), 1);
  drawPunitiveBoard();
  EXPECT_EQ(tiles[0].childCount(), 2);
  const auto guardians = camp().find("Guardian/Grid").children();
  EXPECT_FALSE(guardians[0].shown("GuardianPortrait"));
  EXPECT_TRUE(guardians[1].shown("GuardianPortrait") && guardians[1].shown("GuardianActive"));
  tap(camp(), "BtnReady");
  EXPECT_EQ(curUIState, UI_STATE::battle_punitivewar);
}

TEST_F(Hunt, GuardiansJoinTheHuntAndAreEnhanced) {
  own(1, "5");
  own(3, "10");
  Data_int[ST_characterdata_int::money] = 1'000'000;
  OpenGuardianSetting();
  const auto item = [](int guardian) { return GuardianSetting.find("GuadianScrollView/Grid").child(guardian - 1); };
  const Node equipment = GuardianSetting.find("GuadianWindow/Equipment");
  tap(equipment, "BtnEnhance");
  EXPECT_TRUE(newlySent().empty()) << "must not enhance without stones";
  Data_int[ST_characterdata_int::composeStone] = 100;
  tap(equipment, "BtnEnhance");
  EXPECT_EQ(newlySent(), std::vector<string>{"28:1,0,1,0"});
  tap(item(3), "BgOff");
  EXPECT_FALSE(item(3).shown("Line"));
  tap(item(3), "BgOff");
  EXPECT_TRUE(item(3).shown("Line"));
  EXPECT_EQ(newlySent(), std::vector<string>{"28:5,2,3,0,0#0#3#0#0#0#0#0#0#0#"})
      << "the choice must be sent at once, because the game may be closed";
  tap(equipment, "BtnEvolution");
  EXPECT_EQ(newlySent(), std::vector<string>{"28:2,2,3,0"});
  tap(item(2), "BgOff");
  EXPECT_EQ(GuardianSetting.textOf("GuadianWindow/BtnBuy/Price"), "20,000");
  tap(GuardianSetting, "GuadianWindow/BtnBuy");
  const Node question = uiRoot().find("base/YesOrNoPopup(Clone)");
  tap(question, "Yes");
  EXPECT_EQ(newlySent(), std::vector<string>{"28:0,1,2,"});
  tap(GuardianSetting, "BtnClose");
  EXPECT_EQ(newlySent(), std::vector<string>{"28:5,1,2,0,0#0#3#0#0#0#0#0#0#0#"});
}

TEST_F(Hunt, ChosenEquipmentSharesMaterials) {
  own(1, "1");  // each level costs 500 gold and a stone
  Data_int[ST_characterdata_int::money] = 1'000'000;
  Data_int[ST_characterdata_int::composeStone] = 12;
  OnClickGuardianAllEnhancePopup(1);
  run(0.1f);
  const Node popup = uiRoot().find("base/AllEnhancePopUp(Clone)");
  const auto toggle = [&](int piece) {
    tap(popup, ("Equipment/Equipment" + std::to_string(piece) + "/CheckBox/Toggle").c_str());
  };
  toggle(1);
  toggle(2);
  EXPECT_EQ(popup.textOf("NeedGoods/NeedMaterial2"), "12")
      << "9 levels to complete the first item's step, and 3 for the second item";
  toggle(3);
  EXPECT_FALSE(popup.find("Equipment/Equipment3/CheckBox/Toggle").get<Toggle>()->value())
      << "must stay unticked, as no stones are left for the third item";
  toggle(1);
  EXPECT_EQ(popup.textOf("NeedGoods/NeedMaterial2"), "9");
}

}  // namespace
