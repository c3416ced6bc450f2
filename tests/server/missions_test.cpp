#include <gtest/gtest.h>

#include "game.h"

using wire::BT_;
using Number = wire::ST_characterdata_int;
using Text = wire::ST_characterdata_string;

namespace {

struct Missions : testing::Test {
  Game game;
  Missions() { game.signIn("mira"); }
  bool succeeds(const std::string& request) { return game.ask(request).header.find("True") != std::string::npos; }
};

TEST_F(Missions, DiceGoAwayAndComeBackWithTheReward) {
  ASSERT_EQ(game.text(Text::DailyTribe), "0*1") << "the only one for this level";
  EXPECT_FALSE(succeeds("missionInfo,1*1*0,0,2*1")) << "a die can't go twice";
  EXPECT_FALSE(succeeds("missionInfo,1*8*0,0,2*1")) << "nor one that isn't owned";
  EXPECT_TRUE(succeeds("missionInfo,1*2*0,0,2*1"));
  EXPECT_EQ(game.text(Text::Dispatching), "1*2*0");
  EXPECT_FALSE(succeeds("missionInfo,3*4*0,0,2*1")) << "it is under way";
  EXPECT_FALSE(succeeds("missionReward,1,100,9999#0")) << "not back yet";

  game.now += 30 * minuteMs;
  EXPECT_EQ(record(game.ask("missionReward,1,100,9999#0"), BT_::showReaction, "15"), "1*2000");
  EXPECT_FALSE(succeeds("missionReward,1,100,9999#0")) << "once only";
  EXPECT_EQ(game.number(Number::MissionLevel), 2);
  EXPECT_EQ(game.text(Text::Dispatching), "0*0*0") << "the dice are free again";
}

TEST_F(Missions, AMissionUnderWayOutlivesItsDay) {
  EXPECT_TRUE(succeeds("missionInfo,1*2*0,0,2*1"));
  game.now += dayMs;
  EXPECT_EQ(game.text(Text::DailyTribe), "0*1");
  EXPECT_EQ(game.text(Text::RemainDipatch), "1*1");
  EXPECT_FALSE(succeeds("missionInfo,1*3*0,0,2*1")) << "the first die is still away";
  EXPECT_EQ(record(game.ask("remainMissionReward,1,100,2000#0"), BT_::showReaction, "15"), "1*2000");
  game.now += dayMs;
  EXPECT_EQ(game.text(Text::RemainDipatch), "2*1") << "nothing is left over";
  game.now += dayMs;
  EXPECT_TRUE(succeeds("missionInfo,1*2*0,0,2*1"));
  EXPECT_EQ(game.text(Text::Dispatching), "0*0*0#0*0*0") << "they were chosen for yesterday's mission";
}

TEST_F(Missions, CombatPowerIsRewardedOnceForEachMilestone) {
  const auto claim = [&](const std::string& milestone) {
    return game.post(int(wire::PACKETTYPE::PT_CombatPower_Reward), milestone + ",999999").find("True") != std::string::npos;
  };
  EXPECT_TRUE(claim("1"));
  EXPECT_EQ(game.number(Number::crystal), 30);
  EXPECT_FALSE(claim("1"));
  EXPECT_FALSE(claim("2")) << "whatever power the game names";
}

}  // namespace
