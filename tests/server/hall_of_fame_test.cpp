// The hall of fame on the server: rankings and their rewards.
#include "rooms.h"
#include "server/battle_room.h"
#include "server/rankings.h"

using server::Account, server::Number, server::Text;
using std::string;

namespace {

struct Hall : Rooms {
  void SetUp() override {
    Account account = world->accounts.load("A").value();
    account[Text::nickname] = "Mira";
    account[Number::trophy] = 90'000;
    world->accounts.save(account);
  }
  string ask(const string& data) { return a->post(13, data); }
};

TEST_F(Hall, BestPlayersAreListedFirst) {
  const string ranks = ask("GetHallofFameType,4,,");
  EXPECT_NE(ranks.find("192,1,1#90000#Mira#"), string::npos) << ranks;
  EXPECT_NE(ranks.find("192,2,1#90000#Mira#"), string::npos);
  EXPECT_NE(ranks.find("^30#"), string::npos) << "must contain computer players";
  EXPECT_NE(ask("GetHallofFameType,2,,").find("192,4,$"), string::npos)
      << "must report that the player has no co-op score yet";
  EXPECT_NE(ask("GetHallofFameMain,,,").find("191,4,90000#Mira#"), string::npos);
  const auto ranksWithTrophies = [&](const char* id, int64_t trophies) {
    Account account = world->accounts.load(id).value();
    account[Text::nickname] = id;
    account[Number::trophy] = trophies;
    world->accounts.save(account);
    return ask("GetHallofFameType,4,,");
  };
  EXPECT_EQ(ranksWithTrophies("B", 80'000).find("#80000#B#"), string::npos) << "the list of other players must be cached";
  EXPECT_NE(ranksWithTrophies("A", 95'000).find("192,1,1#95000#A#"), string::npos)
      << "the player's own score must be up to date";
}

TEST_F(Hall, DuelsHaveTheirOwnRanking) {
  Account account = world->accounts.load("A").value();
  account[Number::duelsWon] = 90'000;
  world->accounts.save(account);
  const string ranks = a->post(16, "1");
  EXPECT_NE(ranks.find("3,,1#Mira#1#90000#1#2#3#4#5$3,,2#"), string::npos) << ranks;
}

TEST_F(Hall, FirstToReachMilestoneIsKept) {
  const auto change = [&](const char* id, const std::function<void(Account&)>& how) {
    Account account = world->accounts.load(id).value();
    how(account);
    world->accounts.save(account);
    return account;
  };
  change("A", [](Account& account) { account[Number::trophy] = 99'999; });
  world->saveOutcome("A", {server::Fight::duel, server::Ending::won, 3, "B"});
  ask("BattleReward,,,");
  change("B", [](Account& account) {
    account[Text::nickname] = "Otto";
    account[Number::trophy] = 200'000;
  });
  const auto holder = [&](const string& name) { return ask("GetHallofFameRewardData,4,,").find("193,3," + name + "#"); };
  EXPECT_NE(holder("Mira"), string::npos);
  change("A", [](Account& account) { account[Text::nickname] = "Mila"; });
  EXPECT_NE(holder("Mila"), string::npos);
  world->accounts.setNote("first holders", "3#Ada#6#-\n");
  EXPECT_NE(holder("Ada"), string::npos) << "old entries without an account must stay";
  world->accounts.setNote("first holders", "3#Ida#6#C\n");
  EXPECT_NE(holder("Otto"), string::npos) << "a new holder must replace one whose data was deleted";
}

TEST_F(Hall, MilestoneIsPaidOnce) {
  EXPECT_NE(ask("GetHallofFameRewardData,4,,").find("193,2,Mira#"), string::npos);
  Account account = world->accounts.load("A").value();
  account[Number::missionWinCount] = std::exchange(account[Number::trophy], 0);
  world->accounts.save(account);
  EXPECT_NE(ask("GetHallofFameReward,4,2,").find("194,,90000"), string::npos)
      << "must pay for a score that was reached once, even if it has dropped since";
  EXPECT_EQ(world->accounts.load("A")->operator[](Number::crystal), 7);
  EXPECT_NE(ask("GetHallofFameReward,4,2,").find("SVR_TEXT_ALREADYREWARD"), string::npos);
  EXPECT_NE(ask("GetHallofFameReward,4,3,").find("SVR_TEXT_NOTYETREWARD"), string::npos);
}

TEST_F(Hall, EventRanksItsPlayers) {
  EXPECT_NE(ask("GetEventRankinList,1_2026-01-01,,").find("203,1,1$203,2,"), string::npos);
  EXPECT_NE(ask("GetEventRankinList_Group,2,,").find("216,1,2#"), string::npos);
  const server::Board board{server::coop, "2_1970-01-01"};
  world->accounts.setScore(board, "A", 90, time);
  world->accounts.setScore(board, "B", 90, time - 1);
  EXPECT_EQ(world->accounts.rankOn(board, "A"), 2) << "of two equal scores, the earlier one must lead";
  EXPECT_NE(ask("GetEventRankinList_Group,2,,").find("216,3,90#1#Mira#-#1970-01-01 00:16$"), string::npos);
}

}  // namespace
