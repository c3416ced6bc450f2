#include "battle/modes_local/battle_single.h"
#include "core/sound_manager.h"
#include "engine/touch.h"
#include "local_battle_test.h"

namespace {

bool isPlaying(const std::string& sound) {
  const auto playing = SoundManager::playing();
  return std::ranges::find(playing, sound) != playing.end();
}

TEST_F(LocalBattleTest, DraggingAndTappingGiveFeedbackAtOnce) {
  GameManager::bUserAIMode = false;
  begin(BattleManager::battletype::single, 3);
  ASSERT_TRUE(runUntil([] { return BattleManager::instance->isRuneSpawnComplete; }, 20));
  player& me = *Battle_single::instance->my_player_me;
  const auto put = [&](int tile, int kind) {
    me.place(tile, {kind}, true);
    return me.tile_character[size_t(tile)];
  };
  const auto fire = put(0, 1), ice = put(6, 5), twin = put(12, 1);
  const auto drag = [&](Vec2 to) {
    fire->OnPress(true);
    fire.node().placeWorld(to);
    for (int i = 0; i < 20; ++i) Loop::tick();
    fire->OnPress(false);
  };
  ice->stargrade = 2;
  twin->stargrade = 3;
  drag(ice.node().world());
  EXPECT_TRUE(isPlaying("Buttion03")) << "another kind must refuse the die";
  runUntil([] { return false; }, 2);
  twin->stargrade = 1;
  drag(twin.node().world());
  EXPECT_TRUE(runUntil([] { return isPlaying("Battle_Dice_Combine"); }, 2));
  EXPECT_EQ(twin->stargrade, 2);

  runUntil([] { return false; }, 2);
  me.sp_mysp = 0;
  BattleManager::instance->battleObj.find("Attack").get<TouchArea>()->click();
  EXPECT_TRUE(isPlaying("Buttion03")) << "must refuse, as there isn't enough SP";

  for (const Node slot : Battle_single::instance->getcombatdeckobj(true))
    EXPECT_EQ(Touch::areaAt(slot.world() * unitsPerWorld).node(), slot) << "nothing may cover the deck";
}

}  // namespace
