// The game's own tables hold all that the server looks up.
#include <gtest/gtest.h>

#include "engine/format.h"
#include "game.h"

using Number = wire::ST_characterdata_int;

TEST(Content, ServesAPlayerThroughAllClasses) {
  std::vector<std::string> faults;
  const auto before = logs::setSink([&](logs::Level level, std::string_view line) {
    if (level != logs::Level::info) faults.emplace_back(line);
  });
  {
    Game game(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content");
    game.signIn("u1");
    constexpr int milestones = 60;
    const int road = milestones * parseInt(server::item(game.text(wire::ST_characterdata_string::SeasonData), 6));
    const std::string first = "16," + std::to_string(road + 1) + ",,";
    for (const std::string request :
         {"BattleReward,1#1,,", "FindAI,1,,", "BattleReward,0#5,,", first.c_str(), "changedicedeck,1,6,",
          "OnClickDailyQuestButton,0,1,", "FindAI,2,,", "getBuffList,,,", "BattleRewardCard,30,False##ai1,",
          "BattleRewardCardAddReward,30,0", "GetCurrentIdleRewardAmount,,,"})
      EXPECT_TRUE(game.ask(request).header.starts_with("13,True")) << request;
    for (Number rich : {Number::money, Number::crystal, Number::composeStone, Number::fortressTicket})
      game.set(rich, 10000000);
    game.set(Number::tutorialindex, 7);
    for (const char* request : {"questClear,2#4#,1#1#,", "getGuideQuest,,,", "getTutorialCardReward,,,",
                                "OpenCardBox,1,1,"})  // the guide, and the first card box
      EXPECT_TRUE(game.ask(request).header.starts_with("13,True")) << request;
    EXPECT_EQ(game.number(Number::tutorialindex), 9);
    game.set(Number::cardboxpoint, 100);
    EXPECT_TRUE(game.ask("OpenCardBoxSpecial,,,").header.starts_with("13,True"));
    EXPECT_TRUE(game.ask("OpenCardBoxSpecial,,,").header.starts_with("13,False"));
    for (const char* type : {"0", "1"})
      for (const char* wave : {"1", "200"}) {
        game.ask(std::string("32,,") + (*type == '0' ? "1," : "2,"));
        game.now += hourMs;
        EXPECT_TRUE(game.ask(std::string("44,") + wave + "," + type).header.starts_with("13,True"));
      }
    for (const char* request : {"0,0,1,", "1,0,1,0", "5,0,1,0,1#0#"})
      EXPECT_TRUE(game.post(28, request).starts_with("28,True")) << request;
    EXPECT_TRUE(game.post(27, "3,1").starts_with("27,True"));
    EXPECT_TRUE(game.post(25, "1,1").starts_with("25,True"));
    game.set(Number::highTrophy, 20000);
    game.set(Number::trophy, 20000);
    game.ask("FindAI,1,,");
    game.now += minuteMs;
    game.ask("BattleReward,0#9,,");
    EXPECT_EQ(game.number(Number::grade), 20);
    for (int milestone = road + 2; milestone <= road + milestones; ++milestone)
      EXPECT_TRUE(game.ask("GetTrophyReward," + std::to_string(milestone) + ",,").header.starts_with("13,True"))
          << milestone;
  }
  logs::setSink(before);
  EXPECT_EQ(faults, std::vector<std::string>());
}
