// Messages of the battle server to both machines, and their effects on the boards.
#include "core/rune_bonus.h"
#include "engine/format.h"
#include "tests/modes_live/duel_test.h"

namespace {

struct Replay : DuelTest {
  // "7:1*2" is a die of kind 1 with two stars on tile 7.
  std::string dice(const std::string& user) const {
    std::string text;
    for (const auto& die : side(user).dice()) text += formatText("{0}:{1}*{2} ", die->tileindex, die->id, die->stargrade);
    return text;
  }
  // Summon price, SP, lives, level of the third die in the deck, number of monsters to be spawned.
  std::string points(const std::string& user) const {
    const player& one = side(user);
    const auto monsters = monstergenerate::instance;
    return formatText("{0} {1} {2} {3} {4}", one.sp_button, one.sp_mysp, one.hp, one.deck_character[2]->powUplevel,
                      one.isme ? monsters->iSpawnStackCount_me : monsters->iSpawnStackCount_you);
  }
};

TEST_F(Replay, ActionsChangeTheActingPlayersBoard) {
  const struct {
    const char *messages, *anns, *bens;
  } cases[] = {
      {"2,ann,7|0|1|11$2,ben,7|1|1|12$", "7:1*1 ", "7:7*1 "},
      {"2,ann,7|0|1|11$2,ann,7|1|1|12$", "0:2*1 7:1*1 ", ""},                  // occupied tile: the first free one is used
      {"2,ann,7|-1|1|0$2,ann,8|0|1|12$", "", ""},                              // refused, together with the rest of the text
      {"2,ann,7|0|1|1$2,ann,8|0|1|2$6,ann,7|3|2|8|1|5$", "7:3*2 ", ""},        // a merge
      {"2,ann,7|0|1|1$2,ann,8|1|1|2$6,ann,7|3|2|8|1|5$", "7:1*1 8:2*1 ", ""},  // different kinds don't merge
      {"2,ann,7|0|1|1$6,ann,7|4|2|-1|1|5$", "7:1*1 ", ""},                     // ordinary dice don't grow by themselves
      {"2,ann,7|0|1|1$2,ann,8|1|1|2$6,ann,7|8|0|-2|1|5$2,ann,9|0|1|1$", "7:2*1 8:1*1 ", ""},
      {"2,ann,7|0|1|1$6,ann,7|4|2|3|1|5$2,ann,9|0|1|1$", "7:1*1 ", ""},                           // the dragged die is gone
      {"2,ann,7|0|1|1$2,ann,8|0|1|2$6,ann,7|3|5|8|1|5$6,ann,8|3|3|-1|1|5$", "7:1*1 8:1*1 ", ""},  // too many stars
      {"2,ann,7|0|2|11$", "", ""},                                                                // from another battle
  };
  for (const auto& c : cases) {
    startAs("ann");
    receive(c.messages);
    EXPECT_EQ(dice("ann"), c.anns) << c.messages;
    EXPECT_EQ(dice("ben"), c.bens) << c.messages;
  }
}

TEST_F(Replay, EggsGrowOnlyWhenRipe) {
  constexpr int egg = int(dicekind::space_matter);
  startAs("ben", {egg, 2, 3, 4, 5});
  const std::string grows = formatText("6,ann,7|{0}|2|-1|1|5$", egg);
  receive("2,ann,7|0|1|1$" + grows);
  EXPECT_EQ(dice("ann"), formatText("7:{0}*1 ", egg));
  for (auto& buff : side("ann").dice()[0]->buff_list) buff.lasttick -= buff.tick;
  Loop::tick();
  EXPECT_EQ(dice("ann"), formatText("7:{0}*1 ", egg)) << "must wait for its owner's machine";
  receive(grows + grows);
  EXPECT_EQ(dice("ann"), formatText("7:{0}*2 ", egg));
}

// The opponent's machine reports each die's total damage. The split by kind of damage may differ from the one counted here.
TEST_F(Replay, ImplausibleDamageReportsAreIgnored) {
  startAs("ann");
  auto& damage = side("ben").deck_character[0]->totalDamage;
  const std::array<int64_t, 5> counted{100, 0, 0, 0, 0};
  for (const auto& [reported, isNear] :
       {std::pair("0|120", true), {"60|60", true}, {"7|0", false}, {"1000000000|0", false}}) {
    damage = counted;
    std::string all = reported;
    for (int i = 2; i < 50; ++i) all += "|0";
    receive(formatText("{0},ben,{1}$", wire::BT_battle::CreateDamageMeterInfoPopUp, all));
    EXPECT_EQ(damage != counted, isNear) << reported;
  }
}

TEST_F(Replay, PointsLivesAndLevelsChangeForTheActingPlayer) {
  const struct {
    const char *messages, *anns, *bens;
  } cases[] = {{"3,ann,1|20|1$3,ann,2|90|1$", "20 90 4 1 0", "10 100 4 1 0"},
               {"11,ben,1|1$11,ben,2|1$", "10 100 4 1 0", "10 100 1 1 0"},
               {"12,ben,2|3|1$", "10 100 4 1 0", "10 100 4 3 0"},
               {"9,ann,$9,ben,$9,ben,$", "10 100 4 1 1", "10 100 4 1 2"}};
  for (const auto& c : cases)
    for (const std::string user : {"ann", "ben"}) {
      startAs(user);
      receive(c.messages);
      EXPECT_EQ(points("ann"), c.anns) << c.messages << " seen by " << user;
      EXPECT_EQ(points("ben"), c.bens) << c.messages << " seen by " << user;
    }
}

TEST_F(Replay, InvalidMessagesDoNotAffectLaterOnes) {
  receive("2,ann,7|0|1|11$");
  for (const auto& message :
       std::vector<std::string>{"2,ann,15|0|1|1",
                                "2,ann,3|5|1|1",
                                "2,ann,3|0|1|seed",
                                "2,ann,3|0",
                                formatText("6,ann,7|{0}|2|-1|1|1", int(dicekind::max)),
                                "6,ann,7|1|8|-1|1|1",
                                "6,ann,7|1|2|7|1|1",
                                "3,ann,3|9|1",
                                "12,ann,5|2|1",
                                "13,ann,-1|1",
                                "11,ann,-1|1",
                                "4,,13|1",
                                "5,ann,all",
                                "19,,1#2|ann|1|ben|2|0",
                                "20,ann,6|9|9|1|1",
                                "70,ann,1|2|3",
                                "71,ann,15|0",
                                "15,ben,Ben,1,0,5|135",
                                "x,,",
                                "59,ben,Dice/Dice#True`30`False`9`5`1`1`9`0`0`0`0`0`0`None`,1",
                                "59,ben,Mine_lv01#True`1`False`9`5`1`1`9`0`0`0`0`0`0`None`,1",
                                "59,ben,Mine_lv01#True`30`False`9`120`9000`1`9`0`0`0`0`0`0`None`,1",  // far from any path
                                "59,ben,Mine_lv01#True`30`False`9`1`1`1`9`0`0`0`0`0`0`None`,1",       // would never arrive
                                "59,ben,Projectile_Dragon_a01#True`29`False`9`5`1`1`9`0`0`0`0`0`0`None`,1"}) {
    side("ann").sp_mysp = 0;
    receive(message + "$3,ann,2|55|1$");
    EXPECT_EQ(errors.size(), 1) << message;
    EXPECT_EQ(side("ann").sp_mysp, 55) << message;
    EXPECT_EQ(dice("ann"), "7:1*1 ") << message;
    errors.clear();
  }
  receive("60,ben,77,Boom$");  // a mine that has already exploded here
}

TEST_F(Replay, ReturningPlayersSkipActionsUntilTheSnapshot) {
  receive("4,,12|1$2,ann,7|0|1|1$3,ann,2|55|1$4,,1|1$");
  EXPECT_EQ(dice("ann"), "");
  EXPECT_EQ(Battle_pvp::instance->stagetype, LiveBattle::stage_type::reconnect)
      << "the rest of the text after an action must be dropped, too";
  receive("4,,1|1$2,ann,7|0|1|1$");
  EXPECT_EQ(dice("ann"), "7:1*1 ");
}

// This machine sends 35 fields. The server turns them into a list of 31 for both machines.
TEST_F(Replay, BothMachinesApplyTheSameSetUp) {
  playerinfo::Data_string[ST_characterdata_string::runePlaneData] = "0#1#2#0#0#0*0#1#2#0#0#0*0#0#0#0#0#0";
  playerinfo::Data_string[ST_characterdata_string::MasteryData] = "0&1#2";
  playerinfo::Data_string[ST_characterdata_string::CombatPower] = "1500#1600";
  const std::string deck = "1|1|2|1|3|1|4|1|5|1", runes = "100|30|0|100|30|0|0|0|0",
                    rest = "1|1|0|1|0|0_0_0_0_0_0_0_0|0&1#2";
  const std::string skins = "0_1_0_0_0#0_1_0_0_0#7_3_10_20_30#0_1_0_0_0#0_1_0_0_0",
                    none = "0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0";
  EXPECT_EQ(LiveBattle::ownSetUp("77"), deck + "|150|" + runes + "|Me|0|77|1|0||" + none + "|1500|" + rest);
  EXPECT_EQ(LiveBattle::ownSetUp("77", "ben"), deck + "|150|" + runes + "|Me|0|77|1|0||" + none + "|ben|" + rest)
      << "when reconnecting, the set-up must name the opponent";

  for (int times = 0; times < 2; ++times)
    receive("15,ben,Ben,900,1,4|150|" + deck + "|" + runes + "|1_5#0_2#|" + skins + "|1500|" + rest + "$");
  const player& ben = side("ben");
  EXPECT_EQ(ben.nickname + ben.trophy + ben.castle + ben.castle_LV + ben.combatPower, "Ben900111500");
  EXPECT_EQ(ben.grade, 4);
  EXPECT_EQ(ben.deck_character[2]->id, 3);
  EXPECT_EQ(ben.deck_character[2]->skin.speedPer, 30);
  EXPECT_EQ(ben.YellowRune.CriDmgBonus, 30);
  EXPECT_EQ(ben.RedRune.AtkBonus, 100 + int(ProcessButton::shareOfBuff(1, 5) * 100)) << "a big rune must add its bonus";
  player other;
  GameManager::SetPlayerMasteryBuff("0&1#2", other);
  EXPECT_NE(other.MasteryData_Normal, decltype(other.MasteryData_Normal)());
  EXPECT_EQ(ben.MasteryData_Normal, other.MasteryData_Normal) << "a repeated message must not add the masteries twice";
}

}  // namespace
