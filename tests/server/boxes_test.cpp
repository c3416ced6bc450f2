// Discounts on boxes, and the capsule machine.
#include <gtest/gtest.h>

#include "engine/format.h"
#include "server/chances.h"

#include "game.h"

using wire::BT_;
using wire::ReactionType;
using Number = wire::ST_characterdata_int;

namespace {

struct Boxes : testing::Test {
  Game game{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content"};

  void SetUp() override {
    game.signIn("u1");
    game.set(Number::crystal, 10000);
  }
  int64_t paid(const std::string& request) {
    const int64_t before = game.number(Number::crystal);
    game.ask(request);
    return before - game.number(Number::crystal);
  }
  std::string won(const std::string& request, ReactionType reaction) {
    return record(game.ask(request), BT_::showReaction, std::to_string(int(reaction)));
  }
};

TEST_F(Boxes, BoxPacksAreCheaperAfterFirstPurchase) {
  EXPECT_EQ(paid("OpenChestBox,41,5"), 0) << "five at once must not be sold before the first one";
  EXPECT_EQ(paid("OpenChestBox,41,1"), 100);
  EXPECT_EQ(paid("OpenChestBox,41,1"), 80);
  EXPECT_EQ(paid("OpenChestBox,41,5"), 285) << "must cost five times the lowest price, less 5 %";
  EXPECT_EQ(paid("OpenChestBox,41,7"), 0);
  EXPECT_TRUE(won("OpenChestBox,41,10", ReactionType::openchest).ends_with("#41#10"));
  game.now += hourMs + 1000;
  EXPECT_EQ(paid("OpenChestBox,41,1"), 60) << "a request from the sale's last second must get the sale's price";
  game.now += hourMs + 5000;
  EXPECT_EQ(paid("OpenChestBox,41,1"), 100) << "must cost the normal price after the sale";
}

TEST_F(Boxes, BoughtBoxCountsForQuest) {
  using Text = wire::ST_characterdata_string;
  game.change([](server::Account& account) { account[Text::dailyQuestInfo] = "0*1*1#0*6*0"; });
  game.ask("OpenChestBox,41,1");
  EXPECT_EQ(game.text(Text::dailyQuestInfo), "0*1*1#0*6*1");
}

TEST_F(Boxes, OutdatedPriceCostsNothing) {
  game.set(Number::FreeGacha, 0);
  for (const char* outdated : {"OpenChestBox,41,1,,80", "processGacha,1,,,0", "buyDailyStore,1,,,10*0*1*500*500"}) {
    const wire::Answer answer = game.ask(outdated);
    EXPECT_TRUE(answer.header.starts_with("13,True")) << "must succeed, so that the game doesn't repeat the request";
    EXPECT_EQ(record(answer, BT_::updateuserdata), "") << outdated;
    EXPECT_EQ(record(answer, BT_::showReaction, "*"), "none") << outdated;
  }
  EXPECT_EQ(game.number(Number::crystal), 10000);
  EXPECT_EQ(paid("OpenChestBox,41,1,,100"), 100);
  EXPECT_EQ(paid("OpenChestBox,41,1,,100"), 80) << "a price below the one that the player saw must be accepted";
}

TEST_F(Boxes, RepeatedRequestOpensBoxOnce) {
  game.once = "a";
  const std::string opened = game.post(13, "OpenChestBox,41,1");
  game.restart();
  game.signIn("u1");
  EXPECT_EQ(game.post(13, "OpenChestBox,41,1"), opened + "110,,$")
      << "the repeated request must also make the game reload its account";
  EXPECT_EQ(game.number(Number::crystal), 9900);
  game.once = "b";
  EXPECT_EQ(paid("OpenChestBox,41,1"), 80);
  game.set(Number::crystal, 10);
  EXPECT_EQ(paid("OpenChestBox,41,1"), 0) << "must refuse a player who can't pay";
}

TEST_F(Boxes, CapsuleMachineHasFreePullAndBonusCapsule) {
  const auto price = [&] {  // a capsule may contain diamonds
    const int64_t before = game.number(Number::crystal);
    const std::string list = won("processGacha,1,,", ReactionType::openGacha);
    const auto prize = split(std::string_view(list).substr(0, list.find('#')), '*');  // special, type, value, count
    return before - game.number(Number::crystal) +
           (prize.at(1) == "2" ? parseLong(prize.at(2)) * parseLong(prize.at(3)) : 0);
  };
  game.set(Number::FreeGacha, 1);
  EXPECT_EQ(price(), 0);
  EXPECT_EQ(price(), 30);
  game.set(Number::FreeGacha, 1);
  const std::string prizes = won("processGacha,2,,", ReactionType::openGacha);
  EXPECT_EQ(game.number(Number::FreeGacha), 1) << "the free pull must stay, as it is only for a single capsule";
  const auto parts = split(prizes, '#');
  ASSERT_EQ(parts.size(), 3u);
  EXPECT_EQ(parts[2], "11");
  const auto grades = split(parts[1], '*');
  EXPECT_EQ(split(parts[0], '&').size(), 11u);
  EXPECT_EQ(grades.size(), 11u);
  EXPECT_TRUE(std::ranges::is_sorted(grades)) << "the best prize must come last";
  EXPECT_EQ(game.number(Number::crystal) % 10, 0);
  game.now += dayMs;
  game.signIn("u1");
  EXPECT_EQ(game.number(Number::FreeGacha), 1);
}

TEST_F(Boxes, LegendaryPacksAreWorthTheirPrice) {
  const server::Content tables(game.content / "data");
  using enum server::billingTemplate_;
  using server::boxTemplate_;
  const auto product = [&](int row, server::billingTemplate_ column) { return tables.number(column, row); };
  constexpr int64_t goldForADiamond = 100, goldForAHero = 1000, goldForALegend = 50'000;
  for (int pack = 34; pack <= 38; ++pack) {
    int diamonds = 1;
    while (diamonds < 6 && product(diamonds + 1, price) <= product(pack, price)) ++diamonds;
    const auto cards = [&](boxTemplate_ rarity) { return tables.number(rarity, int(product(pack, rewardValue))); };
    EXPECT_GE(goldForAHero * cards(boxTemplate_::uniqueValue) + goldForALegend * cards(boxTemplate_::legendValue),
              goldForADiamond * product(diamonds, rewardValue) * product(pack, price) / product(diamonds, price))
        << pack;
  }
}

TEST_F(Boxes, ChancesArePublished) {
  const std::string page = server::chancesPage(server::Content(game.content / "data"), 1);
  for (const char* line : {"Legendary<td>x1 (3%)", "Legendary<td>x1 (12%)", "Legendary<td>x1 (30%)", "Skyrocket<td>4.35%",
                           "Red attack rune★★<td>5.56%", "Big moon rune★<td>19.05%", "Sugar Flake<td>50.00%"})
    EXPECT_NE(page.find(line), std::string::npos) << line;
  const std::string capsules = server::capsulesPage(server::Content(game.content / "data"), 1);
  for (const char* line : {"Rainbow capsule 2%", "Gold x3,000<td>17.143%", "Skin: "})
    EXPECT_NE(capsules.find(line), std::string::npos) << line;
}

}  // namespace
