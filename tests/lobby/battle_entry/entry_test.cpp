// Entering a battle with another player: by a search, a friend's room or an invitation.
#include "lobby/battle_entry/entry.h"

#include "battle/base/battle_manager.h"
#include "battle/results/fight.h"
#include "core/text_manager.h"
#include "engine/format.h"
#include "engine/text_input.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/battle_entry/matchmaking.h"
#include "lobby/shell/shortage.h"
#include "net/answers.h"
#include "net/central_manager.h"
#include "tests/lobby/lobby_test.h"
#include "ui/message_box.h"

using namespace ProcessButton;
using playerinfo::Data_int, playerinfo::Data_string;
using playerinfo::ST_characterdata_int, playerinfo::ST_characterdata_string;
using std::string;

namespace {

struct Entry : LobbyTest {
  void SetUp() override {
    LobbyTest::SetUp();
    Data_int[ST_characterdata_int::coop_enter] = 1;
    Data_string[ST_characterdata_string::SeasonData] = "1#2024-01-01#2034-01-01";
  }
  bool runUntil(const std::function<bool()>& test, int seconds) {
    for (int i = 0; i < seconds * 10 && !test(); ++i) run(0.1f);
    return test();
  }
};

TEST_F(Entry, ServersLearnThatABattleIsBeingPrepared) {
  onclickpvpenter(true);
  EXPECT_TRUE(BattleSelectPopup);
  EXPECT_EQ(newlySent(), (std::vector<string>{"13:10,-1,3,", "chat 113,3"}));
  tap(BattleSelectPopup, "BtnClose");
  run(0.5f);
  EXPECT_FALSE(BattleSelectPopup);
  EXPECT_EQ(newlySent(), (std::vector<string>{"13:10,-1,0,", "chat 113,0"}));

  curUIState = UI_STATE::store;
  onclickpvpenter(true);
  EXPECT_FALSE(BattleSelectPopup);
  EXPECT_TRUE(newlySent().empty());
}

TEST_F(Entry, HiddenHeroNeedsBattlesOrTime) {
  int hidden = 1;
  while (GameDataManager::number(GameDataManager::diceTemplate_::grade, hidden) != 6) ++hidden;
  auto& die = playerinfo::inventory_Dice[3];
  die[playerinfo::ST_Inventory_Dice::id] = std::to_string(hidden);
  die[playerinfo::ST_Inventory_Dice::hiddenConditionIndex] = "2";
  const struct {
    const char *uses, *until;
    bool isAllowed;
  } cases[] = {{"0#0#1", "", true},
               {"0#5#0", "", false},
               {"0#5#0", "*2#203001011200*", true},
               {"0#5#0", "1#203001011200", false},
               {"", "", false}};
  for (const auto& [uses, until, isAllowed] : cases) {
    Data_string[ST_characterdata_string::availableCountHiddenHero] = uses;
    Data_string[ST_characterdata_string::availableTimeHiddenHero] = until;
    EXPECT_EQ(CheckHiddenHero(), isAllowed) << uses << " " << until;
  }
  onclickpvpenter(true);
  EXPECT_FALSE(BattleSelectPopup);
  EXPECT_TRUE(newlySent().empty()) << "must not start a search, as the battle couldn't begin";
}

TEST_F(Entry, EachTicketCostsMore) {
  Data_int[ST_characterdata_int::coop_enter] = 0;
  Data_int[ST_characterdata_int::coop_enter_Max] = 3;
  Data_int[ST_characterdata_int::crystal] = 610;
  const auto offer = [&](int bought) {
    Data_int[ST_characterdata_int::buyCoopEnterCount] = bought;
    onclickpveenter(true);
    EXPECT_FALSE(Matchingobj);
    return uiRoot().find("base").child(uiRoot().find("base").childCount() - 1);
  };
  EXPECT_EQ(offer(0).textOf("BtnCooperateBuy/Price"), "100");
  EXPECT_EQ(offer(1).textOf("BtnCooperateBuy/Price"), "150");
  tap(offer(2), "BtnCooperateBuy");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:40,1,1,,200"});
  tap(offer(3), "FiveBuy/BtnBuy5");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:40,1,3,,600"});
  Data_int[ST_characterdata_int::vip] = 2;
  tap(offer(3), "FiveBuy/BtnBuy5");
  EXPECT_TRUE(notEnoughBtuObj) << "3 tickets and 1 from the pass must cost 800";
  EXPECT_TRUE(newlySent().empty());
}

TEST_F(Entry, SomeDuelsAreAgainstTheComputer) {
  Data_int[ST_characterdata_int::PVP_LoseStreak] = 5;
  for (const int grade : {20, 1}) {
    Data_int[ST_characterdata_int::grade] = grade;
    onclickWithFriendMatching(Fight::duel);
    EXPECT_TRUE(wasSent(formatText("match 1,{0}|0|0|0", grade))) << "must search for a player first, even after defeats";
  }
  sent.clear();
  std::string tables = server::Content(files::shippedFolder() / "data").gameData();
  const std::string row = "&1,1,1,4500,0,";
  ASSERT_TRUE(GameDataManager::LoadGameData(tables.replace(tables.find(row), row.size(), "&1,1,3,4500,1,")));
  const struct {
    int duels, losses;
    bool computer;
  } cases[] = {
      {0, 0, true}, {1, 0, true}, {2, 0, false}, {3, 0, true}, {2, 1, true}};  // every third duel, but not after a defeat
  for (const auto& [duels, losses, computer] : cases) {
    Data_int[ST_characterdata_int::PvPCount] = duels;
    Data_int[ST_characterdata_int::PVP_LoseStreak] = losses;
    onclickWithFriendMatching(Fight::duel);
    EXPECT_EQ(wasSent("match 1,1|0|0|0"), !computer) << duels << " " << losses;
    sent.clear();
  }
  tap(Matchingobj, "Cancle");
  EXPECT_TRUE(wasSent("chat 113,0"));
  run(4);
  EXPECT_EQ(curUIState, UI_STATE::lobby) << "a cancelled search must not start a battle";
  onclickWithFriendMatching(Fight::duel);
  run(3.2f);
  EXPECT_EQ(curUIState, UI_STATE::battle_single);
  EXPECT_FALSE(Matchingobj);
  EXPECT_TRUE(wasSent("chat 113,1"));
  EXPECT_TRUE(wasSent("13:59,1,,," + fight::battleId()));
}

TEST_F(Entry, ComputerReplacesTheOpponentWithoutAMatchServer) {
  const auto search = [&](int seconds) {
    onclickWithFriendMatching(Fight::coop);
    run(float(seconds) + 0.5f);
    return curUIState;
  };
  online = false;
  EXPECT_EQ(search(21), UI_STATE::lobby);
  EXPECT_EQ(search(22), UI_STATE::battle_coop_ai);
  EXPECT_TRUE(wasSent("reopen 2"));
}

TEST_F(Entry, SearchContinuesWhileTheServerAnswers) {
  onclickWithFriendMatching(Fight::coop);
  onclickWithFriendMatching_Ack(Fight::coop, "7000");
  EXPECT_EQ(Matchingobj.textOf("Matching1"), formatText(TextManager::GetString("PB_TEXT_MATCHINGTIME"), "00:00:07"));
  for (int pings = 0; pings < 3; ++pings) {
    EXPECT_TRUE(runUntil([&] { return wasSent("match 54,"); }, 30));
    sent.clear();
    GameManager::ParsePacket("0*77,,$");
  }
  EXPECT_EQ(curUIState, UI_STATE::lobby);
  run(13);
  EXPECT_EQ(curUIState, UI_STATE::battle_coop_ai);
}

TEST_F(Entry, SearchRequestWithoutAnswerIsRepeated) {
  const auto searchRequests = [&] {
    return std::ranges::count_if(sent, [](const string& text) { return text.starts_with("match 18,"); });
  };
  onclickWithFriendMatching(Fight::coop);
  tap(Matchingobj, "MatchCancel");
  EXPECT_TRUE(wasSent("match 8,"));
  sent.clear();
  onclickWithFriendMatching(Fight::coop);
  run(11.5f);
  EXPECT_EQ(searchRequests(), 1);
  run(1);
  EXPECT_EQ(searchRequests(), 2);
  showMatchFound(Fight::coop);
  run(10);
  EXPECT_EQ(searchRequests(), 2);
}

// The server may call to a battle after the player has cancelled: the message got lost, or one was found just then.
TEST_F(Entry, BattleForACancelledSearchIsDeclined) {
  const auto answer = [&](int type) {  // returns the game's messages after a call to battle
    run(0.1f);
    sent.clear();
    GameManager::ParsePacket(formatText("0*52,1,1|A|{0}|B$", type));
    run(0.1f);
    string messages;
    for (const string& text : sent)
      if (text.starts_with("match")) messages += text.substr(0, text.find(','));
    return messages;
  };
  const auto search = [](int type) {
    onclickWithFriendMatching(type);
    onclickWithFriendMatching_Ack(type, "5000");
  };
  search(Fight::coop);
  tap(Matchingobj, "MatchCancel");
  EXPECT_EQ(answer(Fight::coop), "match 8");
  EXPECT_FALSE(isSearching(Fight::coop));

  onclickWithFriendMatching(Fight::coop);
  EXPECT_EQ(answer(Fight::coop), "match 18") << "the game must ask which search this call belongs to";
  onclickWithFriendMatching_Ack(Fight::coop, "5000");
  EXPECT_EQ(answer(Fight::duel), "match 8match 18");
  for (int call = 0; call < 2; ++call) EXPECT_EQ(answer(Fight::coop), "");
  EXPECT_EQ(Matchingobj.textOf("MatchingTxt"), TextManager::GetString("UI_Matching_ing"));
  tap(Matchingobj, "BtnClose");
  EXPECT_EQ(answer(Fight::coop), "match 8");

  onclickWithFriendPvPEnter(Fight::coop);
  tap(BattleSelectPopup, "Makeroom");
  onclickWithFriendMakeRoom_Ack("4821");
  tap(FriendMatchingObj, "Withfriend");
  run(0.5f);
  EXPECT_EQ(answer(Fight::coop), "match 8");
  tap(BattleSelectPopup, "Makeroom");
  EXPECT_EQ(answer(Fight::coop), "");
  EXPECT_TRUE(isSearching(Fight::coop));
}

TEST_F(Entry, GameAsksAboutAMatchWhoseBattleDoesNotStart) {
  onclickpvpenter(true);
  showMatchFound(Fight::duel);
  EXPECT_FALSE(BattleSelectPopup);
  EXPECT_FALSE(Matchingobj.shown("Cancle"));
  EXPECT_EQ(Matchingobj.textOf("MatchingTxt"), TextManager::GetString("UI_Matching_ing"));
  for (int times = 0; times < 2; ++times) {
    sent.clear();
    run(11.5f);
    EXPECT_EQ(Matchingobj.textOf("MatchingTxt"), TextManager::GetString("BM_TEXT_WAITENEMY"));
    EXPECT_FALSE(wasSent("13:105,,,"));
    run(0.6f);
    EXPECT_TRUE(wasSent("13:105,,,"));
    GameManager::ReceiveDataHeader("13,True,105,0");
    EXPECT_TRUE(Matchingobj) << "must keep waiting, as the other player may still come";
  }
  GameManager::ReceiveDataHeader("13,False,105");
  EXPECT_FALSE(Matchingobj);
}

TEST_F(Entry, FriendsJoinByRoomNumber) {
  onclickWithFriendPvPEnter(Fight::coop);
  tap(BattleSelectPopup, "Makeroom");
  EXPECT_TRUE(wasSent("match 24,2"));
  onclickWithFriendMakeRoom_Ack("4821");
  EXPECT_FALSE(BattleSelectPopup);
  EXPECT_EQ(FriendMatchingObj.find("Input").get<TextInput>()->value(), "4821");
  tap(FriendMatchingObj, "Withfriend");
  run(0.5f);
  EXPECT_TRUE(wasSent("match 25,4821"));
  EXPECT_EQ(*FriendMatchingRoomNum, 0);

  tap(BattleSelectPopup, "join");
  const auto input = FriendMatchingObj.find("Input").get<TextInput>();
  for (const char* number : {"", "12a", "4821"}) {
    input->set(number);
    tap(FriendMatchingObj, "Withfriend");
  }
  run(0.1f);
  EXPECT_EQ(std::ranges::count_if(sent, [](const string& text) { return text.starts_with("match 26,"); }), 1);
  EXPECT_TRUE(wasSent("match 26,4821"));

  GameManager::ParsePacket("0*65,,$");  // the room opens
  EXPECT_TRUE(*BattleManager::isFriendMatch);
  onclickpvpenter(true);
  EXPECT_FALSE(*BattleManager::isFriendMatch) << "the next duel must count as a normal one";
}

TEST_F(Entry, InvitationCanBeAcceptedOrRefused) {
  for (const char* damaged : {"", "f1#Mira#3", "f1#Mira#3#1@0#x#1"}) {
    DelayShowSocietyGamePopUp(damaged);
    EXPECT_FALSE(SocietyInvitePoPUpObj) << damaged;
  }
  DelayShowSocietyGamePopUp("f1#Mira#3#1@0&2@1&3@0&4@x&5#4821#2");
  run(0.05f);
  DelayShowSocietyGamePopUp("f1#Mira#3#1@0#4821#2");
  run(0.05f);
  EXPECT_FALSE(wasSent("chat 110,f1")) << "a repeated invitation must not be declined while the first is open";
  DelayShowSocietyGamePopUp("f2#Otto#3#1@0#4822#2");
  run(0.05f);
  EXPECT_EQ(SocietyInvitePoPUpObj.textOf("FriendDeck/UserInfo/id"), "Mira");
  tap(SocietyInvitePoPUpObj, "Enter/BtnEnter");
  EXPECT_TRUE(wasSent("match 26,4821"));
  EXPECT_TRUE(SocietyInvitePoPUpObj);
  online = false;
  tap(SocietyInvitePoPUpObj, "NoEnter/BtnNoEnter");
  run(0.5f);
  online = true;
  run(0.1f);
  EXPECT_TRUE(wasSent("chat 110,f1") && wasSent("match 25,0"));
  EXPECT_FALSE(SocietyInvitePoPUpObj);

  const auto inviteBehindBox = [&](bool closed) {
    MessageBox("", "");
    DelayShowSocietyGamePopUp("f1#Mira#3#1@0#4821#2");
    run(0.5f);
    EXPECT_FALSE(SocietyInvitePoPUpObj);
    if (closed) showChatInvitation("f1#2######2#4821#1", true);
    DestroymessageBoxpopup();
    run(0.5f);
    return bool(SocietyInvitePoPUpObj);
  };
  EXPECT_FALSE(inviteBehindBox(true)) << "an invitation to a closed room must not open";
  EXPECT_TRUE(inviteBehindBox(false));

  destroy(SocietyInvitePoPUpObj);
  run(0.5f);
  showChatInvitation("f3#2#3#Anna#150#1@0##1#4823#0", true);
  run(0.5f);
  EXPECT_EQ(SocietyInvitePoPUpObj.textOf("FriendDeck/UserInfo/id"), "Anna/150%");

  onclickWithFriendMakeRoom_Ack("4824");
  sent.clear();
  tap(SocietyInvitePoPUpObj, "BtnClose");
  run(0.5f);
  EXPECT_TRUE(wasSent("match 35,4823"));
  EXPECT_FALSE(wasSent("match 25,0")) << "the player's own room must stay open";
  EXPECT_TRUE(FriendMatchingObj);

  const auto invite = [&] {
    sent.clear();
    DelayShowSocietyGamePopUp("f1#Mira#3#1@0#4825#2");
    run(0.5f);
  };
  invite();
  tap(SocietyInvitePoPUpObj, "Enter/BtnEnter");
  showChatInvitation("f1#2######2#4825#1", true);  // Mira was away, and closes her room
  run(0.5f);
  EXPECT_TRUE(wasSent("match 25,0"));
  DestroymessageBoxpopup();
  run(0.5f);
  EXPECT_FALSE(FriendMatchingObj) << "must not reopen the player's own room, which was closed to enter Mira's";
  EXPECT_TRUE(BattleSelectPopup);

  onclickWithFriendMatching(Fight::coop);
  invite();
  tap(SocietyInvitePoPUpObj, "NoEnter/BtnNoEnter");
  run(0.5f);
  EXPECT_TRUE(wasSent("chat 110,f1")) << "must decline, even during a search for a partner";

  invite();
  tap(SocietyInvitePoPUpObj, "Enter/BtnEnter");
  enterAIBattle(Fight::coop);  // Mira is away, and the search has continued
  run(0.5f);
  EXPECT_TRUE(wasSent("chat 110,f1") && wasSent("match 25,0"));
}

TEST_F(Entry, UnreachableServerIsReportedToThePlayer) {
  online = false;
  onclickWithFriendPvPEnter(Fight::duel);
  run(10.5f);
  EXPECT_FALSE(messageBoxpopup) << "must not complain before the player has asked for anything";
  tap(BattleSelectPopup, "Makeroom");
  run(9);
  EXPECT_FALSE(messageBoxpopup);
  run(1.5f);
  EXPECT_TRUE(messageBoxpopup);
}

TEST_F(Entry, DelayedMessagesKeepTheirOrder) {
  online = false;
  sent.clear();
  sendMatchRequest(wire::Totalpacket_type_battle::MatchCancel, "");
  run(0.05f);
  sendMatchRequest(wire::Totalpacket_type_battle::pt_CreateFriendRoom, "1");
  run(0.07f);
  online = true;
  run(0.2f);
  EXPECT_EQ(sent, (std::vector<string>{"match 8,", "match 24,1"}));
}

}  // namespace
