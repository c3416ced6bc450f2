// The cave of the hidden heroes.
#include "lobby/collection/hidden_cave.h"

#include "engine/format.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"
#include "ui/back_key.h"

using namespace ProcessButton;
using playerinfo::Data_string;
using playerinfo::ST_characterdata_string;

namespace {

TEST_F(LobbyTest, StrongDiceWakeHiddenHero) {
  const auto window = [](const char* name) { return uiRoot().find("base").findOptional(name); };
  const auto hero = [&] {
    return window("BannedCave(Clone)").find("Scroll/Grid").child(0).get<TouchArea>();
  };  // needs dice 9 and 19 at level 10, and die 41 at level 9
  Data_string[ST_characterdata_string::summonHiddenHero] = Data_string[ST_characterdata_string::availableCountHiddenHero] =
      "0#0#0#0#0";
  HiddenHeroPopup(73);
  tap(window("YesOrNoPopup(Clone)"), "Yes");
  hero()->click();
  tap(window("BannedHeroWake(Clone)"), "BtnWake");
  EXPECT_TRUE(newlySent().empty()) << "must not ask the server before the dice have the levels that the hero needs";
  for (const auto& [kind, level] : {std::pair("9", "10"), std::pair("19", "11"), std::pair("41", "9")}) {
    auto& die = playerinfo::inventory_Dice[100 + std::stoi(kind)];
    die[playerinfo::ST_Inventory_Dice::id] = kind;
    die[playerinfo::ST_Inventory_Dice::diceClass] = level;
  }
  auto& awakened = playerinfo::inventory_Dice[109];
  awakened[playerinfo::ST_Inventory_Dice::id] = "55";
  awakened[playerinfo::ST_Inventory_Dice::awake] = "9";
  hero()->click();
  tap(window("BannedHeroWake(Clone)"), "BtnWake");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"13:82,1,,"});

  Data_string[ST_characterdata_string::summonHiddenHero] = "0#1#0#0#0";
  Data_string[ST_characterdata_string::availableCountHiddenHero] = "0#10#0#0#0";
  GameManager::ReceiveDataST("217,1,1");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"25:0,1"}) << "the hero must count towards combat power";
  run(2);
  EXPECT_FALSE(window("BannedHeroWake(Clone)"));
  const Node woken = window("BannedHeroOpen(Clone)");
  run(3);
  BackKeyManager::press();
  EXPECT_TRUE(woken) << "the back key must not close the window during its animation";
  tap(woken, "BtnClose");
  OpenHiddenHeroExtension(1);
  const Node extension = window("BannedExtension(Clone)");
  EXPECT_NE(extension.textOf("Left").find("10"), std::string::npos);
  tap(extension, "CoolItem2/BtnUse");
  EXPECT_EQ(newlySent(), std::vector<std::string>{"13:86,27,1,"});
}

// The game reports each expired item once. It must not repeat the report while the server hasn't answered yet.
TEST_F(LobbyTest, ExpiredTimeIsReportedOnce) {
  Data_string[ST_characterdata_string::availableTimeHiddenHero] = "1#202001010000";
  playerinfo::inventory_Dice[100][playerinfo::ST_Inventory_Dice::id] = "9";
  playerinfo::inventory_Dice[100][playerinfo::ST_Inventory_Dice::period] = "2020-01-01";
  curUIState = UI_STATE::none;
  ChangeUI(UI_STATE::lobby);
  run(8);
  using wire::Totalpacket_type;
  for (const auto request : {Totalpacket_type::ExpirationHiddenHero, Totalpacket_type::checkPeriodDice})
    EXPECT_EQ(std::ranges::count_if(sent, [start = formatText("13:{0},", request)](
                                              const std::string& message) { return message.starts_with(start); }),
              1);
}

}  // namespace
