// Battles with a real local server, which must add their rewards to the account.
#include "battle/modes_local/battle_coop_ai.h"
#include "battle/modes_local/battle_punitive_war.h"
#include "battle/modes_local/battle_total_war.h"
#include "battle/results/coop_result.h"
#include "core/text_manager.h"
#include "engine/touch.h"
#include "lobby/battle_entry/entry.h"
#include "lobby/chests/chest_opening.h"
#include "lobby/chests/opening_summary.h"
#include "tests/net/online.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

using playerinfo::ST_characterdata_int;
using namespace ProcessButton;

namespace {

// A board as a co-op battle might leave it: the player's five kinds of dice, with three stars each.
std::string savedBoard() {
  std::string deck, tiles;
  for (int tile = 0; tile < 15; ++tile) {
    const std::string kind = std::to_string(tile % 5 + 1), between = tile ? "*" : "";
    if (tile < 5) deck += between + kind + "#1#1";
    tiles += between + kind + "#3";
  }
  return "2026-01-01&" + deck + "&" + tiles + "&-1#0#0#0#0*-1#0#0#0#0*-1#0#0#0#0&0#0#0#0#0#0#0#0#0#0";
}

int64_t gold() { return playerinfo::Data_int[ST_characterdata_int::money]; }

TEST_F(Online, TotalWarCostsTicketAndPaysReward) {
  ASSERT_TRUE(signIn());
  const int64_t before = gold(), tickets = playerinfo::Data_int[ST_characterdata_int::fortressTicket];
  sendtotalpacket(Totalpacket_type::startRandomTotalWar, "", "1");  // the answer opens the battle
  ASSERT_TRUE(runUntil([] { return ProcessButton::inBattle() && Battle_RandomTotalWar::instance->wave == 1; }));
  EXPECT_EQ(playerinfo::Data_int[ST_characterdata_int::fortressTicket], tickets - 1);
  run(1);
  serverClockOffset += 2 * 60 * 1000;
  Battle_RandomTotalWar::instance->wave = 2;
  BattleMode::current->giveUp();
  Battle_RandomTotalWar::instance->resultobj.find("Button").get<TouchArea>()->click();
  ASSERT_TRUE(runUntil([] { return bool(DiceChestOpenObj); })) << "runes and stones must appear one by one";
  EXPECT_GT(gold(), before);
  ASSERT_TRUE(runUntil([] {
    if (DiceChestOpenObj) DiceChestOpenObj.find("Yes").get<TouchArea>()->click();
    return bool(DiceAllOpenObj);
  })) << "then a summary must show all of them";
  DiceAllOpenObj.find("YesBtn2").get<TouchArea>()->click();
  EXPECT_TRUE(runUntil([] { return curUIState == UI_STATE::worldmap; }));
}

TEST_F(Online, ATotalWarInItsFirstWaveMayPayNothing) {
  ASSERT_TRUE(signIn());
  sendtotalpacket(Totalpacket_type::startRandomTotalWar, "", "1");
  ASSERT_TRUE(runUntil([] { return ProcessButton::inBattle() && Battle_RandomTotalWar::instance->wave == 1; }));
  BattleMode::current->giveUp();
  const auto reward = [] { return Battle_RandomTotalWar::instance->resultobj.textOf("Dummy/RewardName"); };
  EXPECT_EQ(reward(), "");
  EXPECT_TRUE(runUntil([&] { return reward() == TextManager::GetString("UI_Result_Nothing"); }));
}

TEST_F(Online, CoopPaysKeysForStages) {
  ASSERT_TRUE(signIn());
  const int64_t& keys = playerinfo::Data_int[ST_characterdata_int::card];
  const int64_t before = keys;
  ChangeUI(UI_STATE::battle_coop_ai);
  using stage = Battle_coop_ai::stage_type;
  ASSERT_TRUE(
      runUntil([] { return ProcessButton::inBattle() && Battle_coop_ai::instance->stagetype == stage::normal; }, 10));
  serverClockOffset += 2 * 60 * 1000;
  playerinfo::Data_int[ST_characterdata_int::coop_enter] = 1;
  Battle_coop_ai::instance->changestage(stage::finish);
  EXPECT_TRUE(lacksTicket(Fight::coop)) << "must count the last ticket as used by this battle";
  run(1);
  CoopResult::instance->node().find("Button").get<TouchArea>()->click();
  EXPECT_TRUE(runUntil([&] { return keys > before; }));
}

TEST_F(Online, ClearedHuntShowsRewards) {
  ASSERT_TRUE(signIn());
  const int64_t before = gold();
  sendpackettext(PACKETTYPE::PT_PUNITIVE, "0,0," + savedBoard());
  ASSERT_TRUE(runUntil([] { return playerinfo::Data_int[ST_characterdata_int::currentPunitiveDeck] >= 0; }));
  ChangeUI(UI_STATE::battle_punitivewar);
  ASSERT_TRUE(runUntil([] { return ProcessButton::inBattle() && Battle_PunitiveWar::instance->resultobj; }, 120));
  EXPECT_EQ(Battle_PunitiveWar::instance->stagetype, Battle_PunitiveWar::stage_type::clear);
  const Node rewards = Battle_PunitiveWar::instance->resultobj.find("RewardScrollView/Grid");
  EXPECT_TRUE(runUntil([&] { return rewards.childCount() > 0 && gold() > before; }));
}

}  // namespace
