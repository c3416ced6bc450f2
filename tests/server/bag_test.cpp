// Using items from the bag must give what their descriptions promise.
#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/format.h"
#include "game.h"

using wire::BT_;
using wire::ReactionType;
using Number = wire::ST_characterdata_int;

namespace {

struct Bag : testing::Test {
  Game game{files::shippedFolder()};
  void SetUp() override { game.signIn("u1"); }
  std::string use(const std::string& what, ReactionType reaction) {
    return record(wire::readAnswer(game.post(30, what)), BT_::showReaction, std::to_string(int(reaction)));
  }
};

TEST_F(Bag, PiecesMakeBoxWithChosenDie) {
  game.set(Number::ChoiceBoxPiece, 25);
  game.change([&](server::Account& account) {
    account.dice.add({"36", "50", "7"})[server::Dice::period] = formatDate(game.now + dayMs);
  });
  EXPECT_EQ(use("55,3", ReactionType::UseInventory), "none") << "must refuse, as there are too few pieces";
  EXPECT_EQ(use("55,2", ReactionType::UseInventory), "51*2#");
  EXPECT_EQ(game.number(Number::ChoiceBoxPiece), 5);
  EXPECT_EQ(use("51,7", ReactionType::buystore), "none") << "must refuse a choice that the box doesn't have";
  EXPECT_EQ(use("51,3", ReactionType::buystore), "4*36*1");
  EXPECT_EQ(game.number(Number::selecttest), 1);
  EXPECT_NE(game.dice().find("36#6#"), std::string::npos) << "must not be given to the rented die";
}

TEST_F(Bag, TicketsAndBoxesCanBeUsed) {
  for (const Number item : {Number::AddCoopEnter, Number::RewardBox, Number::RateBox_GoldRange, Number::RateBox_DiaRange})
    game.set(item, 2);
  const int64_t tickets = game.number(Number::coop_enter), gold = game.number(Number::money);
  use("50,2", ReactionType::UseInventory);
  EXPECT_EQ(game.number(Number::coop_enter), tickets + 2);
  use("57,2", ReactionType::UseInventory);
  EXPECT_GE(game.number(Number::money), gold + 600);
  EXPECT_TRUE(use("58,1", ReactionType::UseInventory).starts_with("2*"));
  EXPECT_EQ(game.number(Number::RateBox_DiaRange), 1);
  EXPECT_TRUE(use("56,2", ReactionType::openchest).ends_with("#41#2"));
  EXPECT_EQ(use("1,1", ReactionType::UseInventory), "none") << "must refuse gold, which can't be used from the bag";
}

TEST_F(Bag, ExpiredRentedDiceAreRemoved) {
  game.change([&](server::Account& account) {
    server::Row& lent = account.dice.add({"9", "50", "7"});
    lent[server::Dice::period] = formatDate(game.now + 3'600'000);
    account[Number::deck1_1] = 50;
  });
  for (const char* days : {"0", "1"}) {  // the die's time ends during the first night
    EXPECT_EQ(game.number(Number::deck1_1), 50) << days;
    game.now += dayMs;
  }
  EXPECT_NE(game.number(Number::deck1_1), 50);
  EXPECT_EQ(game.dice().find("9#50#"), std::string::npos);
}

}  // namespace
