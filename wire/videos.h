// Rewards for watching a video.
#pragma once
#include "engine/format.h"

namespace wire {

// Each reward has its place in the account's adsCoolTime, which stores when the player can earn it again.
enum class VideoReward { limitedOffer, offersOfTheDay, comfortBox, coopTicket, burningTime };

constexpr int defeatsToComfort = 3;  // lost duels in a row

// Returns the comfort box for the player's class. If the class has none, the first class's box or the usual one replaces it.
inline int comfortBoxOf(std::string_view playersClass, std::string_view firstClass, int usual) {
  const std::string_view cell = playersClass.empty() ? firstClass : playersClass;
  const int box = cell.empty() ? -1 : readInt(cell).value_or(0);
  return box < 0 ? usual : box;
}

}  // namespace wire
