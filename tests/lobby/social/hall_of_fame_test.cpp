// Rankings: the hall of fame and the boards of ranking events.
#include "lobby/social/hall_of_fame.h"

#include "core/playerinfo.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "lobby/shell/lobby.h"
#include "net/answers.h"
#include "tests/lobby/lobby_test.h"

using namespace ProcessButton;
using std::string;

namespace {

struct HallOfFame : LobbyTest {
  static void record(const string& fields) { GameManager::ReceiveDataST(fields); }
  static Node window(const char* name) { return uiRoot().find("base").findOptional(string(name) + "(Clone)"); }
  static std::vector<Node> visibleItems(Node grid) {
    auto items = grid.children();
    std::erase_if(items, [](Node item) { return !item.shown(); });
    return items;
  }
};

TEST_F(HallOfFame, TabShowsItsRanking) {
  OnClickHallofFameTempTrophyRank();
  const Node ranks = window("DiceHallOfFame");
  EXPECT_FALSE(ranks.shown()) << "must stay hidden until the answer arrives";
  EXPECT_EQ(newlySent(), std::vector<string>{"13:37,4,,"});
  record("192,0,4$192,1,1#5240#Mira#6#1&0*2&0*3&0*4&0*5&0*^^4#90#Bo#2#1*2*$192,2,250#10#Me#1#1&0*");
  EXPECT_TRUE(ranks.shown() && ranks.shown("AllTap/TrophyTap/TapOn"));
  const auto rows = visibleItems(ranks.find("RankScroll/ScrollView/Grid"));
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0].textOf("RankingText") + rows[1].textOf("RankingText"), "1st4th");
  EXPECT_EQ(rows[0].textOf("UserInfo/ScoreText"), "5,240");
  EXPECT_EQ(rows[0].find("MyDiceGrid").childCount(), 5);
  EXPECT_EQ(rows[1].find("MyDiceGrid").childCount(), 2);
  EXPECT_EQ(ranks.textOf("MyInformation/RankingText"), "+100th");

  tap(ranks, "AllTap/CooperateTap/TapOff");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:37,2,,"});
  record("192,0,2$192,3,1#116#Mira#6#1&0*#-#Bo#2#2&0*#-^2#90#Sol#6#1&0*#-####-$192,4,");
  const auto pairs = visibleItems(ranks.find("RankScroll/ScrollView/Grid"));
  EXPECT_EQ(pairs.at(0).textOf("Cooperate/Partner/PartnerID"), "Bo");
  EXPECT_EQ(pairs.at(1).textOf("Cooperate/Player/MyID"), "Sol") << "players without a partner must be listed, too";
  EXPECT_TRUE(ranks.shown("MyInformation2/Cover")) << "must show that the player has no record yet";
}

TEST_F(HallOfFame, MilestoneRewardsAreClaimedOnce) {
  playerinfo::Data_string[playerinfo::ST_characterdata_string::HallofFameRewardIndex] = "31";
  OnClickHallofFameTempTrophyRank();
  record("192,0,4");
  newlySent();
  onclickHallofFameReward();
  EXPECT_EQ(newlySent(), std::vector<string>{"13:38,4,,"});
  record("193,31,Mira#6#-$193,32,short#1$194,,400");
  const auto rows = window("DiceHallOfFame_Reward").find("ScrollView/Grid").children();
  ASSERT_EQ(rows.size(), 10u);
  EXPECT_TRUE(rows[0].shown("First/FirstPlayer") && rows[1].shown("First/NonPlayer"));
  EXPECT_FALSE(rows[0].shown("BtnReward/BtnRewardGet")) << "must not offer a reward that is already claimed";
  EXPECT_FALSE(rows[2].shown("BtnReward/BtnRewardGet")) << "must not offer a reward that needs 800 trophies";
  tap(rows[1], "BtnReward/BtnRewardGet");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:39,4,32,"});
}

TEST_F(HallOfFame, TheOverviewShowsTheLeaders) {
  onclickHallofFame();
  record("191,4,9#Nobody#1#-$191,0,$191,1,97#Mira$191,4,5240#Mira#6#-");
  const Node boards = window("DiceHallOfFame_Lobby");
  EXPECT_TRUE(boards.shown("PvPWinRate/CoverPvp"));
  EXPECT_EQ(boards.textOf("TrophyStack/TrophyNumber"), "5,240");
  newlySent();
  tap(boards, "PvPWinRate");
  EXPECT_EQ(newlySent(), std::vector<string>{"13:37,1,,"});
}

TEST_F(HallOfFame, TheMapsMenuOpensTheDuelRanking) {
  curUIState = UI_STATE::none;
  ChangeUI(UI_STATE::lobby);
  ChangeUI(UI_STATE::worldmap);
  run(0.1f);
  newlySent();
  const Node bar = lobbyProfile(), list = bar.find("BtnMenu/LobbyMenuPopup");
  tap(bar, "BtnMenu");
  EXPECT_EQ(list.find("Grid").childCount(), 5);
  tap(list, "Grid/Ranking");
  EXPECT_FALSE(list.shown());
  EXPECT_EQ(newlySent(), std::vector<string>{"16:1"});
  GameManager::ReceiveSereverData("16,True|3,,1#Mira#6#1200#1#2#3#4#5$3,,2#Bo#5#900#1#2#3#4#5$");
  const auto rows = visibleItems(window("DiceRanking").find("RankingScrollView/Grid"));
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0].textOf("UserInfo/ScoreText"), "1,200");
  EXPECT_EQ(rows[1].textOf("RankingText") + rows[1].textOf("UserInfo/MyID"), "2ndBo");
}

TEST_F(HallOfFame, EventRanksPlayersAndGroups) {
  record("203,2,1#0#Early");
  record("203,1,1$203,2,1500.7#0#Mira#3$203,3,20#11#Me");
  const Node players = window("GoldEventRankPopUp");
  EXPECT_EQ(players.find("Standings/Grid").childCount(), 1);
  EXPECT_EQ(players.find("Standings/Grid").child(0).textOf("Score"), "1,500");
  EXPECT_FALSE(players.shown("Own/Emblem"));
  string bands;
  for (const Node band : players.find("Rewards/Grid").children()) bands += band.spriteOf("Flag").back();
  EXPECT_EQ(bands, "1234444");
  run(0.1f);
  EXPECT_TRUE(players.shown("Standings") && players.shown("TabRewards/Off"));
  tap(players, "TabRewards");
  EXPECT_TRUE(players.shown("Rewards") && players.shown("TabStandings/Off"));
  EXPECT_FALSE(players.shown("Standings") || players.shown("TabRewards/Off"));

  destroy(players);
  record("216,1,2#200$216,2,116#9#Mira$216,2,50#20#Bo");
  const auto groups = window("DiceRankboard").find("Standings/Grid").children();
  EXPECT_EQ(groups.at(0).textOf("Amount"), "800") << "place 10 of 200 is in the top 5 %";
  EXPECT_EQ(groups.at(1).textOf("Amount"), "400") << "place 21 of 200 is in the top 10.5 %";
}

}  // namespace
