// Records as the server sends them, and their effects on the account and the screen.
#include <gtest/gtest.h>

#include "core/game_data.h"
#include "core/plain_content.h"
#include "core/playerinfo.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/templates.h"
#include "engine/touch.h"
#include "lobby/collection/dice_badges.h"
#include "lobby/collection/dice_upgrade.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/class_popup.h"
#include "lobby/shell/shortage.h"
#include "net/answers.h"
#include "net/kz_connector.h"
#include "net/server_clock.h"
#include "server/content.h"
#include "ui/loaders.h"
#include "ui/message_box.h"
#include "ui/requests.h"
#include "ui/screens.h"

using namespace playerinfo;
using GameManager::ReceiveDataST;

namespace {

struct Records : testing::Test {
  std::vector<std::string> errors;
  void SetUp() override {
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    files::setDataFolder(std::filesystem::temp_directory_path() / "records");
    for (const char* list : {"isDiceList", "isSkinList"}) preferences::remove(list);
    PlainContent::open();
    static const server::Content tables(files::shippedFolder() / "data");
    ASSERT_TRUE(GameDataManager::LoadGameData(tables.gameData()));
  }
  void TearDown() override {
    for (const std::string& error : errors) ADD_FAILURE() << error;
    setTemplateSource({});
    Loop::reset();
    logs::setSink({});
  }
};

template <class Rows>
std::string contentsOf(const Rows& rows) {
  std::string text;
  for (const auto& [key, row] : rows) {
    text += std::to_string(key) + ":";
    for (const std::string& field : row) text += field;
    text += " ";
  }
  return text;
}

}  // namespace

TEST_F(Records, MalformedRecordEndsItsAnswer) {
  const struct {
    const char* body;
    int gold, faults;
  } cases[] = {{"", 1, 0},
               {"0,0,5", 5, 0},
               {"0,0,5$0,0,6$", 6, 0},
               {"12,$0,0,5$", 5, 0},
               {"9,,$50,,$300,,$-1,,$0,0,5$", 5, 0},
               {"0,0,5$x,,$0,0,6$", 5, 1},
               {"0,0,5$0,500,1$0,0,6$", 5, 1},
               {"0,0,5$0,1,much$0,0,6$", 5, 1},
               {"1,100,lost$0,0,5$", 5, 0}};
  for (const auto& c : cases) {
    Data_int[0] = 1;
    ReceiveDataST(c.body);
    EXPECT_EQ(Data_int[0], c.gold) << c.body;
    EXPECT_EQ(int(std::exchange(errors, {}).size()), c.faults) << c.body;
  }
}

TEST_F(Records, CountNewItemsUntilSomeAreSpent) {
  using GameDataManager::GoodsInfoTemplate_;
  const int item = GameDataManager::rowWith(GoodsInfoTemplate_::inventype, "1").value();
  const std::string slot(GameDataManager::cell(GoodsInfoTemplate_::linkintdata, item));
  ReceiveDataST("0,0,500$0," + slot + ",3$0," + slot + ",5$");
  EXPECT_EQ(ProcessButton::badge(ProcessButton::RedDot::inventory), 1);
  ReceiveDataST("0," + slot + ",4$");
  EXPECT_EQ(ProcessButton::badge(ProcessButton::RedDot::inventory), 0);
}

TEST_F(Records, UpdateInventories) {
  const std::string rest = "#0#0#0#0#0#0#0#0#0#0#0";  // remaining fields of a die
  std::string& account = Data_string[ST_characterdata_string::createtime];
  account = "2026-01-01 10:00:00";
  ReceiveDataST("2,1,12#7#5#34" + rest + "$2,2,12#7#6#2" + rest + "$2,2,13#8#1#1" + rest + "$2,4,12#7#7#9" + rest +
                "$2,1,12#7#1#1" + rest + "$");
  EXPECT_EQ(contentsOf(inventory_Dice), "7:1277900000000000 ");
  EXPECT_EQ(*inventory_Dice_BeforeExp.find(7) + *inventory_Dice_BeforeExp.find(8), "340");
  ReceiveDataST("2,3,7$2,3,7$");
  EXPECT_TRUE(inventory_Dice.empty());
  EXPECT_EQ(ProcessButton::newDice(), std::vector{12});
  account = "2026-01-02 10:00:00";
  EXPECT_TRUE(ProcessButton::newDice().empty()) << "the list of new dice must belong to one account";

  ReceiveDataST("186,1,101#3#0#more$186,2,101#4#1$186,2,102#4#1$186,1,103#1#0$186,1,103#2#0$");
  EXPECT_EQ(contentsOf(inventory_Rune), "101:10141 103:10320 ") << "a rune with a known key must be replaced";
  ReceiveDataST("197,1,5#901#1#0#0#0#0#0$197,3,5#901$219,1,0#0#0#0#0#0#0#0#0#0#0#0#0#0#0#0#0$");
  EXPECT_TRUE(inventory_BigRune.empty() && inventory_Guardian.empty());

  ReceiveDataST("226,1,5#12#1#40#1#1#0#0$226,1,5#12#9#9#1#1#0#0$226,2,5#12#2#3#1#1#0#0$226,2,6#12#1#1#0#2#0#0$");
  EXPECT_EQ(contentsOf(inventory_SkinDice), "5:512231100 6:612110200 ");
  EXPECT_EQ(*inventory_SkinDice_BeforeExp.find(5), "40");
  EXPECT_FALSE(inventory_SkinDice_BeforeExp.contains(6));
  EXPECT_EQ(ProcessButton::newSkins(), std::vector{5});

  inventory_Punitive[1] = "";
  ReceiveDataST("214,,1@day&deck&tiles&runes@14#0$214,,2@day&deck&tiles&runes@14#0$");
  EXPECT_EQ(inventory_Punitive[1], "day&deck&tiles&runes");
  EXPECT_FALSE(inventory_Punitive.contains(2));
}

TEST_F(Records, ShowMessages) {
  const struct {
    const char *record, *label, *text;
  } cases[] = {{"103,Notice,False#main##Welcome back", "DiceMessageBox(Clone)/DescText", "Welcome back"},
               {"176,GM_BELL,False#main##SVR_TEXT_FAQLIMIT#3", "DiceMessageBox(Clone)/DescText", nullptr},
               {"102,13,Title#A text", "DiceMessageBox(Clone)/DescText", "A text"},
               {"204,SVR_TEXT_CANTBUY,", "NoResourse(Clone)/NotEnough", nullptr}};
  for (const auto& c : cases) {
    ReceiveDataST(c.record);
    const Node label = root().find("UI/base").find(c.label);
    if (c.text) EXPECT_EQ(label.textOf(), c.text) << c.record;
    EXPECT_NE(label.textOf(), "") << c.record;
    EXPECT_EQ(label.textOf().find('{'), std::string::npos) << c.record;
    clear(root().find("UI/base"));
  }
  using ProcessButton::UI_STATE;
  Data_int[ST_characterdata_int::currentSelectDeckPage] = 1;  // every real account has one
  ReceiveDataST("101,3,1$");
  EXPECT_EQ(ProcessButton::curUIState, UI_STATE::none);
  for (int i = 0; i < 32; ++i) Loop::tick();
  EXPECT_EQ(ProcessButton::curUIState, UI_STATE::lobby);
}

TEST_F(Records, ShowUpgradeResult) {
  using GameDataManager::cell, GameDataManager::diceTemplate_;
  std::string sent;
  const auto before =
      std::exchange(ProcessButton::connections.SendPacket, [&](auto, const std::string& data, bool) { sent += data; });
  ReceiveDataST("102,11,1#2$");
  ProcessButton::connections.SendPacket = before;
  EXPECT_EQ(sent, "2,1") << "the combat power must be calculated again";
  const Node window = ProcessButton::DiceUpgradePopup;
  EXPECT_EQ(window.textOf("Class"), "Lv 2");
  EXPECT_EQ(window.textOf("At/At"), cell(diceTemplate_::damage1, 1));
  for (int i = 0; i < 200; ++i) Loop::tick();
  EXPECT_EQ(window.textOf("At/At"), cell(diceTemplate_::damage2, 1));
  window.find("button").get<TouchArea>()->click();
  for (int i = 0; i < 30; ++i) Loop::tick();
  EXPECT_FALSE(window);
}

TEST_F(Records, OfferShopWhenPlayerCannotPay) {
  using namespace ProcessButton;
  const struct {
    const char *record, *button;
    Node& box;
  } cases[] = {{"102,23,$", "BtnYes1", messageBoxpopup}, {"102,21,$", "BtnGotoShop", notEnoughBtuObj}};
  for (const auto& c : cases) {
    curUIState = UI_STATE::lobby;
    ReceiveDataST(c.record);
    ASSERT_TRUE(c.box) << c.record;
    c.box.find(c.button).get<TouchArea>()->click();
    EXPECT_FALSE(c.box);
  }
  Lastpricevalue = "100";
  for (int dia : {99, 100}) {
    ReceiveDataST(notEnoughBtuObj ? "" : "102,21,$");
    ReceiveDataST("0,1," + std::to_string(dia) + "$102,22,$");
    EXPECT_EQ(bool(notEnoughBtuObj), dia < 100);
  }
  Lastpricevalue->clear();
}

// The popup for the new class comes first. Closing a popup opens the next one.
TEST_F(Records, OpenPopupsInTurn) {
  const auto popup = [](const char* name) { return root().find("UI/base").findOptional(name); };
  const auto run = [](int ticks) {
    while (ticks-- > 0) Loop::tick();
  };
  ReceiveDataST("102,20,-1#15#100#85$102,12,1#3#4$102,12,-1#4#3$");
  EXPECT_FALSE(ProcessButton::ClassPopup);
  run(70);
  EXPECT_EQ(ProcessButton::ClassPopup.spriteOf("ClassUpDown/ClassChange/NextClass"), "Medal4");
  EXPECT_FALSE(popup("battlePower(Clone)"));
  ProcessButton::ClassPopup.find("BtnClose").get<TouchArea>()->click();
  while (ProcessButton::ClassPopup) run(1);
  const Node power = popup("battlePower(Clone)");
  EXPECT_EQ(power.textOf("value"), "100");
  EXPECT_TRUE(power.shown("downsign"));
  run(35);
  EXPECT_EQ(power.textOf("value"), "85");
  run(40);
  EXPECT_TRUE(ProcessButton::ClassPopup.shown("ClassUpDown/Class/Down"));
}

TEST_F(Records, UpdateBadgesAndShowNotices) {
  using ProcessButton::badge;
  using ProcessButton::RedDot;
  preferences::set("NoticeSee3", "2");
  ReceiveDataST("183,13,1,4$183,6,0$183,6,0,$229,,3#2&5#1$");
  EXPECT_EQ(badge(RedDot::post), 4);
  EXPECT_EQ(badge(RedDot::quest), 0);
  EXPECT_EQ(badge(RedDot::notice), 1);

  const auto line = [] { return root().find("UI/base").findOptional("CheckNotice(Clone)"); };
  ProcessButton::uiRoot();
  ProcessButton::curUIState = ProcessButton::UI_STATE::battle_single;
  ReceiveDataST("218,,0#0#0#0.5#A line#0###0$");
  EXPECT_FALSE(line()) << "this notice must not appear in a battle";
  ReceiveDataST("218,,0#0#0#0.5#PB_TEXT_RAMAINTIME#1#2#30#1$");
  EXPECT_EQ(line().textOf("Notice"), "2h 30m");
  for (int i = 0; i < 35; ++i) Loop::tick();
  EXPECT_FALSE(line());
}

TEST_F(Records, SetClockAndServerAddresses) {
  Clock::setDeviceDate(1767268800900);  // 2026-01-01 12:00:00.9
  ReceiveDataST("222,,2026-01-01 12:01:30$208,0,127.0.0.5$208,1,$208,2,127.0.0.6$");
  EXPECT_EQ(*GameManager::DiffTime, 90);
  EXPECT_EQ(KzNetworkHelper::ip(0) + KzNetworkHelper::ip(1) + KzNetworkHelper::ip(2), "127.0.0.5127.0.0.6");
  ReceiveDataST("222,,$");
  EXPECT_EQ(*GameManager::DiffTime, 0);
}
