// What a player has in a battle, and what that allows.
#pragma once

namespace wire {
struct SetUp;
}

namespace server {

class Content;

constexpr int lastTile = 14, lastSlot = 4, highestPower = 5, highestStar = 7;

struct BoardAccount {
  int lives = 4, sp = 100, price = 10;  // the price of the next die
  int bought = 0;                       // dice and levels; what merges bring doesn't count
  std::array<int, 5> powerLevels{1, 1, 1, 1, 1};
  struct Fall {
    int reward = 0, lives = 0;  // lives that it cost
  };
  std::set<int> fallen{};         // monsters of this wave that are counted
  std::map<int, Fall> doubted{};  // that are gone on the other machine alone

  BoardAccount() = default;
  BoardAccount(const Content& content, const wire::SetUp& setUp);
  bool summon();                           // false: too dear
  void rise(int slot, int wanted);         // by one level, if it can be paid
  void earn(int amount, int64_t seconds);  // what dice made, if they can have made so much since the battle began

 private:
  int64_t earned = 0, eachSecond = 20;  // at most; masteries alone make so much
};

}  // namespace server
