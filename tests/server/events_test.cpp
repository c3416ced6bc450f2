// Events on the server: quests, rankings with prizes by post, and the boss of the week.
#include <gtest/gtest.h>

#include "engine/format.h"
#include "game.h"
#include "tests/full_device.h"

using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;
using wire::BT_;

namespace {

struct Events : testing::Test {
  Game game;
  void SetUp() override {
    goTo("2026-02-02 09:00");  // a Monday
    game.change([](server::Account& account) { account[Text::nickname] = "Mira"; });
  }
  void goTo(const char* date) {
    game.now = parseDate(date);
    game.signIn("u1");
  }
  void win() {
    game.ask("FindAI,1,,");  // against the computer
    game.now += minuteMs;
    game.ask("BattleReward,0#5,,");
  }
};

TEST_F(Events, QuestsStartOnTheirDayAndPayOnce) {
  EXPECT_EQ(game.text(Text::SpecialEvent), "0*1*1#0*2*0");
  EXPECT_EQ(game.text(Text::MonthlyEvent), "0*3*1#0*4*0") << "quests of the second day must not count yet";
  EXPECT_EQ(record(game.ask("OpenEventQuest,2,,"), BT_::UpdateEventQuest, "2"), "-1");
  EXPECT_EQ(record(game.ask("EventQuestReward,0,2,"), BT_::UpdateEventQuest, "2"), "0");
  EXPECT_EQ(game.number(Number::money), 1000);
  for (const char* refused :
       {"EventQuestReward,0,2,", "EventQuestReward,1,2,", "EventQuestReward,9,2,", "EventQuestReward,0,5,"})
    EXPECT_TRUE(game.ask(refused).header.starts_with("13,False")) << refused;
  goTo("2026-02-08 23:59");  // the player has been away
  EXPECT_EQ(game.number(Number::MonthAttendance), 2);
  EXPECT_EQ(game.text(Text::SpecialEvent), "1*1*1#0*2*0");
  EXPECT_EQ(game.text(Text::MonthlyEvent), "0*3*1#0*4*1");
  goTo("2026-02-09 00:01");
  EXPECT_EQ(game.text(Text::SpecialEvent), "0*1*1#0*2*0") << "a new week must reset the quests";
  goTo("2026-03-01 12:00");
  EXPECT_EQ(game.text(Text::MonthlyEvent), "0*3*1#0*4*0");
}

TEST_F(Events, RankingEventPaysByPost) {
  for (int duel = 0; duel < 60; ++duel) win();
  EXPECT_EQ(game.text(Text::RankingEvent), "1_0*5*1&2_");
  EXPECT_EQ(game.number(Number::duelsWon), 60);
  EXPECT_EQ(record(game.ask("GetEventRankinList,1_2026-02-02,,"), BT_::rankingeventdata, "3"), "60#0#Mira");
  EXPECT_EQ(record(game.ask("EventQuestReward,0,4,0"), BT_::UpdateEventQuest, "4"), "0");
  EXPECT_TRUE(game.ask("EventQuestReward,0,4,0").header.starts_with("13,False")) << "must be paid only once";
  const int64_t diamonds = game.number(Number::crystal);
  const std::string data = game.post(5), version = data.substr(data.rfind('|') + 1);
  game.now = parseDate("2026-02-09 00:04");
  {
    const FullDevice full;
    EXPECT_EQ(game.post(2, version), "Service Unavailable") << "prizes must be paid later, when there is room";
  }
  game.now += minuteMs;
  EXPECT_EQ(record(wire::readAnswer(game.post(2, version)), BT_::updatefulldata), "")
      << "the game must reload tables with new dates";
  goTo("2026-02-09 08:00");
  EXPECT_EQ(game.text(Text::RankingEvent), "1_0*5*0&2_");
  const std::string letters = game.post(20);
  EXPECT_NE(letters.find("2#3000#"), std::string::npos) << letters;
  EXPECT_TRUE(game.post(8, "3,").starts_with("8,True"));
  EXPECT_TRUE(game.post(8, "3,").starts_with("8,False"));
  EXPECT_EQ(game.number(Number::crystal), diamonds + 3000);
}

TEST_F(Events, SendsUnclaimedRewardsByPost) {
  for (int duel = 0; duel < 60; ++duel) win();
  const std::string boss = server::item(record(game.ask("getBossEventInfo,,,"), BT_::UpdateBossEventInfo, "1"), 6);
  for (int kill = 0; kill < 10; ++kill) game.ask("addBossMonster," + boss + ",,");
  game.ask("getBossEventReward,0,,");
  game.change([](server::Account& account) {
    account.notes["asked for a review"] = "agreed";
    account[Text::SpecialEvent] += "#0*99*0";  // a quest that the table doesn't contain
  });
  goTo("2026-02-09 08:00");
  const std::string letters = game.post(20);
  EXPECT_EQ(letters.find("#0#1#POST_EVENT"), letters.npos) << letters;
  for (const char* letter : {"2#100#UI_ReviewPopup_Final", "1#1000#POST_EVENT", "2#20#POST_EVENT", "13#20#POST_EVENT"})
    EXPECT_NE(letters.find(letter), std::string::npos) << letter << " in " << letters;
  goTo("2026-02-10 08:00");
  EXPECT_EQ(game.post(20), letters) << "each letter must be sent only once";
}

TEST_F(Events, CountsKillsOfWeeklyBoss) {
  const std::string event = record(game.ask("getBossEventInfo,,,"), BT_::UpdateBossEventInfo, "1");
  const std::string boss = server::item(event, 6);
  for (int kill = 0; kill < 5; ++kill) game.ask("addBossMonster," + boss + ",,");
  game.ask(boss == "4" ? "48,5,," : "addBossMonster,4,,");
  EXPECT_EQ(record(game.ask("getBossEventInfo,,,"), BT_::UpdateBossEventInfo, "2"), "5");
  EXPECT_EQ(record(game.ask("getBossEventReward,0,,"), BT_::UpdateBossEventInfo, "3"), "1#0#0");
  for (const char* refused : {"getBossEventReward,0,,", "getBossEventReward,1,,"})
    EXPECT_TRUE(game.ask(refused).header.starts_with("13,False"));
  goTo("2026-02-09 08:00");
  const auto next = game.ask("getBossEventInfo,,,");
  EXPECT_NE(server::item(record(next, BT_::UpdateBossEventInfo, "1"), 6), boss);
  EXPECT_EQ(record(next, BT_::UpdateBossEventInfo, "2"), "0");
}

TEST_F(Events, NewSeasonResetsTrophyRoad) {
  const std::string season = game.text(Text::SeasonData);
  game.set(Number::trophy, 20);
  game.set(Number::highTrophy, 900);
  game.set(Number::RoyalPassRewardCheck, 1);
  game.change([](server::Account& account) { account[Text::trophyreward] = "0#-1#1"; });
  goTo("2026-04-20 08:00");
  EXPECT_NE(game.text(Text::SeasonData), season);
  EXPECT_EQ(game.number(Number::highTrophy), 20);
  EXPECT_EQ(game.text(Text::trophyreward), "0#1#0");
  EXPECT_EQ(game.number(Number::RoyalPassRewardCheck), 0) << "the season pass must end with its season";
  EXPECT_NE(game.post(20).find("POST_SEASON_TITLE"), std::string::npos)
      << "unclaimed rewards of the old season must come by post";
}

TEST_F(Events, AWrongDateNeitherLosesNorRepeatsRewards) {
  const char* const rightDate = "2026-04-06 00:30";  // first day of a season
  goTo(rightDate);
  for (int duel = 0; duel < 3; ++duel) win();
  for (const char* claimed : {"EventQuestReward,0,2,", "EventQuestReward,0,3,", "EventQuestReward,0,4,0"}) game.ask(claimed);
  game.change([](server::Account& account) {
    account[Number::RoyalPassRewardCheck] = 1;
    account[Text::trophyreward] = account[Text::vipTrophyReward] = "0#-1#-1";
  });
  const auto eventState = [&] {
    std::string all = record(game.ask("GetEventRankinList,1_2026-04-06,,"), BT_::rankingeventdata, "3");
    for (const Number number : {Number::RoyalPassRewardCheck, Number::highTrophy, Number::MonthAttendance})
      all += formatText(" {0}", game.number(number));
    for (const Text text : {Text::trophyreward, Text::vipTrophyReward, Text::SpecialEvent, Text::MonthlyEvent})
      all += " " + game.text(text);
    return all;
  };
  const std::string before = eventState();
  for (const char* const wrong : {"2026-04-05 23:55", "2021-01-01 12:00", "2027-04-05 12:00"}) {
    game.set(Number::coop_enter, 0);
    goTo(wrong);
    EXPECT_EQ(game.number(Number::coop_enter) > 0, std::string_view(wrong) > rightDate)
        << "only a later day must count as a new one";
    goTo(rightDate);
    EXPECT_EQ(eventState(), before) << wrong;
  }
  goTo("2026-04-13 08:00");
  const std::string letters = game.post(20);
  EXPECT_EQ(letters.find("POST_RANKING"), letters.rfind("POST_RANKING")) << "must send one prize: " << letters;
  EXPECT_EQ(letters.find("POST_SEASON"), letters.npos) << "must send no season rewards before the season's end: " << letters;
}

TEST_F(Events, ChangedTablesKeepPlayersProgress) {
  game.change([](server::Account& account) {
    account[Text::RankingEvent] += "&99_0*1*0";                             // an event that the table doesn't contain
    server::setItem(account[Text::SeasonData], 6, "7");                     // a season road that the tables don't have
    account[Text::trophyreward] = account[Text::vipTrophyReward] = "0#-1";  // and a road that was shorter
    account[Number::RoyalPassRewardCheck] = 1;
  });
  goTo("2026-02-03 08:00");
  EXPECT_TRUE(game.ask("BattleReward,0#7,,").header.starts_with("13,True"));
  EXPECT_EQ(game.number(Number::RoyalPassRewardCheck), 1);
  EXPECT_EQ(server::item(game.text(Text::SeasonData), 6), "0") << "must select an existing road";
}

TEST_F(Events, ReviewIsRequestedAndRewardedOnce) {
  const auto reviewRecord = [&](const std::string& request) { return record(game.ask(request), BT_::showReaction, "27"); };
  game.change([](server::Account& account) { account[Number::tutorialindex] = 9; });
  EXPECT_TRUE(game.ask("AttendReviewEvent,1,,").header.starts_with("13,False"))
      << "the game must not accept an answer before the question";
  win();
  win();
  game.ask("FindAI,1,,");
  game.now += minuteMs;
  EXPECT_EQ(reviewRecord("BattleReward,0#5,,"), "0");
  EXPECT_EQ(reviewRecord("AttendReviewEvent,1,,"), "1");
  const int64_t diamonds = game.number(Number::crystal);
  for (int i = 0; i < 2; ++i) game.ask("AttendReviewEvent,3,,");
  EXPECT_EQ(game.number(Number::crystal), diamonds + 100);
}

}  // namespace
