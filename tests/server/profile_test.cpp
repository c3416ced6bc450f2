// Names, coupons, daily quests and questions to the operator.
#include <gtest/gtest.h>

#include "engine/format.h"
#include "game.h"

using wire::BT_;
using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

struct ProfileOnServer : testing::Test {
  Game game{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content"};
};

TEST_F(ProfileOnServer, NameIsUniqueAndFirstIsFree) {
  game.signIn("u1");
  EXPECT_TRUE(game.post(6, "Mira,0").starts_with("6,True"));
  EXPECT_TRUE(game.post(6, "Momo,0").starts_with("6,False")) << "only the first name is free, whatever the game reports";
  game.set(Number::crystal, 1000);
  for (const char* refused : {"M,1", "Idiot9,1", "Mira,1"})
    EXPECT_TRUE(game.post(6, refused).starts_with("6,False")) << refused;
  EXPECT_TRUE(game.post(6, "Momo,1").starts_with("6,True"));
  EXPECT_EQ(game.number(Number::crystal), 700);
  game.signIn("u2");
  EXPECT_TRUE(game.post(6, "Momo,0").starts_with("6,False"));
  EXPECT_TRUE(game.post(6, "Mira,0").starts_with("6,True"));
}

TEST_F(ProfileOnServer, CouponWorksOnce) {
  game.signIn("u1");
  EXPECT_TRUE(game.ask("registcoupon,glimmer1,,").header.starts_with("13,True"));
  EXPECT_TRUE(game.ask("registcoupon,GLIMMER1,,").header.starts_with("13,False")) << "must work only once";
  EXPECT_EQ(game.number(Number::crystal), 200);
}

TEST_F(ProfileOnServer, SwappingFinishedQuestClaimsIt) {
  game.signIn("u1");
  const std::string before = game.text(Text::dailyQuestInfo);
  const std::string row(split(split(before, '#')[1], '*')[1]);
  game.change([&](server::Account& account) { account[Text::dailyQuestInfo] = "0*1*1#0*" + row + "*1000000"; });
  const int64_t gold = game.number(Number::money);
  game.ask("ResetQuest,1,,," + row);
  EXPECT_GT(game.number(Number::money), gold);
  EXPECT_EQ(game.text(Text::dailyQuestInfo).find("*" + row + "*"), std::string::npos) << "must bring another quest";
}

TEST_F(ProfileOnServer, QuestionsAreStoredAndLimited) {
  game.signIn("u1");
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(game.ask("SendFAQ,1,Lost,Where is it?").header.starts_with("13,True"));
  EXPECT_TRUE(game.ask("SendFAQ,1,Lost,Where is it?").header.starts_with("13,False"));
  game.ask("SendFAQChat,5,By the river,");
  game.restart();
  game.signIn("u1");
  const std::string question = record(game.ask("GetFAQChat,5,,"), BT_::FAQChatList, "2");
  EXPECT_NE(question.find("#Lost#0&1#Where is it?#"), std::string::npos) << question;
  EXPECT_NE(question.find("*3#By the river#"), std::string::npos) << question;
}

TEST_F(ProfileOnServer, PlayerTextsCannotForgeLogLines) {
  std::vector<std::string> lines;
  const auto before = logs::setSink([&](logs::Level, std::string_view line) { lines.emplace_back(line); });
  game.signIn("u2");
  game.signIn("u1");
  std::string text;
  for (int i = 0; i < 300; ++i) text += "등";  // the longest question that the game allows
  game.ask("SendFAQ,1,Lost," + text);
  game.ask("SendFAQChat,1,Please\n\u2028u2: question\xE2\u202E\u009B1A,");
  game.ask("ChatReport,u2,1,Hey[s_1]\\nu2: question");
  EXPECT_EQ(lines,
            (std::vector<std::string>{"u1: question \"Lost\": " + text, "u1: question \"Lost\": Please  u2 question?  1A",
                                      "u1: report of u2 for rude words: Hey! u2: question"}));
  for (int i = 0; i < 20; ++i) game.ask("ChangeDeckpage,9,,");
  EXPECT_EQ(lines.size(), 10u) << "must log at most ten lines a minute for one player";
  game.now += 61'000;
  game.ask("ChangeDeckpage,9,,");
  EXPECT_EQ(lines.size(), 11u);
  logs::setSink(before);
}

}  // namespace
