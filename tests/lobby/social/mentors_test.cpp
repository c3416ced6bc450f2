// The window for mentors and pupils.
#include "lobby/social/mentors.h"

#include "engine/date.h"
#include "engine/text_input.h"
#include "lobby/shell/lobby_buttons.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using playerinfo::Data_string, playerinfo::Data_int, playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using std::string, std::vector;

namespace {

struct Mentors : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    Data_string[ST_characterdata_string::FriendInviteData] =
        formatDate(GameManager::GetDatetimeNow() + hourMs) + "#4f2a90c1";
    Data_string[ST_characterdata_string::FriendInviteMentoData] = "0";
    for (const auto& entries : LobbyButtons::all())
      if (entries.edge == LobbyEdge::menu)
        for (const LobbyButton& entry : entries.buttons())
          if (entry.name == "BtnFriendInvite") entry.tap();
  }
  static void reply(const string& fields) { GameManager::ReceiveDataHeader("13,True,102," + fields); }
  static Node row(int place) { return FriendInvitePopup.find("Scroll/Grid").child(place); }
};

}  // namespace

TEST_F(Mentors, ACodeLinksThePlayerToAMentor) {
  EXPECT_EQ(newlySent(), vector<string>{"13:102,1,,"});
  EXPECT_TRUE(FriendInvitePopup.shown("Tab/Mentee/Cover"));
  tap(FriendInvitePopup, "CouponContent/MyCouponCreate/BtnReset");
  EXPECT_EQ(FriendInvitePopup.textOf("CouponContent/ResetText"), "4f2a90c1");
  tap(FriendInvitePopup, "CouponContent/CouponEnter/BtnReset");
  const Node window = uiRoot().find("base/CouponPopUp(Clone)");
  for (const char* code : {"1234567", "", "LIGHT120 "}) {
    window.find("Input").get<TextInput>()->set(code);
    tap(window, "BtnDiaOk");
  }
  EXPECT_EQ(newlySent(), vector<string>{"13:102,0,LIGHT120,0"});
  Data_string[ST_characterdata_string::FriendInviteMentoData] = "ai120";
  Data_int[ST_characterdata_int::FriendInviteCount_Mento] = 1;
  reply("0");
  EXPECT_EQ(newlySent(), vector<string>{"13:102,2,,"});
  EXPECT_FALSE(FriendInvitePopup.shown("CouponContent/CouponEnter"));
  EXPECT_FALSE(FriendInvitePopup.shown("Tab/Mentee/Cover"));
}

TEST_F(Mentors, QuestsAreClaimedOnce) {
  newlySent();
  reply("1,1#0&3#-#1#5*2#-#0#3*4#-#0#15*2#-#0#9");  // in the table, row 2 needs class 3, and row 4 needs 15 stages
  ASSERT_EQ(FriendInvitePopup.find("Scroll/Grid").childCount(), 3);
  EXPECT_TRUE(FriendInvitePopup.shown("Tab/Mentor/RedDot"));
  EXPECT_TRUE(row(2).shown("Cover")) << "a claimed quest must come last";
  EXPECT_EQ(row(0).textOf("Gage/Label"), "3/3");
  tap(row(0), "Get/BtnGet");
  tap(row(2), "Get/BtnGet");
  EXPECT_EQ(newlySent(), vector<string>{"13:102,5,1,"});
  reply("5");
  EXPECT_EQ(newlySent(), vector<string>{"13:102,1,,"}) << "must ask for the next quest of this kind";
}

TEST_F(Mentors, InactiveMenteesCanBeRemoved) {
  tap(FriendInvitePopup, "Tab/FriendList");
  newlySent();
  const auto daysAgo = [](int days) { return formatDate(GameManager::GetDatetimeNow() - days * dayMs); };
  reply("3,Ann#3#0#" + daysAgo(30) + "#aaaaaaaa&Bo#2#Lamps#" + daysAgo(7) + "#bbbbbbbb*0*Cy#1#0#" + daysAgo(6) +
        "#cccccccc");
  ASSERT_EQ(FriendInvitePopup.find("Scroll/Grid").childCount(), 3);
  for (int place = 0; place < 3; ++place) EXPECT_EQ(row(place).shown("Recent/Delete"), place == 1);
  tap(row(1), "Recent/Delete/Bg");
  tap(uiRoot().find("base/YesOrNoPopup(Clone)"), "Yes");
  EXPECT_EQ(newlySent(), vector<string>{"13:102,4,bbbbbbbb,"});
}
