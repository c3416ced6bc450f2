// A player's SP, lives and levels in a live battle, and what they can afford.
#pragma once

namespace wire {
struct SetUp;
}

namespace server {

class Content;

constexpr int lastTile = 14, lastSlot = 4, maxPowerLevel = 5, maxStars = 7;

struct BoardAccount {
  int lives = 4, sp = 100, price = 10;  // price: SP for the next die
  int purchases = 0;                    // number of summoned dice and bought levels
  std::array<int, 5> powerLevels{1, 1, 1, 1, 1};
  struct MonsterResult {
    int reward = 0, livesLost = 0;
  };
  std::set<int> countedMonsters{};             // monsters of this wave that have been counted, by serial number
  std::map<int, MonsterResult> unconfirmed{};  // monsters that only the other player's game has reported

  BoardAccount() = default;
  BoardAccount(const Content& content, const wire::SetUp& setUp);
  bool summon();                       // false if there isn't enough SP
  void levelUp(int slot, int wanted);  // levels up by one if there is enough SP
  // Adds SP that dice have made. Ignores an amount that they can't have made in `seconds`, the battle's duration so far.
  void earn(int amount, int64_t seconds);

 private:
  int64_t earned = 0, maxPerSecond = 20;  // 20 from masteries alone
};

}  // namespace server
