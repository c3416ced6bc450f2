// The guild screens, built from the server's records.
#include "lobby/social/guild.h"

#include "core/text_manager.h"
#include "engine/date.h"
#include "engine/format.h"
#include "engine/text_input.h"
#include "lobby/shell/lobby.h"
#include "lobby/social/guild_terms.h"
#include "net/answers.h"
#include "net/server_clock.h"
#include "tests/lobby/lobby_test.h"
#include "ui/ask_popup.h"
#include "ui/message_box.h"

using namespace ProcessButton;
using playerinfo::Data_int, playerinfo::ST_characterdata_int;
using std::string;

namespace {

struct Guilds : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    curUIState = UI_STATE::none;
    ChangeUI(UI_STATE::guild);
    newlySent();
  }
  static void record(int what, const string& data = "") {
    GameManager::ReceiveDataST("184," + std::to_string(what) + "," + data);
  }
  static string guild(const string& master = "me", const string& deputy = "b") {
    return formatText("7#Owls#2#0#20#1#We play late#{0}#2026-01-01#3#450#0#{1}###2&1#1&2#500#135#4", master, deputy);
  }
  static void person(const string& id, int trophies, int role, int64_t minutesAgo = 0) {
    record(6, formatText("{0}#{0}!#{1}#5#{2}#{3}", id, trophies,
                         formatDate(GameManager::GetDatetimeNow() - minutesAgo * minuteMs), role));
  }
  static void openOwn(const string& text) {
    record(5, text + "*1234*0");
    person("c", 100, 5, 90);
    person("b", 50, 2);
    person("d", 300, 5);
    person("me", 10, 1);
    person("me", 999, 5);
    record(12);
  }
  static std::vector<Node> rows() { return GuildInfoPopUp.find("Scroll View/Grid").children(); }
  void answer(bool yes) {
    run(0.4f);
    ASSERT_TRUE(askpopupobj);
    tap(askpopupobj, yes ? "BtnYes1" : "BtnNo1");
  }
};

TEST_F(Guilds, PlayersSearchForAGuildOrCreateOne) {
  record(1);
  record(3);
  EXPECT_TRUE(guildPage().shown("GuildTap/Bottom/Guild/None")) << "must say that the search has found nothing";
  record(1);
  record(2, guild() + "*0*0");
  record(2, "7#too#short*0*0");
  record(3);
  EXPECT_FALSE(guildPage().shown("GuildTap/Bottom/Guild/None"));
  const Node list = guildPage().find("GuildTap/Bottom/Guild/GuildScrollView/Grid");
  ASSERT_EQ(list.childCount(), 1);
  EXPECT_EQ(list.child(0).textOf("Guildlist/UserInfo/Member/MemberNumber"), "3/20");
  const Node door = list.child(0).find("Guildlist/UserInfo/OpenClose");
  EXPECT_FALSE(door.shown("Open"));
  EXPECT_EQ(door.textOf("Close/Label"), TextManager::GetString("UI_Guild_Closed"));
  GameManager::ReceiveDataST("0,39,7");
  run(0.1f);
  EXPECT_EQ(door.textOf("Close/Label"), TextManager::GetString("UI_Guild_Asked"));
  tap(list.child(0), "Guildlist");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:19,7,1,"});

  tap(guildPage(), "GuildTap/TopMenu/Create");
  const Node panel = guildPage().find("GuildTap/Bottom/Found");
  panel.find("Name").get<TextInput>()->set(",#");
  tap(panel, "BtnFound");
  EXPECT_TRUE(messageBoxpopup) << "must refuse a name without valid characters";
  destroy(messageBoxpopup);
  panel.find("Name").get<TextInput>()->set("Ow#ls\xF0\x9F\x8C\x99");
  tap(panel, "Terms/Private");
  tap(panel, "BtnFound");
  answer(true);
  EXPECT_EQ(newlySent(), std::vector<string>{"13:20,Owls##1#0,,"});
}

TEST_F(Guilds, JoiningNeedsAConfirmation) {
  for (const auto& [pendingGuild, joinType, question] : {std::tuple(0, 0, "PB_TEXT_JOINGUILDASK"),
                                                         {0, 1, "PB_TEXT_JOINREQUSERGUILD"},
                                                         {7, 2, "PB_TEXT_DELGUILDJOINREQUESRASK"}}) {
    Data_int[ST_characterdata_int::waitingguildindex] = pendingGuild;
    record(11, formatText("7#Owls#2#0#20#{0}#We play late#x#2026-01-01#20#450#0####1#1#500#135#4*0*3", joinType));
    tap(GuildInfoPopUp, "Search");
    run(0.4f);
    EXPECT_EQ(askpopupobj.textOf("DescText"), formatText(TextManager::GetString(question), "Owls"));
    answer(true);
    EXPECT_EQ(newlySent(), std::vector<string>{"13:23,7,,"});
  }
}

TEST_F(Guilds, AHeldArrowSpeedsUp) {
  record(1);
  record(3);
  tap(guildPage(), "GuildTap/TopMenu/Create");
  const Node terms = guildPage().find("GuildTap/Bottom/Found/Terms");
  const auto press = [&](const char* arrow, float seconds) {
    terms.find(arrow).get<TouchArea>()->press(true);
    run(seconds);
    terms.find(arrow).get<TouchArea>()->press(false);
    return terms.get<GuildTerms>()->values();
  };
  EXPECT_EQ(press("Left", 0.05f), "0#0");
  EXPECT_EQ(press("Right", 0.05f), "0#1");
  EXPECT_EQ(press("Left", 0.05f), "0#0");
  EXPECT_EQ(press("Right", 2.2f), "0#10") << "the first ten steps must add 1 each";
  terms.get<GuildTerms>()->set("0", 0);
  EXPECT_EQ(press("Right", 2.48f), "0#54") << "four more steps must add 11 each";
  const auto input = terms.find("Input").get<TextInput>();
  input->set("0x5");
  EXPECT_EQ(input->value(), "0") << "the field must show the value that is sent";
  input->set("-5");
  EXPECT_EQ(terms.get<GuildTerms>()->values(), "0#0");
  input->set("50000");
  EXPECT_EQ(terms.get<GuildTerms>()->values(), "0#40000");
  EXPECT_EQ(press("Left", 0.05f), "0#10000") << "the arrows must not go above their own limit of 10,000";
}

TEST_F(Guilds, LeadersAreListedFirstAndManageMembers) {
  Data_int[ST_characterdata_int::guildindex] = 7;
  openOwn(guild());
  ASSERT_EQ(rows().size(), 4u);
  string order;
  for (const Node row : rows()) order += row.textOf("Label");
  EXPECT_EQ(order, "me!b!d!c!");
  EXPECT_NE(rows()[3].textOf("LastConnect").find("1" + TextManager::GetString("PB_TEXT_HOURSAGO")), string::npos);
  EXPECT_EQ(GuildInfoPopUp.textOf("GageBack/Label"), "450/1,000");
  EXPECT_EQ(GuildInfoPopUp.spriteOf("GuildBadge"), "Emblem2");

  tap(GuildInfoPopUp, "Btnmanage");
  EXPECT_TRUE(GuildInfoPopUp.shown("GuildManageList/BtnManageOn"));
  const auto membersWithButton = [&](const char* choice, const char* button) {
    tap(GuildInfoPopUp, choice);
    string names;
    for (const Node row : rows())
      if (row.shown(button)) names += row.textOf("Label");
    return names;
  };
  EXPECT_EQ(membersWithButton("GuildManageList/BtnGive2On", "BtnGiveSubMaster"), "d!c!");
  EXPECT_EQ(membersWithButton("GuildManageList/BtnGetout2On", "BtnGetout (1)"), "d!c!");
  EXPECT_EQ(membersWithButton("GuildManageList/BtnGiveOn", "BtnGiveMaster"), "b!d!c!");
  newlySent();
  for (const auto& [button, request] :
       {std::pair("BtnGiveMaster", "13:25,4,b,"), {"BtnGiveSubMaster", "13:25,3,d,"}, {"BtnGetout (1)", "13:25,5,d,"}}) {
    tap(rows()[request[8] == 'b' ? 1 : 2], button);
    answer(true);
    EXPECT_EQ(newlySent(), std::vector<string>{request});
  }

  openOwn(guild("b", "me"));
  EXPECT_TRUE(GuildInfoPopUp.shown("GuildManageList/BtnJoinWantOn"));
  EXPECT_FALSE(GuildInfoPopUp.shown("GuildManageList/BtnManageOn")) << "a deputy must not have this button";
  record(5, guild() + "*0*0");
  person("b", 50, 1);  // sets the master's name in the window
  person("x", 70, 5);
  record(7, "2");
  EXPECT_EQ(GuildInfoPopUp.textOf("MasterID/Label (3)"), "b!");
  for (const auto& [button, request] :
       {std::pair("SeeJoinWant (1)/BtnJoinNo", "13:24,x,2,"), {"SeeJoinWant (1)/BtnJoinOk", "13:24,x,1,"}}) {
    tap(rows().at(0), button);
    answer(true);
    EXPECT_EQ(newlySent(), std::vector<string>{request});
  }
}

TEST_F(Guilds, TheMasterChangesTheSettings) {
  *GameManager::MyGuildInfo = guild();
  ShowGuildManagement();
  GuildInfoPopUp.find("About").get<TextInput>()->set("Late, but awake");
  tap(GuildInfoPopUp, "Terms/Invite");
  tap(GuildInfoPopUp, "BtnSave");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:43,Late but awake#2#500,1,"});
  const auto name = GuildInfoPopUp.find("Name").get<TextInput>();
  name->set(name->value() + " ");
  tap(GuildInfoPopUp, "BtnRename");
  run(0.3f);
  EXPECT_TRUE(name->focused() && !askpopupobj) << "the name is the same, so the field must wait for another one";
  name->set("Day Owls");
  tap(GuildInfoPopUp, "BtnRename");
  answer(true);
  EXPECT_EQ(newlySent(), std::vector<string>{"13:43,Day Owls,2,"});
  const auto emblems = rows();
  emblems.at(0).get<TouchArea>()->click();
  tap(GuildInfoPopUp, "BtnEmblem");
  emblems.at(2).get<TouchArea>()->click();  // free
  EXPECT_EQ(newlySent(), (std::vector<string>{"13:43,1,3,", "13:43,3,4,"}));
  emblems.at(8).get<TouchArea>()->click();
  answer(false);
  EXPECT_TRUE(newlySent().empty()) << "must not buy the emblem when the player answers no";
}

TEST_F(Guilds, TheCampHasTentsAndACheckIn) {
  Data_int[ST_characterdata_int::guildindex] = 7;
  record(4, guild() + "*0*0");
  for (int i = 0; i < 40; ++i) person("p" + std::to_string(i), i, i ? 5 : 1);
  record(18);
  record(19);
  record(20);
  const Node map = guildPage().find("GuildMap");
  EXPECT_EQ(map.find("GuildTent/Grid1").childCount(), 16);
  EXPECT_EQ(map.find("GuildTent/Grid2").childCount(), 15);
  record(8, "True");
  EXPECT_TRUE(map.shown("BtnGuildCheck/RedDot") && lobbyMenu().shown("BtnWarOff/Notice"));
  tap(map, "BtnGuildCheck");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:25,2,,"});
  record(8, "GetAttention");
  EXPECT_FALSE(map.shown("BtnGuildCheck/RedDot") || lobbyMenu().shown("BtnWarOff/Notice"));
  run(3);
  EXPECT_TRUE(map.shown("BtnGuildCheck/Cover"));
}

TEST_F(Guilds, MembersSpendPointsAndClaimGifts) {
  using playerinfo::Data_string, playerinfo::ST_characterdata_string;
  Data_string[ST_characterdata_string::GuildCharge] = "1#0#0#0#0#0";
  Data_string[ST_characterdata_string::binary_GuildStore] = "0#1#0#0#0";
  record(4, guild() + "*0*0");
  EXPECT_TRUE(guildPage().shown("GuildMap/BtnGuildCharge/RedDot")) << "four members have shopped, so a gift must be ready";
  record(9, "me#7#-#1#0#-#1250#0");
  tap(guildPage(), "GuildMap/GuildStore");
  const Node store = uiRoot().find("base/EventStore(Clone)");
  const auto cards = store.find("Scroll View/Grid").children();
  ASSERT_EQ(cards.size(), 4u);
  EXPECT_EQ(cards[0].textOf("Limit"), "1/5");
  EXPECT_FALSE(cards[3].shown("Cover"));
  EXPECT_EQ(store.textOf("Points/Label"), "1250");
  const auto buy = [&] {
    newlySent();
    cards[0].get<TouchArea>()->click();
    EXPECT_NE(uiRoot().find("base/DiceStoreList(Clone)").textOf("Info"), "");
    tap(uiRoot().find("base/DiceStoreList(Clone)"), "Buy");
    return newlySent();
  };
  EXPECT_EQ(buy(), std::vector<string>{"13:26,1,,"});
  EXPECT_TRUE(buy().empty()) << "only one purchase may be pending";
  GameManager::ReceiveSereverData("13,False,26");
  EXPECT_EQ(buy().size(), 1u) << "any answer must allow the next purchase";
  tap(guildPage(), "GuildMap/BtnGuildCharge");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:98,,,"});
  GameManager::ReceiveSereverData("13,True,98,0,Ann#Bo#");
  const Node popup = uiRoot().find("base/DiceGuildCharge(Clone)");
  EXPECT_EQ(popup.find("Members/Grid").childCount(), 2);
  const auto gifts = popup.find("Scroll View/Grid").children();
  EXPECT_TRUE(gifts.at(0).shown("Cover")) << "must be marked as claimed";
  tap(gifts.at(1), "Button");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:100,2,,"});
  GameManager::ReceiveSereverData("13,False,100");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:98,,,"})
      << "midnight has passed, so the game must ask for the new day's gifts";
  tap(gifts.at(2), "Button");
  EXPECT_EQ(curUIState, UI_STATE::store) << "this gift needs five members, so the button must lead to the store";
}

}  // namespace
