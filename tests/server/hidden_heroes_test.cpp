// Hidden heroes wake up for players with strong dice. They fight a limited number of battles, and items give them more.
#include <gtest/gtest.h>

#include "engine/files.h"
#include "tests/server/game.h"

using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

TEST(HiddenHeroes, WakeForStrongDice) {
  Game game(files::shippedFolder());
  game.signIn("A");
  // Hero 73 needs dice 9 and 19 at level 10, and die 41 at level 9.
  EXPECT_EQ(record(game.ask("WakeHiddenHero,1,,"), wire::BT_::UpdateHiddenHero), "none");
  game.change([](server::Account& account) {
    for (const auto& [kind, level] : {std::pair("9", "10"), std::pair("19", "12"), std::pair("41", "9")}) {
      const auto die = std::ranges::find(account.dice.rows, kind, [](const server::Row& row) { return row[0]; });
      server::Row& row = die == account.dice.rows.end() ? account.dice.add({kind, std::string("90") + kind}) : *die;
      row[2] = level;
      if (kind == std::string("41")) row[0] = "56", row[7] = kind;  // the die has been awakened since
    }
  });
  EXPECT_EQ(record(game.ask("WakeHiddenHero,1,,"), wire::BT_::UpdateHiddenHero), "1");
  EXPECT_EQ(record(game.ask("WakeHiddenHero,1,,"), wire::BT_::UpdateHiddenHero), "none") << "must not wake a hero twice";
  EXPECT_EQ(server::item(game.text(Text::availableCountHiddenHero), 1), "10");

  EXPECT_EQ(record(game.ask("UseHiddenHeroCoolItem,27,1,"), wire::BT_::updateHiddenHeroExtension), "none")
      << "must refuse a player who doesn't have the item";
  game.set(Number::hiddenHeroCoolItem1, 1);
  game.set(Number::hiddenHeroCoolItem2, 1);
  game.ask("UseHiddenHeroCoolItem,26,1,");
  EXPECT_EQ(server::item(game.text(Text::availableCountHiddenHero), 1), "20");
  game.set(Number::hiddenHeroCoolItem1, 4);
  for (int i = 0; i < 4; ++i) game.ask("UseHiddenHeroCoolItem,26,1,");
  EXPECT_EQ(server::item(game.text(Text::availableCountHiddenHero), 1), "50");
  EXPECT_EQ(game.number(Number::hiddenHeroCoolItem1), 1) << "a hero with all battles left must not use up items";
  EXPECT_EQ(record(game.ask("UseHiddenHeroCoolItem,27,1,"), wire::BT_::updateHiddenHeroExtension), "27#1");
  EXPECT_EQ(game.text(Text::availableTimeHiddenHero), "1#202602011200");
  game.ask("ExpirationHiddenHero,1,,");
  EXPECT_NE(game.text(Text::availableTimeHiddenHero), "");
  game.now += 2 * dayMs;
  game.ask("ExpirationHiddenHero,1,,");
  EXPECT_EQ(game.text(Text::availableTimeHiddenHero), "");
}

TEST(HiddenHeroes, GetCardsFromBoxes) {
  Game game(files::shippedFolder());
  game.signIn("A");
  game.change([](server::Account& account) {
    account.dice.add({"73", "99", "7"});
    account[Text::summonHiddenHero] = "0#1#0#0#0";
    account[Number::crystal] = 1'000'000;
  });
  game.ask("OpenChestBox,44,1,");
  for (int i = 0; i < 50; ++i) game.ask("OpenChestBox,44,10,");  // each box holds a legendary card
  const std::string dice = "," + game.dice();
  EXPECT_NE(dice.find(",73#99#7#"), dice.npos) << dice;
  EXPECT_EQ(dice.find(",73#99#7#0#"), dice.npos) << "must appear as often as legendary dice";
  EXPECT_EQ(dice.find(",74#"), dice.npos) << "must not contain cards of a hero who is still asleep";
}

}  // namespace
