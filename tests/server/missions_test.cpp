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

TEST_F(Missions, DiceReturnWithReward) {
  ASSERT_EQ(game.text(Text::DailyTribe), "0*1") << "must be the only mission for this level";
  EXPECT_FALSE(succeeds("missionInfo,1*1*0,0,2*1")) << "a die can't be sent twice";
  EXPECT_FALSE(succeeds("missionInfo,1*8*0,0,2*1")) << "must refuse a die that the player doesn't own";
  EXPECT_TRUE(succeeds("missionInfo,1*2*0,0,2*1"));
  EXPECT_EQ(game.text(Text::Dispatching), "1*2*0");
  EXPECT_FALSE(succeeds("missionInfo,3*4*0,0,2*1")) << "must not start a mission twice";
  EXPECT_FALSE(succeeds("missionReward,1,100,9999#0")) << "must not pay before the dice are back";

  game.now += 30 * minuteMs;
  EXPECT_EQ(record(game.ask("missionReward,1,100,9999#0"), BT_::showReaction, "15"), "1*2000");
  EXPECT_FALSE(succeeds("missionReward,1,100,9999#0")) << "must be paid only once";
  EXPECT_EQ(game.number(Number::MissionLevel), 2);
  EXPECT_EQ(game.text(Text::Dispatching), "0*0*0") << "the dice must be free again";
}

TEST_F(Missions, RunningMissionContinuesNextDay) {
  EXPECT_TRUE(succeeds("missionInfo,1*2*0,0,2*1"));
  game.now += dayMs;
  EXPECT_EQ(game.text(Text::DailyTribe), "0*1");
  EXPECT_EQ(game.text(Text::RemainDipatch), "1*1");
  EXPECT_FALSE(succeeds("missionInfo,1*3*0,0,2*1")) << "must refuse, as the other die is still away";
  EXPECT_EQ(record(game.ask("remainMissionReward,1,100,2000#0"), BT_::showReaction, "15"), "1*2000");
  game.now += dayMs;
  EXPECT_EQ(game.text(Text::RemainDipatch), "2*1") << "no mission must be left over";
  game.now += dayMs;
  EXPECT_TRUE(succeeds("missionInfo,1*2*0,0,2*1"));
  EXPECT_EQ(game.text(Text::Dispatching), "0*0*0#0*0*0") << "must not start today's mission with the dice for yesterday's";
}

TEST_F(Missions, CombatPowerMilestonesPayOnce) {
  const auto claim = [&](const std::string& milestone) {
    return game.post(int(wire::PACKETTYPE::PT_CombatPower_Reward), milestone + ",999999").find("True") != std::string::npos;
  };
  EXPECT_TRUE(claim("1"));
  EXPECT_EQ(game.number(Number::crystal), 30);
  EXPECT_FALSE(claim("1"));
  EXPECT_FALSE(claim("2")) << "must not believe the power that the game reports";
}

}  // namespace
