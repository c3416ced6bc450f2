// Runes can be turned into better ones or into fusion stones.
#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/format.h"
#include "game.h"
#include "server/standing.h"

using wire::PACKETTYPE;
using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

struct Runes : testing::Test {
  Game game{files::shippedFolder()};
  Runes() {
    game.signIn("rita");
    game.set(Number::money, 1'000'000);
    game.set(Number::composeStone, 100);
  }
  void own(const std::vector<server::Row>& small, const std::vector<server::Row>& big = {}) {
    game.change([&](server::Account& account) {
      account.runes.rows.clear();
      account.bigRunes.rows.clear();
      for (const auto& row : small) account.runes.add(row);
      for (const auto& row : big) account.bigRunes.add(row);
    });
  }
  // Returns the answer's values, or "refused".
  std::string ask(const std::string& request) {
    const std::string answer = game.post(int(PACKETTYPE::PT_ProcessRune), request);
    const auto header = split(std::string_view(answer).substr(0, answer.find('|')), ',');
    if (header.size() < 2 || header[1] != "True") return "refused";
    std::string values;
    for (size_t i = 3; i < header.size(); ++i) addItem(values, ',', std::string(header[i]));
    return values;
  }
  server::Account account() {
    server::Account now;
    game.change([&](server::Account& account) { now = account; });
    return now;
  }
};

TEST_F(Runes, SpareRunesBecomeStones) {
  own({{"1", "9"}, {"2", "5", "1"}, {"31", "3"}, {"4", "7"}});  // red, a locked one, yellow, and red of the next grade
  game.change([](server::Account& account) { account[Text::runePlaneData] = "0#1#1#0#0#0*0*0&0#1#0#0#0#0*0*0&0*0*0"; });
  EXPECT_EQ(ask("OpenCardBox,2#,0,True,-1"), "refused") << "must refuse, as there are no blue runes";
  const int64_t gold = game.number(Number::money);
  EXPECT_EQ(ask("OpenCardBox,0#1#,0,True,-1"), "13*10") << "must use 7 of 9 red runes and the yellow ones";
  EXPECT_EQ(game.number(Number::composeStone), 110);
  EXPECT_EQ(game.number(Number::money), gold - 10 * 10);
  EXPECT_EQ(ask("OpenCardBox,0#1#,0,True,-1"), "refused") << "must refuse, as the other runes are equipped or locked";
}

TEST_F(Runes, MassFusionStopsWithoutStones) {
  own({{"1", "30"}});
  game.set(Number::composeStone, 2);
  const std::string results = ask("OpenChestBox,0#,0,True,3");
  const auto made = split(results, '&').size();
  EXPECT_GE(made, 2u) << "two stones must be enough for two fusions";
  EXPECT_EQ(parseInt(account().runes.rows[0][1]), 30 - 8 * int(made));
}

TEST_F(Runes, FiveBigRunesRankUp) {
  own({}, {{"1", "11"},
           {"1", "12", "3"},
           {"1", "13"},
           {"1", "14"},
           {"1", "15"},
           {"1", "16", "0", "0", "0", "0", "0", "1"},
           {"7", "17"}});
  EXPECT_EQ(ask("BattleDebugLog,11#12#13#14,True"), "refused");
  EXPECT_EQ(ask("BattleDebugLog,11#12#13#14#14,True"), "refused") << "must refuse a list that names a rune twice";
  EXPECT_EQ(ask("BattleDebugLog,11#12#13#14#16,True"), "refused") << "must refuse a locked rune";
  EXPECT_EQ(ask("BattleDebugLog,11#12#13#14#17,True"), "refused") << "must refuse a rune of another colour";
  EXPECT_EQ(account().bigRunes.rows.size(), 7u);
  EXPECT_EQ(ask("BattleDebugLog,11#12#13#14#15,True"), "2");
  EXPECT_EQ(account().bigRunes.rows.size(), 3u);
}

TEST_F(Runes, EnhancedRunesAreNotRankedUpAutomatically) {
  own({}, {{"1", "11", "7"}, {"1", "12"}, {"1", "13"}, {"1", "14"}, {"1", "15"}});
  EXPECT_EQ(ask("buyDailyStore,0#,0,True,1"), "");
  EXPECT_EQ(account().bigRunes.rows.size(), 5u);
}

TEST_F(Runes, LockAppliesToAllRunesOfKind) {
  constexpr size_t lock = 7;
  own({}, {{"1", "11", "7", "0", "0", "0", "0", "1"}, {"1", "12"}});
  EXPECT_EQ(ask("GetTrophyReward,1"), "1");
  for (const server::Row& rune : account().bigRunes.rows) EXPECT_EQ(rune[lock], "1");
  EXPECT_EQ(ask("GetTrophyReward,1"), "0");
}

TEST_F(Runes, BigRuneIsEnhancedWithAnother) {
  own({}, {{"1", "11", "7"}, {"1", "12"}, {"1", "13"}, {"2", "14"}});
  EXPECT_EQ(ask("ChangeDeckpage,11,11"), "refused");
  EXPECT_EQ(ask("ChangeDeckpage,11,14"), "refused") << "must refuse a rune of another grade";
  const bool success = ask("ChangeDeckpage,11,12") == "1";
  EXPECT_EQ(account().bigRunes.rows[0][2], success ? "8" : "7");
  EXPECT_EQ(account().bigRunes.rows.size(), 3u) << "the other rune must be used up in any case";
  game.change([](server::Account& account) { account.bigRunes.rows[0][2] = "8"; });
  EXPECT_EQ(ask("ChangeDeckpage,11,13"), "refused") << "must refuse a rune that already has its highest level";
}

TEST_F(Runes, EquippedRunesRaiseCombatPower) {
  const server::Content content(files::shippedFolder() / "data");
  own({{"1", "5"}, {"4", "1"}}, {{"1", "11", "2"}});
  const int64_t before = server::combatPower(account(), content);
  game.change([](server::Account& account) { account[Text::runePlaneData] = "11#1#1#4#0#0*0*0&0*0*0&0*0*0"; });
  EXPECT_EQ(server::combatPower(account(), content) - before, 30 + 2 * 5 + 10 + 10 + 25);
}

TEST_F(Runes, SkinsRaiseCombatPower) {
  const server::Content content(files::shippedFolder() / "data");
  const int64_t before = server::combatPower(account(), content);
  game.change([](server::Account& account) { account.skins.add({"2", "0", "3"}); });  // a skin of the second grade
  EXPECT_EQ(server::combatPower(account(), content) - before, 5 * 2 * 3);
}

TEST_F(Runes, OpponentGetsRuneAndSkinBonusesToo) {
  own({}, {{"1", "11", "2"}});
  game.change([](server::Account& account) {
    account[Text::runePlaneData] = "11#0#0#0#0#0*0*0&0*0*0&0*0*0";
    account.skins.add({"2", "0", "3"});
  });
  const std::string opponent = record(game.ask("FindAI,1,,,m"), wire::BT_::EnterPVP_AI);
  const auto fields = split(opponent, '^');
  EXPECT_TRUE(fields.at(47).ends_with("_2")) << "must include the runes' buffs at their levels: " << opponent;
  EXPECT_NE(fields.back().find_first_of("123456789"), std::string::npos)
      << "must include the bonus of all skins: " << opponent;
}

}  // namespace
