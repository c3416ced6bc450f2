// The preparation of a co-op battle: the dice of the week, and changes to the deck.
#include "lobby/battle_entry/coop_preparation.h"

#include "engine/date.h"
#include "engine/touch.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/battle_entry/entry_deck.h"
#include "lobby/battle_entry/friend_room.h"
#include "net/server_clock.h"
#include "tests/game_test.h"
#include "tests/modes_local/fighters.h"
#include "ui/loaders.h"
#include "ui/requests.h"

using namespace ProcessButton;
using playerinfo::ST_Inventory_Dice;

namespace {

// The deck holds dice 1 to 5, of which the third is awakened to kind 53. Dice 6, 7 and 20 aren't in the deck.
struct Preparation : GameTest {
  std::vector<std::string> sent;

  void SetUp() override {
    GameTest::SetUp();
    makeAccount();
    playerinfo::inventory_Dice[3][ST_Inventory_Dice::awake] = "53";
    for (const int kind : {6, 7, 20}) {
      auto& row = playerinfo::inventory_Dice[100 + kind];
      row[ST_Inventory_Dice::id] = std::to_string(kind);
      row[ST_Inventory_Dice::diceClass] = "4";
    }
    connections.SendPacket = [this](PACKETTYPE, const std::string& data, bool) { sent.push_back(data); };
    Matchingobj = GetPrefabs("Dice/Prepare_cooperation");
    fillPreparation();
  }
  void TearDown() override {
    connections = {};
    playerinfo::reset();
    GameTest::TearDown();
  }
  static Node slot(int i) { return Matchingobj.find("MyDeck/MyHero").child(i); }
  static void tap(Node button) { button.get<TouchArea>()->click(); }
};

TEST_F(Preparation, DiceOfTheWeekRaiseReward) {
  const struct {
    const char* list;
    int listed;
    std::string inDeck;  // slots of the listed dice
    const char *count, *reward;
  } cases[] = {{"0#0#0#2#7", 2, "1", "1", "Reward +10%"},
               {"0#0#0#53##20#1", 3, "02", "2", "Reward +20%"},
               {"0#0#0#20#7", 2, "", "0", "Reward +0%"},
               {"0#0#0#1", 0, "", nullptr, "+ 0%"}};
  for (const auto& c : cases) {
    ShowBuffPick(c.list);
    run(0.1f);
    EXPECT_EQ(Matchingobj.find("BanPick/BanHero").childCount(), c.listed) << c.list;
    EXPECT_EQ(Matchingobj.shown("BanPick/NoBanPick"), c.listed == 0) << c.list;
    EXPECT_EQ(Matchingobj.textOf("PlayerBanned/Penalty"), c.reward) << c.list;
    if (!c.count) continue;
    EXPECT_EQ(Matchingobj.textOf("PlayerBanned/PlayerHeroNumber"), c.count) << c.list;
    std::string marked;
    for (int i = 0; i < 5; ++i)
      if (slot(i).shown("Banned")) marked += std::to_string(i);
    EXPECT_EQ(marked, c.inDeck) << c.list;
  }
}

TEST_F(Preparation, DieIsSelectedAndThenItsSlot) {
  EXPECT_EQ(slot(4).textOf("Label (1)"), "Frostflake") << "must be shown before the server answers";
  ShowBuffPick("0#0#0#2#7");
  tap(Matchingobj.find("PlayerBanned/ChangeBtn/Change1/BtnChange"));
  const Node list = CollectionBoxObj.find("Scroll/Grid/CurrentDice");
  ASSERT_EQ(list.childCount(), 3);
  EXPECT_TRUE(!list.child(0).shown("Banned") && list.child(2).shown("Banned"))
      << "must be in the order 20, 6, 7, as 20 has a higher grade";
  tap(slot(1));  // no die is selected yet
  EXPECT_TRUE(sent.empty());
  tap(list.child(1));
  tap(slot(1));
  tap(slot(2));  // has no effect, as the selected die is already in a slot
  EXPECT_EQ(sent, std::vector<std::string>{"72,11,106,"});
  EXPECT_FALSE(CollectionBoxObj.shown("SelectDice"));

  ChangeDeck(2);
  EXPECT_EQ(sent.back(), "6,2,,");
  EXPECT_EQ(CollectionBoxObj.find("Scroll/Grid/CurrentDice").childCount(), 8)
      << "the second page is empty, so all dice must be offered";
}

TEST_F(Preparation, InvitationShowsADeckThatCanBeChanged) {
  SocietyInvitePoPUpObj = GetPrefabs("DiceFriend/DiceGameInvite");
  ShowMyDice_Friend(1);
  tap(SocietyInvitePoPUpObj.find("PlayerDeck/ChangeBtn/Change1/BtnChange"));
  EXPECT_FALSE(CollectionBoxObj.shown("TopTexture/AllChange"));
  tap(CollectionBoxObj.find("Scroll/Grid/CurrentDice").child(0));
  tap(SocietyInvitePoPUpObj.find("PlayerDeck/MyDeck/MyHero/Dice_Collect (4)"));
  EXPECT_EQ(sent, std::vector<std::string>{"106,14,120,"});
}

TEST_F(Preparation, WeekEndsOnSundayNightInServerTime) {
  constexpr int hour = 3600;
  const struct {
    const char* now;
    int ahead;  // hours by which the server's clock is ahead
    const char *end, *left;
  } cases[] = {{"2026-01-04 10:00", 0, "2026-01-04 23:59:59", "Ends in 13:59:5"},
               {"2026-01-05 00:00", 0, "2026-01-11 23:59:59", "Ends in 6d 23:59:5"},
               {"2026-01-05 08:00", -9, "2026-01-04 23:59:59", "Ends in 0:59:5"},
               {"2026-01-10 23:00", 0, "2026-01-11 23:59:59", "Ends in 1d 0:59:5"}};
  ShowBuffPick("0#0#0#2#7");
  for (const auto& c : cases) {
    Clock::setDeviceDate(parseDate(c.now));
    GameManager::DiffTime = c.ahead * hour;
    EXPECT_EQ(formatDate(getweekEndDay()), c.end);
    run(1.1f);
    EXPECT_TRUE(Matchingobj.textOf("BanPick/LastTime").starts_with(c.left)) << Matchingobj.textOf("BanPick/LastTime");
  }
}

}  // namespace
