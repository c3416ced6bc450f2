// What players earn by watching a video.
#pragma once
#include "engine/format.h"

namespace wire {

// Each has its place in the account's adsCoolTime: from when on it can be earned again.
enum class VideoReward { limitedOffer, offersOfTheDay, comfortBox, coopTicket, burningTime };

constexpr int defeatsToComfort = 3;  // lost duels in a row

// The box of the player's class, which lacks one of its own at times.
inline int comfortBoxOf(std::string_view playersClass, std::string_view firstClass, int usual) {
  const std::string_view cell = playersClass.empty() ? firstClass : playersClass;
  const int box = cell.empty() ? -1 : readInt(cell).value_or(0);
  return box < 0 ? usual : box;
}

}  // namespace wire
