// Payments and their goods, with the game's real prices. A repeated request must either have no effect or be paid again.
#include <gtest/gtest.h>

#include "engine/enum_names.h"
#include "engine/format.h"
#include "game.h"
#include "server/accounts.h"

using Number = wire::ST_characterdata_int;

namespace {

struct Payments : testing::Test {
  // Ignores the logged refusals of repeated requests.
  logs::Sink before = logs::setSink([](logs::Level, std::string_view) {});
  Game game{std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content"};

  Payments() {
    game.signIn("u1");
    game.change([](server::Account& account) {
      for (const Number goods :
           {Number::money, Number::crystal, Number::card, Number::FireEssence, Number::WindEssence, Number::PenaltyMaterial})
        account[goods] = 1'000'000;
      account[Number::vip] = 5;
      account[Number::grade] = 5;
      account[Number::trophy] = 700;
      account[Number::tutorialindex] = 20;
      account[Number::dailyQuestPoint] = 100;
      account[Number::cardboxpoint] = 1000;
      account.skins.add({"1", "1", "1", "1000"});
    });
  }

  ~Payments() override { logs::setSink(before); }

  std::string changeSince(const server::Account& before) {
    using enum Number;
    const server::Account after = account();
    std::string text;
    for (const Number goods :
         {money, crystal, card, trophy, coop_enter, CoopMark, BraveMark, FireEssence, WindEssence, PenaltyMaterial})
      if (const int64_t more = after[goods] - before[goods]; more != 0)
        addItem(text, ' ',
                std::string(enumNames<Number, 180>[size_t(goods)]) + (more > 0 ? "+" : "") + std::to_string(more));
    return text;
  }
  server::Account account() { return server::Accounts(game.folder / "data/accounts.db").load(game.player).value(); }
};

}  // namespace

TEST_F(Payments, RepeatedRequestsPayOnce) {
  const struct {
    const char* what;
    std::vector<std::string> before;  // requests sent one minute earlier
    const char *request, *change, *again;
  } payments[] = {
      {"idle gold", {}, "GetIdleReward,,,", "money+2705", ""},
      {"a quest box", {}, "OnClickDailyQuestButton,1,2,", "money+300 crystal+5 card+3", ""},
      {"a co-op ticket", {}, "CoopTicketUpdate,,1,", "crystal-100 coop_enter+1", "crystal-150 coop_enter+1"},
      {"ten tickets",
       {"CoopTicketUpdate,,1,"},
       "CoopTicketUpdate,,10,",
       "crystal-2000 coop_enter+10",
       "crystal-2000 coop_enter+10"},
      {"a co-op battle", {"FindAI,2,,,c"}, "BattleRewardCard,20,,,c", "coop_enter-1 CoopMark+1 PenaltyMaterial+1", ""},
      {"extra uses of the co-op battle", {}, "BattleRewardCardAddReward,,2,,c", "card+18 coop_enter-2 CoopMark+2", ""},
      {"a VIP gift", {}, "getVipFreeReward,2,,", "crystal+100", ""},
      {"a VIP offer", {}, "buyVipSaleRewward,2,,", "money+3750 crystal-200", ""},
      {"a skin's level", {}, "SkinDiceUpgrade,1,1,", "money-500", ""},
      {"a castle's level", {}, "UpgradeCastle,0,,", "WindEssence-30", "WindEssence-40"},
      {"essence for the castle's lesson", {}, "processTutorial,1,13,", "WindEssence+50", ""},
      {"a card box", {}, "OpenCardBox,5,1,", "money+700 card-10", "money+700 card-10"},
      {"ten card boxes", {}, "OpenCardBox,5,10,", "money+7000 card-100", "money+7000 card-100"},
      {"the reward box", {}, "OpenCardBoxSpecial,,,", "money+1200", ""},
      {"gold for diamonds", {}, "buyGold,21,systemdata,", "money+5000 crystal-50", "money+5000 crystal-50"},
      {"a won duel", {"FindAI,1,,,d"}, "BattleReward,0#7,,,d", "money+300 card+10 trophy+30 BraveMark+5", ""},
  };
  game.now += 8 * hourMs;
  for (const auto& [what, before, request, first, second] : payments) {
    for (const std::string& earlier : before) game.ask(earlier);
    game.now += minuteMs;
    for (const char* expected : {first, second}) {
      const server::Account old = account();
      game.ask(request);
      EXPECT_EQ(changeSince(old), expected) << what;
    }
  }
  EXPECT_EQ(account()[Number::cardboxpoint], 0) << "the reward box must use up the points";
  const int64_t tickets = account()[Number::coop_enter];
  game.now += dayMs;
  game.signIn("u1");
  EXPECT_EQ(account()[Number::coop_enter], tickets) << "bought tickets must still be there the next day";
}
