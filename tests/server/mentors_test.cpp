// Mentors and their pupils, and the rewards for both.
#include "engine/date.h"
#include "engine/format.h"
#include "rooms.h"
#include "server/battle_room.h"

using server::Number, server::Text;

namespace {

struct Mentors : Rooms {
  server::Account account(const Player& player) { return world->accounts.load(player.id).value(); }
  void change(const Player& player, const std::function<void(server::Account&)>& how) {
    server::Account changed = account(player);
    how(changed);
    world->accounts.save(changed);
  }
  std::string codeOf(const Player& player) { return server::item(account(player)[Text::FriendInviteData], 1); }
  std::string ask(Player& player, const std::string& what) {  // returns the header's data, or the refusal
    const std::string answer = player.post(13, "102," + what);
    const std::string_view header = std::string_view(answer).substr(0, answer.find('|'));
    const auto fields = split(header, ',');
    return fields[1] == "False" ? answer.substr(answer.find('|') + 1) : fields.size() > 4 ? std::string(fields[4]) : "";
  }
};

}  // namespace

TEST_F(Mentors, MentorAndPupilAreRewardedTogether) {
  const std::string code = codeOf(*a), unknown = "7,SVR_TEXT_MENTOR_WRONG$";
  EXPECT_NE(ask(*b, "0," + code + ",0"), "") << "a code must not work before its owner has seen it";
  EXPECT_EQ(ask(*a, "1,,"), "0#0&1#-#0#0*3#-#0#0");
  EXPECT_NE(ask(*a, "0," + code + ",0"), "") << "players can't be their own mentor";
  EXPECT_EQ(ask(*b, "0," + code + ",0"), "");
  EXPECT_NE(ask(*b, "0," + code + ",0"), "") << "a pupil can have only one mentor";
  ask(*b, "1,,");
  EXPECT_NE(ask(*a, "0," + codeOf(*b) + ",0"), "") << "a pupil can't be the mentor of their own mentor";

  change(*b, [](server::Account& pupil) { pupil[Number::grade] = 2, pupil[Number::tutorialindex] = 9; });
  world->saveOutcome("A", {server::Fight::coop, server::Ending::open, 12, "B"});
  world->saveOutcome("B", {server::Fight::coop, server::Ending::open, 12, "A"});
  for (Player* player : {a.get(), b.get()}) player->post(13, "getTempBattleReward,,,");
  EXPECT_EQ(ask(*a, "1,,"), "1#0&1#-#0#2*3#-#0#1");
  EXPECT_EQ(ask(*b, "2,,"), "0#1&5#-#0#0*4#-#0#1");
  EXPECT_EQ(ask(*a, "7,,"), "2");
  const int64_t diamonds = account(*a)[Number::crystal];
  ask(*a, "5,1,");
  EXPECT_EQ(account(*a)[Number::crystal], diamonds + 50);
  EXPECT_EQ(ask(*a, "1,,"), "1#0&2#-#0#2*3#-#0#1") << "must show the next level";
  EXPECT_NE(ask(*a, "5,1,"), "") << "must refuse a level that isn't reached yet";
  ask(*b, "6,3,");
  EXPECT_EQ(ask(*b, "2,,"), "0#0&5#-#0#0*4#-#1#1") << "the last level must stay";
}

TEST_F(Mentors, InactivePupilCanBeRemoved) {
  ask(*a, "1,,");
  change(*a, [](server::Account& mentor) {
    for (int i = 0; i < 50; ++i) addItem(mentor.notes["pupils"], '#', i);
  });
  EXPECT_NE(ask(*b, "0," + codeOf(*a) + ",0").find("SVR_TEXT_MENTOR_FULL"), std::string::npos);
  change(*a, [](server::Account& mentor) { mentor.notes.erase("pupils"); });
  ask(*b, "0," + codeOf(*a) + ",0");
  EXPECT_NE(ask(*a, "4," + codeOf(*b) + ","), "") << "a pupil who was here today can't be removed";
  time += 20 * dayMs;
  EXPECT_EQ(ask(*a, "4," + codeOf(*b) + ","), "");
  EXPECT_EQ(ask(*a, "3,,"), "&");
  EXPECT_EQ(account(*b)[Text::FriendInviteMentoData], "0");
  const std::string letters = b->post(20, "0");
  EXPECT_NE(letters.find("LIGHT", letters.find("LIGHT") + 1), letters.npos)
      << "a computer player must offer to be the mentor again";
  EXPECT_EQ(ask(*b, "0," + codeOf(*a) + ",0"), "") << "the pupil must be able to choose another mentor";
}

TEST_F(Mentors, ComputerPlayersCanBeMentors) {
  const std::string letters = a->post(20, "0");
  const size_t code = letters.find("LIGHT");
  ASSERT_NE(code, letters.npos) << letters;
  EXPECT_EQ(ask(*a, "0," + letters.substr(code, 8) + ",0"), "");
  time += 30 * dayMs;
  EXPECT_EQ(ask(*a, "3,,").find("#1970-01-01"), letters.npos) << "computer players must seem to be here daily";
  a->post(13, "FindAI,2,,");  // co-op with the computer
  time += 60 * secondMs;
  a->post(13, "BattleRewardCard,5,,");
  EXPECT_EQ(ask(*a, "2,,"), "0#1&5#-#0#0*4#-#0#1");
}
