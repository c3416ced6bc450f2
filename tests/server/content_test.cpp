// The game's real tables must contain everything that the server looks up.
#include <gtest/gtest.h>

#include "core/game_data.h"
#include "engine/files.h"
#include "engine/format.h"
#include "game.h"
#include "server/content.h"

using Number = wire::ST_characterdata_int;

const auto shipped = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";

TEST(Content, CoversAllPlayerClasses) {
  std::vector<std::string> faults;
  const auto before = logs::setSink([&](logs::Level level, std::string_view line) {
    if (level != logs::Level::info) faults.emplace_back(line);
  });
  {
    Game game(shipped);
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
                                "OpenCardBox,1,1,"})  // guide quests and the first card box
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
    for (const char* request : {"5,0,1,0,", "0,0,1,", "1,0,1,0", "0,1,2,"})
      EXPECT_TRUE(game.post(28, request).starts_with("28,True")) << request;
    const int64_t stones = game.number(Number::composeStone);
    game.post(28, "1,0,1,1");
    EXPECT_EQ(game.number(Number::composeStone), stones - 1) << "guardians cost gold and a stone";
    EXPECT_EQ(game.text(wire::ST_characterdata_string::punitiveGuardian), "1#2#0#0#0#0#0#0#0#0#")
        << "all guardians that the player owns must join the battle";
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

TEST(Content, QuestsAreAlwaysPossible) {
  Game game(shipped);
  game.signIn("u1");
  game.change([](server::Account& account) {
    account[Number::grade] = account[Number::tutorialindex] = 9;
    account[Number::money] = 0;
    account[Number::castleLv] = 50;
    account[Number::curguidequestindex] = 8;
    account[Number::curguidequestvalue] = 1;
  });
  game.ask("getGuideQuest,,,");
  EXPECT_EQ(game.number(Number::curguidequestvalue), 1)
      << "a quest to upgrade the castle must count as done if the castle has its highest level";
  const auto upgradesIn = [&](int days) {
    int count = 0;
    for (; days > 0; --days) {
      game.now += dayMs;
      count += game.text(wire::ST_characterdata_string::dailyQuestInfo).find("#0*16*") != std::string::npos;
    }
    return count;
  };
  EXPECT_EQ(upgradesIn(30), 0) << "must not ask for upgrades that the player can't pay";
  game.change([](server::Account& account) {
    account[Number::money] = 1000;
    account.dice.rows[0][wire::ST_Inventory_Dice::exp] = "1000";
  });
  EXPECT_GT(upgradesIn(30), 0);
}

TEST(Content, WrongTablesLockNobodyOutAndGiveNothingAway) {
  const auto folder = std::filesystem::temp_directory_path() / ("wrong_tables_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  std::filesystem::copy(shipped / "data", folder / "data", std::filesystem::copy_options::recursive);
  const auto change = [&](const char* table, std::string_view from, std::string_view to) {
    const auto file = folder / "data/tables" / table;
    std::string text = files::read(file);
    text.replace(text.find(from), from.size(), to);
    files::write(file, text);
  };
  change("StoreTemplate.csv", "os_systemdataTemplate,StoreSpecial_Item,2,50,",
         "os_systemdataTemplate,StoreSpecial_Item,2,,");
  change("StoreTemplate.csv", "StoreChest_Item,2,100,", "StoreChest_Item,2,,");
  change("GoldStoreTemplate.csv", ",1,1000,", ",1,\"1,000\",");
  std::vector<std::string> faults;
  const auto before = logs::setSink([&](logs::Level, std::string_view line) { faults.emplace_back(line); });
  EXPECT_TRUE(GameDataManager::LoadGameData(server::Content(folder / "data").gameData()))
      << "games must be able to read them";
  Game game(folder);
  game.signIn("u1");
  for (const char* free : {"buyGold,21,systemdata,", "OpenChestBox,41,1,"})
    EXPECT_TRUE(game.ask(free).header.starts_with("13,False")) << free;
  logs::setSink(before);
  EXPECT_NE(std::ranges::find(faults, "GoldStoreTemplate row 1 has 11 cells instead of 10"), faults.end());
  std::filesystem::remove_all(folder);
}
