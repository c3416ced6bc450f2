// The same seed text and the same actions at the same ticks give the same battle, however it is drawn.
#include "engine/clock.h"
#include "tests/modes_local/local_battle_test.h"

namespace {

// Writes down all chance that was drawn and both boards at each wave's start, and plays for a person meanwhile.
struct Witness : Component {
  static constexpr Order order = Order::rest;
  std::string seen;
  int wave = 0;

  void update() override {
    act();
    if (monstergenerate::instance->WaveCount == wave) return;
    wave = monstergenerate::instance->WaveCount;
    seen += "\nwave " + std::to_string(wave) + ":";
    for (const int count : BattleManager::instance->randCountList()) seen += " " + std::to_string(count);
    for (const bool isme : {true, false})
      for (const auto& die : Battle_single::instance->side(isme)->dice())
        seen += " " + std::to_string(die->tileindex) + "/" + std::to_string(die->id) + "*" + std::to_string(die->stargrade);
  }

  static void act() {
    using Button = BattleMode::Button;
    const auto battle = Battle_single::instance;
    if (Clock::ticks() % 37 == 0) battle->onbutton(true, Button::attack, 0, false, false);
    if (Clock::ticks() % 411 == 0) battle->onbutton(true, Button::deck_character_levelup, int(Clock::ticks() % 5), false, false);
    if (Clock::ticks() % 97 != 0) return;
    for (const auto& die : battle->my_player_me->dice()) {
      die->CombineTargetDice = die->FindNearCharacter(-1, true, false);
      if (!die->CombineTargetDice) continue;
      die->start(die->MoveToTargetCombine());
      return;
    }
  }
};

struct Sameness : LocalBattleTest {
  // The dice of a side whose deck holds these kinds, drawn every so many seconds.
  std::string play(uint64_t seed, double picture, uint64_t otherLooks = 0) {
    close();
    open();
    GameManager::bUserAIMode = false;
    begin(BattleManager::battletype::single, seed);
    looks = Random(otherLooks);
    const auto witness = create("witness").add<Witness>();
    while (witness->wave < 5 && !Battle_single::instance->resultobj) Loop::run(picture);
    return witness->seen;
  }
};

TEST_F(Sameness, NeitherTheScreenNorWhatIsOnlySeenChangesABattle) {
  const std::array<int, 5> decks[] = {{1, 2, 3, 4, 5}, {7, 17, 33, 30, 47}, {64, 41, 44, 12, 23}, {29, 36, 39, 40, 43}, {20, 22, 24, 35, 38}};
  for (const auto& deck : decks) {
    me.dice = you.dice = deck;
    const std::string once = play(3, 1 / 60.0);
    EXPECT_GT(std::ranges::count(once, '\n'), 2);
    EXPECT_EQ(once, play(3, 1 / 30.0));
    EXPECT_EQ(once, play(3, 1 / 60.0, 99)) << "a rule reads what is only for the eye";
    EXPECT_NE(once, play(4, 1 / 60.0));
  }
}

}  // namespace
