// Requests of a player from sign-in to a battle's result.
#include <gtest/gtest.h>

#include "engine/date.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/hash.h"
#include "game.h"
#include "server/standing.h"

using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;
using wire::BT_;

namespace {

class Player : public testing::Test {
 protected:
  Player() { game.signIn("u1"); }
  ~Player() override { logs::setSink(before); }

  wire::Answer win() {
    game.ask("FindAI,1,,,m");
    game.now += minuteMs;
    return game.ask("BattleReward,0#7,,Ember#420#1500#1*0&2*0&3*0&4*0&5*0&#ai1,m");
  }

  double strength(const char* mode) {  // average strength of an opponent's deck, in levels of common dice
    const std::string profile = record(game.ask(mode), BT_::EnterPVP_AI);
    double sum = 0;
    for (size_t die = 0; die < 5; ++die)
      sum += parseInt(server::item(profile, 7 + 7 * die, '^')) +
             server::rarityLevelBonus(tables, std::string(server::item(profile, 6 + 7 * die, '^')));
    return sum;
  }

  void setDiceLevels(const std::string& level) {
    game.change([&](server::Account& account) {
      for (server::Row& die : account.dice.rows) die[server::Dice::diceClass] = level;
    });
  }

  logs::Sink before = logs::setSink([](logs::Level, std::string_view) {});
  Game game;
  const server::Content tables{game.content / "data"};
};

}  // namespace

TEST_F(Player, ComputerOpponentHasCompleteDeck) {
  for (const char* mode : {"FindAI,1,,,m", "FindAI,2,,,m"}) {
    const std::string profile = record(game.ask(mode), BT_::EnterPVP_AI);
    const auto fields = split(profile, '^');
    ASSERT_EQ(fields.size(), 54u);
    std::set<std::string_view> kinds;
    for (size_t die = 0; die < 5; ++die) kinds.insert(fields[6 + 7 * die]);
    EXPECT_EQ(kinds.size(), 5u);
    EXPECT_NE(fields[0], "");
  }
}

TEST_F(Player, WinsAboutTwoThirdsOfDuels) {
  const auto duel = [&](bool lost, int64_t time = minuteMs) {
    game.ask("FindAI,1,,,m");
    game.now += time;
    game.ask(lost ? "BattleReward,1,,,m" : "BattleReward,0,,,m");
  };
  game.set(Number::tutorialindex, 9);
  setDiceLevels("13");
  for (int victories = 0; victories < 5; ++victories) duel(false);
  EXPECT_EQ(strength("FindAI,1,,,m"), 65) << "opponents must not get stronger for beginners";
  game.set(Number::trophy, 2000);
  for (const int strongest : {50, 80}) {  // strength of the strongest opponent that the player can beat
    int won = 0;
    for (int duels = 0; duels < 90; ++duels) {
      const bool lost = strength("FindAI,1,,,m") > strongest;
      duel(lost);
      won += !lost;
    }
    EXPECT_NEAR(won, 60, 5) << strongest;
  }
  const double before = strength("FindAI,1,,,m");
  EXPECT_GT(before, 75);
  duel(true, 0);
  EXPECT_EQ(strength("FindAI,1,,,m"), before) << "giving up at once must not lead to weaker opponents";
  EXPECT_EQ(strength("FindAI,2,,,m"), 65) << "co-op partners must keep their strength";
  game.set(Number::grade, 4);
  EXPECT_EQ(strength("FindAI,1,,,m"), 65)
      << "opponents must not get stronger for a player who falls back to the beginners' class";
  setDiceLevels("2");
  for (int defeats = 0; defeats < 5; ++defeats) duel(true);
  EXPECT_EQ(strength("FindAI,1,,,m"), 5) << "no die may be below its first level";
}

TEST_F(Player, MeetsEquallyStrongDecks) {
  setDiceLevels("13");
  EXPECT_EQ(strength("FindAI,1,,,m"), 65);
  setDiceLevels("1");
  game.change([](server::Account& account) { account.dice.rows[0][server::Dice::diceClass] = "13"; });
  EXPECT_EQ(strength("FindAI,1,,,m"), 17) << "one upgraded die must lead to one upgraded die of the opponent";
  setDiceLevels("2");
  game.change([](server::Account& account) { account.dice.rows[0][server::Dice::id] = "8"; });
  EXPECT_EQ(strength("FindAI,1,,,m"), 11) << "a rare die must count more than its level";
}

TEST(Opponent, HasAwakenedDiceIfPlayerDoes) {
  Game game(files::shippedFolder());
  game.signIn("u1");
  const server::Content tables(game.content / "data");
  game.change([&](server::Account& account) {
    for (int kind = 51; server::Row & die : account.dice.rows)
      die[server::Dice::id] = std::to_string(kind++), die[server::Dice::diceClass] = "14";
  });
  const std::string profile = record(game.ask("FindAI,1,,,m"), BT_::EnterPVP_AI);
  for (size_t die = 0; die < 5; ++die) {
    const int kind = parseInt(server::item(profile, 6 + 7 * die, '^'));
    EXPECT_EQ(tables.number(server::diceTemplate_::grade, kind), 5) << kind;
    EXPECT_EQ(server::item(profile, 7 + 7 * die, '^'), "14");
  }
}

TEST_F(Player, IsPaidOncePerBattle) {
  game.set(Number::tutorialindex, 9);
  EXPECT_EQ(win().header, "13,True,5,30,100,0,0,0,0,0,0,0,1,0,30");
  EXPECT_EQ(game.ask("BattleReward,0#7,,,m").header, "13,False,5");
  EXPECT_EQ(win().header, "13,True,5,30,100,0,1,10,0,0,0,0,2,0,31");
  game.ask("FindAI,1,,,m");
  game.now += minuteMs;
  EXPECT_EQ(game.ask("BattleReward,1#2,,,m").header, "13,True,5,-15,20,0,0,0,0,0,0,0,0,1,-15");
  EXPECT_EQ(game.number(Number::money), 230);
  EXPECT_EQ(game.number(Number::highTrophy), 61);
  game.set(Number::trophy, 90);
  EXPECT_EQ(record(win(), BT_::showReaction, "12"), "1#1#2");
  EXPECT_EQ(game.number(Number::grade), 2);
}

TEST_F(Player, IsPaidForLateResults) {
  game.set(Number::tutorialindex, 9);
  game.ask("FindAI,1,,,first");
  game.now += minuteMs;
  game.ask("FindAI,1,,,second");
  game.now += 20 * secondMs;
  EXPECT_TRUE(game.ask("BattleReward,0#7,,,first").header.starts_with("13,True,5,30,"));
  game.now += minuteMs;
  EXPECT_TRUE(game.ask("BattleReward,0#7,,,second").header.starts_with("13,True,5,30,"));
  EXPECT_EQ(game.ask("BattleReward,0#7,,,second").header, "13,False,5");
  game.ask("FindAI,1,,,fifth");
  game.now -= secondMs;  // the machine has restarted, and its steady clock with it
  EXPECT_TRUE(game.ask("BattleReward,0#7,,,fifth").header.starts_with("13,True,5,30,")) << "must pay after a restart";

  game.set(Number::fortressTicket, 3);
  for (int i = 0; i < 2; ++i) game.ask("startRandomTotalWar,,2,,third");  // the game was closed before the battle opened
  EXPECT_EQ(game.number(Number::fortressTicket), 2) << "one war must cost only one ticket";
  game.now += minuteMs;
  game.ask("startRandomTotalWar,,1,,fourth");  // on another device
  EXPECT_EQ(game.number(Number::fortressTicket), 1)
      << "must cost another ticket, as the result of the previous war may still arrive";
  for (const char* duel : {"a", "b", "c"}) game.ask(formatText("FindAI,1,,,{0}", duel));
  game.now += minuteMs;
  for (const char* war : {"BattleRewardTotalWar,5,0,,fourth", "BattleRewardTotalWar,5,1,,third"})
    EXPECT_NE(record(game.ask(war), BT_::showReaction, "19"), "none") << war;
}

TEST_F(Player, PaidVictoriesAreLimitedPerDay) {
  game.set(Number::tutorialindex, 9);
  for (int duel = 0; duel < 300; ++duel) win();
  EXPECT_EQ(game.ask("GetBattleRecord,,,").records.size(), 22u) << "twenty battles between the first and the last record";
  const int64_t trophies = game.number(Number::highTrophy);
  EXPECT_GT(trophies, 3000);
  win();
  EXPECT_EQ(game.number(Number::highTrophy), trophies);
  game.now += dayMs;
  win();
  EXPECT_GT(game.number(Number::highTrophy), trophies);
}

TEST_F(Player, IsNotPaidForTooShortBattles) {
  game.set(Number::tutorialindex, 9);
  game.ask("FindAI,1,,,m");
  game.now += 20 * secondMs;
  EXPECT_EQ(game.ask("BattleReward,0#7,,,m").header, "13,True,5,0,0,0,0,0,0,0,0,0,0,0,0")
      << "a duel that is shorter than its first wave must pay nothing";
  game.set(Number::trophy, 40);
  game.ask("FindAI,1,,,m");
  game.now += 25 * secondMs;
  EXPECT_EQ(game.ask("BattleReward,1#1,,,m").header, "13,True,5,-15,0,0,0,0,0,0,0,0,0,1,-15")
      << "giving up in the first wave must count as a defeat";
  const auto goldOfDefeat = [&](int seconds) {
    const int64_t before = game.number(Number::money);
    game.ask("FindAI,1,,,m");
    game.now += seconds * secondMs;
    game.ask("BattleReward,1#1,,,m");
    return game.number(Number::money) - before;
  };
  for (int defeat = 0; defeat < 10; ++defeat) EXPECT_EQ(goldOfDefeat(40), 20);
  EXPECT_EQ(goldOfDefeat(40), 0) << "repeated giving up must not pay more than playing";
  EXPECT_EQ(goldOfDefeat(70), 20);
  game.ask("FindAI,2,,,m");
  game.now += minuteMs;
  game.ask("BattleRewardCard,10000,False##ai2,,m");
  EXPECT_EQ(game.number(Number::highWave), 7);
  game.ask("startRandomTotalWar,,2,,m");
  game.now += minuteMs;
  EXPECT_TRUE(record(game.ask("BattleRewardTotalWar,100000,1,,m"), BT_::showReaction, "19").starts_with("1*700&"))
      << "must not believe this wave, as nobody can pass the fifth one in this time";
  EXPECT_EQ(wire::readAnswer(game.post(27, "3,1")).header, "27,True");
  EXPECT_EQ(wire::readAnswer(game.post(27, "3,2")).header, "27,False");
  game.ask("FindAI,2,,,m");
  game.now += 10 * hourMs;
  game.ask("BattleRewardCard,10000,False##ai2,,m");
  EXPECT_EQ(game.number(Number::highWave), 29) << "must not believe this stage, as new dice can't get that far";
}

TEST_F(Player, CoopBattleCostsTicketAndPaysOnce) {
  game.set(Number::tutorialindex, 9);
  game.set(Number::coop_enter, 2);
  game.set(Number::premiumPlus, 1);
  const auto play = [&] {
    game.ask("FindAI,2,,,m");
    game.now += minuteMs;
    return game.ask("BattleRewardCard,3,False##ai2,,m").header;
  };
  EXPECT_EQ(play(), "13,True,35,3,3") << "the pass must double the keys of one battle a day";
  EXPECT_EQ(game.ask("BattleRewardCard,3,False##ai2,,m").header, "13,False,35");
  game.ask("getTempBattleReward,1,,");
  EXPECT_EQ(game.number(Number::card), 0)
      << "must not pay yet, as the player's own claim may still arrive and ask for extra uses";
  for (int i = 0; i < 2; ++i) game.ask("BattleRewardCardAddReward,3,1,,m");
  EXPECT_EQ(game.number(Number::card), 6) << "must pay no extra uses without VIP";
  EXPECT_EQ(game.number(Number::coop_enter), 1);
  EXPECT_EQ(play(), "13,True,35,3,0");
  game.now = parseDate("2026-01-31 23:59:30");
  EXPECT_EQ(play(), "13,True,35,3,0") << "a battle that has begun must be paid, even if no ticket is left";
  EXPECT_EQ(game.number(Number::coop_enter), 3) << "the new day's tickets must stay";
}

TEST_F(Player, TutorialAdvancesStepByStep) {
  EXPECT_TRUE(game.ask("BattleReward,1#1,,").header.starts_with("13,True,5,30,"))
      << "must be paid, although the server doesn't know the opponent of the first battle";
  EXPECT_EQ(game.number(Number::tutorialindex), 1);
  win();
  EXPECT_EQ(record(game.ask("GetTrophyReward,1,,"), BT_::UpdateRewardList), "");
  EXPECT_EQ(game.number(Number::tutorialindex), 3);
  EXPECT_NE(game.dice().find(",7#6#1#0"), std::string::npos) << "the new die must have key 6";
  EXPECT_EQ(record(game.ask("changedicedeck,1,6,"), BT_::characterdata_int, "11"), "6");
  EXPECT_EQ(
      record(game.post(6, "Mira,0").empty() ? wire::Answer{} : game.ask("GetTrophyReward,1,,"), BT_::SimpleTextMessage), "");
  EXPECT_EQ(game.text(Text::nickname), "Mira");
  EXPECT_EQ(game.number(Number::tutorialindex), 5);
  EXPECT_EQ(game.number(Number::PvPCount), 0) << "the tutorial's battles must not count as duels";
  win();
  game.ask("FindAI,2,,,m");
  game.now += 5 * minuteMs;
  EXPECT_EQ(game.ask("BattleRewardCard,15,False##ai2,Ember#420#1500#1*2*#ai2,m").header, "13,True,35,20,0");
  EXPECT_EQ(game.ask("BattleRewardCardAddReward,15,0,,m").header, "13,True,79");
  EXPECT_EQ(game.ask("BattleRewardCardAddReward,15,0,,m").header, "13,True,79") << "the same reward must not be paid twice";
  EXPECT_EQ(game.number(Number::card), 20);
  EXPECT_EQ(game.number(Number::CoopMark), 2);
  EXPECT_GT(game.number(Number::PenaltyMaterial), 0) << "dice of the week must earn bricks, and any deck has at least two";
  EXPECT_EQ(game.ask("getTutorialCardReward,,,").header, "13,True,77");
  EXPECT_EQ(game.number(Number::tutorialindex), 8);
}

TEST_F(Player, CanChangeDeck) {
  EXPECT_EQ(record(game.ask("changedicedeck,0,3,"), BT_::characterdata_int, "10"), "3");
  EXPECT_EQ(game.number(Number::deck1_3), 1) << "the die must swap its place with the one that it replaces";
  EXPECT_EQ(game.ask("changedicedeck,0,99,").header, "13,False,2");
  EXPECT_EQ(game.ask("changedicedeckInBuff,24,1,").header, "13,True,72");
  EXPECT_EQ(game.ask("changedicedeckInBuff,25,1,").header, "13,False,72") << "must refuse a slot that doesn't exist";
  EXPECT_EQ(game.ask("selectCastle,1,,").header, "13,True,42");
}

TEST_F(Player, DeckHoldsEachKindOnce) {
  const auto deck = [&] {
    std::vector<int64_t> keys;
    for (int i = 0; i < 5; ++i) keys.push_back(game.number(Number(int(Number::deck1_1) + i)));
    return keys;
  };
  using Keys = std::vector<int64_t>;
  // A rented die of a kind that the player also owns.
  game.change([](server::Account& account) { account.dice.add({"1", "9", "1"}); });
  game.ask("changedicedeck,2,9,");
  EXPECT_EQ(deck(), (Keys{3, 2, 9, 4, 5}));
  game.set(Number::deck1_5, 1);  // older decks may hold a die twice
  game.ask("changedicedeck,0,1,");
  EXPECT_EQ(deck(), (Keys{1, 2, 3, 4, 5}));
}

TEST_F(Player, ExpiredRentedDieIsReplacedInDeck) {
  for (const auto& [kind, successor] : {std::pair("6", 10), {"8", 11}}) {
    game.change([&](server::Account& account) {
      account.dice.rows.resize(5);
      account.dice.add({"6", "10", "3"});
      account.dice.add({"7", "11", "9"});
      account.dice.add({kind, "12", "7"})[wire::ST_Inventory_Dice::period] = formatDate(game.now);
      account[Number::deck1_1] = 12;
    });
    game.ask("checkPeriodDice,,,");
    EXPECT_EQ(game.number(Number::deck1_1), successor) << kind;
  }
}

TEST_F(Player, CanFillDeckWithDiceOfTheWeek) {
  game.change([](server::Account& account) {
    for (const char* key : {"6", "7", "8"}) account.dice.add({key, key, "1"});  // with these, the player owns all kinds
  });
  const auto answer = game.ask("getBuffList,,,");
  const auto found = std::ranges::find(answer.records, int(BT_::UpdateBuffinfo), &wire::Record::type);
  ASSERT_NE(found, answer.records.end());
  std::set<int64_t> week, deck;
  for (const auto kind : split(found->key, '#')) week.insert(parseLong(kind));
  game.ask("changeDiceBuff,,,");
  for (int i = 0; i < 5; ++i) deck.insert(game.number(Number(int(Number::deck1_1) + i)));
  week.erase(0);
  EXPECT_EQ(deck, week);
  EXPECT_EQ(record(game.ask("changeDiceBuff,,,"), BT_::SimpleTextMessage, "SVR_TEXT_NODICEOFTHEWEEK"), "")
      << "must say that the deck already contains all dice of the week";
}

TEST_F(Player, ClaimsTrophyRewardsInOrder) {
  game.set(Number::highTrophy, 50);
  win();
  EXPECT_EQ(game.ask("GetTrophyReward,2,,").header, "13,False,16");
  EXPECT_EQ(record(game.ask("GetTrophyReward,1,,"), BT_::showReaction, "15"), "4*7*1");
  EXPECT_EQ(record(game.ask("GetTrophyReward,2,,"), BT_::showReaction, "15"), "1*400");
  EXPECT_EQ(record(game.ask("GetTrophyReward,2,,"), BT_::SimpleTextMessage, "SVR_TEXT_ALREADYREWARD"), "");
  EXPECT_EQ(record(game.ask("GetVipTrophyReward,1,,"), BT_::SimpleTextMessage, "SVR_TEXT_CANTBUY"), "")
      << "must refuse a player without the season pass";
}

TEST_F(Player, UpgradesDieForCardsAndGold) {
  EXPECT_EQ(record(game.ask("DiceUpgrade,1,1,"), BT_::SimpleTextMessage, "SVR_TEXT_LACKMETARIAL"), "");
  game.change([](server::Account& account) { account.dice.rows[0][3] = "5"; });
  EXPECT_EQ(record(game.ask("DiceUpgrade,1,1,"), BT_::showReaction, "23"), "") << "must say that there isn't enough gold";
  game.set(Number::money, 70);
  const wire::Answer upgraded = game.ask("DiceUpgrade,1,1,");
  EXPECT_EQ(record(upgraded, BT_::characterdata_inventory_Dice, "2"), "1#1#2#3#2#0#0#0#0#0#0#0#0#0#0");
  EXPECT_EQ(record(upgraded, BT_::characterdata_int, "0"), "50");
  EXPECT_EQ(record(upgraded, BT_::showReaction, "11"), "1#2");
  EXPECT_EQ(game.ask("DiceUpgrade,1,1,").header, "13,False,3") << "must refuse the price of the previous class";
}

TEST_F(Player, ClaimsFinishedQuestsOnce) {
  const std::string quests = game.text(Text::dailyQuestInfo);
  const auto list = split(quests, '#');
  ASSERT_EQ(list.size(), 3u) << "attendance and one quest of each group, but none about five stars for a new player";
  const auto place = std::to_string(std::ranges::find(list, "0*2*0") - list.begin());
  EXPECT_EQ(record(game.ask("OnClickDailyQuestButton," + place + ",1,"), BT_::SimpleTextMessage, "SVR_TEXT_NOTYETREWARD"),
            "");
  game.ask("questClear,4#,1#,");
  EXPECT_EQ(game.number(Number::curguidequestvalue), 0) << "guide quests must not start before the first real duel";
  game.set(Number::tutorialindex, 5);
  EXPECT_EQ(record(game.ask("questClear,2#4#,1#1#,"), BT_::characterdata_int, "81"), "1")
      << "the guide quest must count, too";
  game.ask("questClear,4#,5#,");
  EXPECT_EQ(record(game.ask("OnClickDailyQuestButton," + place + ",1,"), BT_::UpdateQuest, place), "2");
  EXPECT_EQ(record(game.ask("OnClickDailyQuestButton," + place + ",1,"), BT_::SimpleTextMessage, "SVR_TEXT_ALREADYREWARD"),
            "");
  game.ask("OnClickDailyQuestButton,0,1,");
  EXPECT_EQ(game.number(Number::dailyQuestPoint), 35);
  EXPECT_EQ(record(game.ask("OnClickDailyQuestButton,1,2,"), BT_::UpdateQuest, "Gage"), "1");
  EXPECT_EQ(game.ask("OnClickDailyQuestButton,2,2,").header, "13,False,7");
  EXPECT_EQ(game.ask("questClear,5#,1#,").header, "13,False,18")
      << "must refuse reports of victories, which the server counts itself";
  EXPECT_EQ(game.ask("getGuideQuest,,,").header, "13,True,76");
  EXPECT_EQ(game.number(Number::curguidequestindex), 2);
  EXPECT_EQ(game.number(Number::curguidequestvalue), 0);
  game.ask("killmonster,1#4#,250#1#,");
  EXPECT_NE(game.text(Text::dailyQuestInfo).find("0*3*200"), std::string::npos);
  game.now += dayMs;
  EXPECT_EQ(game.number(Number::dailyQuestPoint), 0) << "a new day must reset the points";
}

TEST_F(Player, ReceivesUnclaimedRewardsByPost) {
  const auto letters = [&] {
    std::string all;
    for (const wire::Record& record : wire::readAnswer(game.post(20)).records)
      if (const server::Row letter = server::items(record.data); letter.size() > 4 && letter[4] == "UI_DiceQuest_Title")
        all += letter[2] + "*" + letter[3] + " ";
    return all;
  };
  game.now = parseDate("2026-01-31 23:57");
  game.ask("FindAI,1,,,m");
  game.ask("killmonster,1#,200#,");
  game.now += 6 * minuteMs;
  game.ask("BattleReward,0#7,,,m");
  EXPECT_EQ(letters(), "1*300 3*3 ") << "attendance must not be paid by post";
  game.ask("OnClickDailyQuestButton,0,1,");
  game.ask("killmonster,1#,200#,");
  game.now += dayMs;
  const auto claim = [&] { return wire::readAnswer(game.post(8, "3,")); };
  EXPECT_EQ(record(claim(), BT_::characterdata_delpostbox, "3"), "3")
      << "the old letter must go, because a new one contains its gold";
  EXPECT_EQ(record(claim(), BT_::SimpleTextMessage, "SVR_TEXT_ALREADYREWARD"), "");
  EXPECT_EQ(letters(), "1*900 3*9 ") << "must include the box that both quests have opened";
  game.now += dayMs;
  EXPECT_EQ(letters(), "1*900 3*9 ") << "a day without finished quests must not change the letter";
}

TEST_F(Player, TotalWarCostsTicketOrDiamonds) {
  for (int tickets = int(game.number(Number::fortressTicket)); tickets > 0; --tickets) {
    for (const char* time : {"the game is closed before the war opens", "it costs no second ticket"})
      EXPECT_EQ(record(game.ask("startRandomTotalWar,,1,"), BT_::EnterRandomTotalWar, "1"), "") << time;
    EXPECT_EQ(game.number(Number::fortressTicket), tickets - 1);
    game.ask("BattleRewardTotalWar,1,0");
  }
  EXPECT_EQ(record(game.ask("startRandomTotalWar,,2,,m"), BT_::SimpleTextMessage, "SVR_TEXT_LACKMETARIAL"), "");
  EXPECT_EQ(record(game.ask("startRandomTotalWar,1,2,"), BT_::showReaction, "21"), "")
      << "must say that there aren't enough diamonds";
  game.set(Number::crystal, 60);
  EXPECT_EQ(record(game.ask("startRandomTotalWar,1,2,"), BT_::EnterRandomTotalWar, "2"), "");
  game.now += minuteMs;
  const std::string rewards = record(game.ask("BattleRewardTotalWar,4,1"), BT_::showReaction, "19");
  EXPECT_TRUE(rewards.starts_with("1*700&1*300&4*")) << rewards;
  EXPECT_TRUE(rewards.ends_with("&15*1*1")) << "the box must add a red rune: " << rewards;
  EXPECT_EQ(game.ask("BattleRewardTotalWar,4,1").header, "13,False,44");
  EXPECT_EQ(game.number(Number::crystal), 10);
}

TEST_F(Player, PunitiveWarUsesSavedDeck) {
  const std::string deck =
      "2026-01-01&1#3#0*2#3#1*3#3#0*4#3#0*5#3#0&1#2*0#0*0#0*0#0*0#0*0#0*0#0*3#1*0#0*0#0*0#0*0#0*0#0*0#0*2#3&"
      "0#0#0#0#0*7#1#0#0#0*14#2#0#0#0&0#0#0#0#0#0#0#0#0#0";
  const wire::Answer saved = wire::readAnswer(game.post(27, "0,0," + deck));
  EXPECT_EQ(record(saved, BT_::characterdata_inventory_Punitive), "0@" + deck + "@0#0#0#0#0#0#0#0#0#0");
  EXPECT_EQ(record(saved, BT_::UpdateUserPunitiveDeck, "0"), "0");
  EXPECT_EQ(game.number(Number::currentPunitiveDeck), 0);
  EXPECT_EQ(wire::readAnswer(game.post(27, "0,0,1&2")).header, "27,False");
  EXPECT_EQ(wire::readAnswer(game.post(27, "3,2")).header, "27,False") << "must refuse stage 2 before stage 1";
  EXPECT_EQ(record(wire::readAnswer(game.post(27, "3,1")), BT_::PunitiveWarReward), "1#500*2#10");
  EXPECT_EQ(game.number(Number::punitiveWarStage), 2);
}

// A deck that a phone couldn't send arrives when the phone is used again. It must not replace a newer one.
TEST_F(Player, OldHuntDeckDoesNotReplaceNewerOne) {
  const auto deck = [](int day, int kind) {
    return formatText(
        "2026-01-0{0}&{1}#3#0*0#0#0*0#0#0*0#0#0*0#0#0&0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0*0#0&"
        "-1#0#0#0#0*-1#0#0#0#0*-1#0#0#0#0&0#0#0#0#0#0#0#0#0#0",
        day, kind);
  };
  const auto seen = [](const std::string& held) { return "," + Hash::of(held).text(); };
  const std::string first = deck(1, 1), second = deck(2, 2), third = deck(2, 3), fourth = deck(3, 4);
  const struct {
    const char* what;
    std::string sent, held;
  } saves[]{{"into an empty slot", "0,1," + first, first},
            {"the same deck again, as the answer was lost", "0,1," + first, first},
            {"for a slot that was empty when the game sent this", "0,1," + second, first},
            {"to replace the deck that the game showed", "1,1," + second + seen(first), second},
            {"to replace a deck that isn't stored any more", "1,1," + third + seen(first), second},
            {"from an older game, with an earlier date", "1,1," + first, second},
            {"from an older game, with a later date", "1,1," + fourth, fourth}};
  for (const auto& [what, sent, held] : saves) {
    const wire::Answer answer = wire::readAnswer(game.post(27, sent));
    EXPECT_EQ(answer.header, "27,True") << what;
    EXPECT_EQ(server::item(game.text(Text::punitiveDeck), 1, '!'), held) << what;
    EXPECT_EQ(record(answer, BT_::characterdata_inventory_Punitive), "1@" + held + "@0#0#0#0#0#0#0#0#0#0") << what;
  }
}

TEST_F(Player, EarnsIdleGold) {
  EXPECT_EQ(game.ask("GetCurrentIdleRewardAmount,,,").header, "13,True,45,3");
  game.now += hourMs;
  EXPECT_EQ(game.ask("GetCurrentIdleReward,,,").header, "13,True,46,01:00:00,150");
  EXPECT_EQ(game.ask("GetIdleReward,,,").header, "13,True,47,01:00:00,150");
  EXPECT_EQ(game.number(Number::money), 150);
  game.now -= hourMs;  // the end of daylight saving time
  game.ask("GetCurrentIdleRewardAmount,,,");
  game.now += hourMs;
  EXPECT_EQ(game.ask("GetCurrentIdleReward,,,").header, "13,True,46,01:00:00,150");
  game.now += 30 * dayMs;
  EXPECT_EQ(game.ask("GetCurrentIdleRewardAmount,,,").header, "13,True,45,0");
  EXPECT_EQ(game.ask("GetCurrentIdleReward,,,").header, "13,True,46,08:10:00,1225");
}
