// Signing in and loading the account, with a working server and with a faulty one.
#include "battle/modes_live/reconnect.h"
#include "battle/results/coop_result.h"
#include "core/game_data.h"
#include "engine/date.h"
#include "engine/touch.h"
#include "lobby/battle_entry/friend_room.h"
#include "lobby/events/event_quests.h"
#include "lobby/shell/badges.h"
#include "lobby/shell/busy.h"
#include "lobby/social/chat.h"
#include "lobby/social/friends.h"
#include "net/patch.h"
#include "online.h"
#include "recorded_server.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/owner.h"

using playerinfo::ST_characterdata_int;

TEST_F(Online, NewPlayerCanSignInAgain) {
  ASSERT_TRUE(signIn());
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::deck1_5], 5);
  EXPECT_EQ(playerinfo::inventory_Dice.size(), 5);
  EXPECT_GT(GameDataManager::dataversion, 0);
  EXPECT_EQ(ProcessButton::curUIState, ProcessButton::UI_STATE::lobby);

  const std::string player = FileManager::id;
  Loop::reset();
  FileManager::id.clear();
  ASSERT_TRUE(signIn());
  EXPECT_EQ(FileManager::id, player);
}

TEST_F(Online, LogOutClearsPlayerState) {
  ASSERT_TRUE(signIn());
  const std::string earlier = FileManager::id;
  playerinfo::Data_int[ST_characterdata_int::crystal] = 123456;
  *ProcessButton::isBuying = wire::Totalpacket_type::buyGold;
  ProcessButton::FriendMatchingRoomNum = 77;
  (*GameManager::friendDict)["a friend"];
  GameManager::tempBattleInfo = "their battle";
  // The answer arrives after the player has logged out.
  ProcessButton::sendtotalpacket(wire::Totalpacket_type::getTempBattleReward);

  ProcessButton::ChangeUI(ProcessButton::UI_STATE::none);
  GameManager::leaveAccount();
  EXPECT_FALSE(GameManager::instance->connector(KzNetworkHelper::chat).isConnected());
  EXPECT_EQ(playerinfo::inventory_Dice.size(), 0);
  preferences::remove("guest_id");
  FileManager::id.clear();
  ASSERT_TRUE(signIn());
  EXPECT_NE(FileManager::id, earlier);
  EXPECT_EQ(ProcessButton::curUIState, ProcessButton::UI_STATE::lobby);
  EXPECT_NE(playerinfo::Data_int[ST_characterdata_int::crystal], 123456);
  EXPECT_FALSE(*ProcessButton::isBuying);
  EXPECT_EQ(*ProcessButton::FriendMatchingRoomNum, 0);
  EXPECT_TRUE(GameManager::friendDict->empty());
  EXPECT_EQ(*GameManager::tempBattleInfo, "");
}

// Each request of the start fails at first: the connection closes, then a web page arrives, then damaged data.
TEST_F(Online, FailedStartRequestsCanBeRetried) {
  std::map<std::string, int> requests;
  const auto askServer = [this](const wire::Form& form) {
    http::Request request = http::post(server->url() + "/Server.aspx", wire::writeForm(form));
    while (!request.done()) http::pump();
    return request.text();
  };
  std::map<std::string, std::string> answers;  // recorded from the real server
  for (const char* type : {"14", "5", "1"}) {
    wire::Form form{{"data", "0"}, {"type", type}, {"User", "u1"}, {"version", wire::version}, {"clientVersion", "1.0.26"}};
    form["signature"] = wire::signedFor(server->address(), "secret");
    answers[type] = askServer(form);
  }
  RecordedServer bad([&](const wire::Form& form) -> std::string {
    const std::string type = form.at("type");
    if (!answers.contains(type)) return type + ",True";
    const std::string& whole = answers.at(type);
    switch (requests[type]++) {
      case 0: return "";
      case 1: return "<html>No such page</html>";
      case 2: return type == "14" ? whole : whole.substr(0, whole.size() / 2);
      default: return whole;
    }
  });
  connect(bad.url());
  const auto box = [] { return root().findOptional("UI/base/MessagePopup(Clone)"); };
  int messages = 0;
  while (!GameManager::isGameStarted && messages < 10) {
    ASSERT_TRUE(runUntil([&] { return box() || *GameManager::isGameStarted; }));
    if (!box()) break;
    ++messages;
    EXPECT_EQ(box().textOf("ResultMessage"), "Server error");
    box().find("Back (1)").get<TouchArea>()->click();
  }
  EXPECT_EQ(messages, 2 + 3 + 3);
  EXPECT_TRUE(*GameManager::isGameStarted);
  EXPECT_EQ(playerinfo::inventory_Dice.size(), 5);
  faults.clear();
}

TEST_F(Online, EventsChangeWhilePlayerIsOnline) {
  ASSERT_TRUE(signIn());
  run(1);
  const std::string events = ProcessButton::eventPeriods;
  const auto start = [] {
    return std::string(GameDataManager::cell(GameDataManager::EventRankingTemplate_::StartDay, 1)) +
           std::string(GameDataManager::cell(GameDataManager::EventRankingTemplate_::StartDay, 3));
  };
  const std::string ranking = start();
  serverClockOffset = 7 * dayMs;
  EXPECT_TRUE(runUntil([&] { return *ProcessButton::eventPeriods != events; }, 65));
  EXPECT_NE(start(), ranking);
  EXPECT_EQ(ProcessButton::badge(ProcessButton::RedDot::event) > 0, true) << "a quest for returning players must be new";
}

// The player's id and the session's key must not appear in logs, or in files that others can read.
TEST_F(Online, SecretsAreNotLoggedOrReadable) {
  std::string log;
  const auto before = logs::setSink([&](logs::Level, std::string_view text) { log += text; });
  ASSERT_TRUE(signIn());
  restartServer();
  run(16);  // until the connections are lost and restored
  preferences::save();
  logs::setSink(before);
  int found = 0;
  for (const std::string& secret : {FileManager::id, *NetworkManager::authKey}) {
    ASSERT_GE(secret.size(), 16);
    EXPECT_EQ(log.find(secret), std::string::npos);
    for (const auto& folder :
         {files::dataFolder(), std::filesystem::temp_directory_path() / "SecretsAreNotLoggedOrReadable"})
      for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file() || files::read(entry.path()).find(secret) == std::string::npos) continue;
        ++found;
        EXPECT_EQ(entry.status().permissions() & std::filesystem::perms(0077), std::filesystem::perms::none) << entry.path();
      }
  }
  EXPECT_GE(found, 2) << "the secrets must be found in the game's preferences and the server's accounts";
}

TEST_F(Online, DamagedAccountChangesNothing) {
  ASSERT_TRUE(signIn());
  const auto dice = playerinfo::inventory_Dice.size();
  const std::string complete = "1,True|7,,x|Mira|||||||||||||";
  for (const std::string& text :
       {std::string(), std::string("1,True|7|Mira"), complete, std::string("1,True|7|Mira|1#1#3|||||||||||||")})
    EXPECT_FALSE(GameManager::ReceiveUserData(text)) << text;
  EXPECT_EQ(playerinfo::inventory_Dice.size(), dice);
  EXPECT_EQ(playerinfo::Data_int[0], 0);
  faults.clear();
}

TEST_F(Online, ReadsAllPartsOfAccount) {
  ASSERT_TRUE(signIn());
  KzNetworkHelper::SetMatchServerIP("127.0.0.9");
  const std::string head =
      "1,True|7,,-3000000000|Mira,,|12#7#5#34#3#0#0#0#0#5#0#0#0#0#0#16#17,|5#901#2#1#0#0#0#0|101#3#0,102#1#1|secret|u1#u2#1#"
      "77#1|4|boss|events|";
  const std::string tail = "|1#0#0#0#0#0#1#2#1#1#1#0#0#0#0#0#0|5#12#1#3#1#1#0#0|";
  ASSERT_TRUE(GameManager::ReceiveUserData(head + tail + "one&two|12"));
  EXPECT_EQ(playerinfo::Data_int[2], -3000000000);
  EXPECT_EQ(playerinfo::GetInventoryDice(7, playerinfo::ST_Inventory_Dice::exp), "34");
  EXPECT_TRUE(playerinfo::inventory_BigRune.contains(901) && playerinfo::inventory_Rune.contains(102));
  EXPECT_TRUE(playerinfo::inventory_Guardian.contains(1) && playerinfo::inventory_SkinDice.contains(5));
  EXPECT_EQ(*GameManager::currentBattleInfo, "u1#u2#1#77#1");
  EXPECT_EQ(*GameManager::waveFinishCardCount, 4);
  EXPECT_EQ(ProcessButton::lobbyChat->front() + ProcessButton::lobbyChat->back(), "onetwo");
  EXPECT_EQ(*Patch::realTimeVersion, "12");
  EXPECT_EQ(KzNetworkHelper::ip(KzNetworkHelper::chat), server->address())
      << "an empty address must not replace the known one";
  EXPECT_EQ(KzNetworkHelper::ip(KzNetworkHelper::match), "127.0.0.9");
  ASSERT_TRUE(GameManager::ReceiveUserData(head + tail + "three&|12||127.0.0.8"));
  EXPECT_EQ(ProcessButton::lobbyChat->front() + ProcessButton::lobbyChat->back(), "onethree");
  EXPECT_EQ(KzNetworkHelper::ip(KzNetworkHelper::match), "");
  EXPECT_EQ(KzNetworkHelper::ip(KzNetworkHelper::battle), "127.0.0.8");
  faults.clear();  // the lobby can't draw this account's deck
}
