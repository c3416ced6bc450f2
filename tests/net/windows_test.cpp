// Windows with data from the server: post box, notices and battle history.
#include "engine/touch.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/battle_history.h"
#include "lobby/shell/notices.h"
#include "lobby/shell/post_box.h"
#include "online.h"
#include "ui/requests.h"
#include "wire/requests.h"

using namespace ProcessButton;

TEST_F(Online, LetterIsClaimedOnce) {
  ASSERT_TRUE(signIn());
  const int64_t& dia = playerinfo::Data_int[playerinfo::ST_characterdata_int::crystal];
  const int64_t before = dia;
  const auto letters = [] { return diceMail.find("MailScrollView/Grid").children(); };
  lobbymenupopup_PostBox();
  ASSERT_TRUE(runUntil([&] { return diceMail && !letters().empty(); }));
  EXPECT_EQ(letters()[0].textOf("Label"), "Welcome!");
  EXPECT_EQ(letters()[0].textOf("Reward/RewardNumb"), "100");
  EXPECT_FALSE(diceMail.shown("EmptyMessage"));
  for (int tap = 0; tap < 2; ++tap) {
    letters()[0].find("BtnMailGet").get<TouchArea>()->click();
    run(0.2f);
  }
  EXPECT_EQ(dia, before + 100);
  EXPECT_TRUE(runUntil([&] { return letters().empty() || letters()[0].textOf("Label") != "Welcome!"; }));
  // A mentor may have sent another letter.
  for (const Node letter : letters()) letter.find("BtnMailGet").get<TouchArea>()->click();
  EXPECT_TRUE(runUntil([&] { return letters().empty(); }));
  EXPECT_TRUE(diceMail.shown("EmptyMessage"));
  diceMail.find("BtnClose").get<TouchArea>()->click();
  EXPECT_TRUE(runUntil([] { return !diceMail && badge(RedDot::post) == 0; }));
}

TEST_F(Online, NoticeIsNewUntilRead) {
  preferences::remove("NoticeSee1");
  ASSERT_TRUE(signIn());
  sendpacket(PACKETTYPE::PT_ReddotWorldCheck);
  ASSERT_TRUE(runUntil([] { return badge(RedDot::notice) > 0; }));
  for (const bool isNew : {true, false}) {
    lobbymenupopup_Notice();
    const Node list = noticemessageListobj.find("BigNotice/Scroll View/Grid");
    ASSERT_TRUE(runUntil([&] { return !list.children().empty(); }));
    const Node button = list.children()[0].find("BtnMailGet");
    EXPECT_EQ(button.shown("Notice"), isNew);
    button.get<TouchArea>()->click();
    EXPECT_EQ(noticemessageobj.textOf("TitleText"), "The gates are open");
    EXPECT_NE(noticemessageobj.textOf("ScrollView/Grid/Content/explanation2"), "");
  }
  EXPECT_FALSE(badge(RedDot::notice) > 0);
}

TEST_F(Online, BattlesAppearInHistory) {
  ASSERT_TRUE(signIn());
  sendtotalpacket(Totalpacket_type::BattleReward, "0#7", "", "Ember#420#1500#1*0&2*0&3*0&4*0&5*0&#ai1");
  run(0.1f);
  lobbymenupopup_BattleRecord();
  const Node list = diceHistory.find("HistoryScrollView/Grid");
  ASSERT_TRUE(runUntil([&] { return !list.children().empty(); }));
  const Node battle = list.children()[0];
  EXPECT_TRUE(battle.shown("Win") && !battle.shown("Lose") && !battle.shown("Wave"));
  EXPECT_EQ(battle.textOf("Win/ID"), "Ember");
  EXPECT_EQ(battle.textOf("Win/WinPointBg/Label"), "+30");
  EXPECT_EQ(battle.spriteOf("Win/IconClass"), "Medal4");
  EXPECT_EQ(battle.find("Grid").children().size(), 5);
}
