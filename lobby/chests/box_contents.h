// What a box can hold.
#pragma once
#include "core/game_data.h"
#include "engine/node.h"

namespace ProcessButton {

// As tiles of a window with "chest", "TitleText", "CardObject/Grid"; cards from common to legendary or the other way round.
void showBoxContents(Node window, int box, bool bestFirst = false);
void openBoxContents(int box);  // a window that only shows them: what a tap on a box opens wherever one is seen

// What a column of the box's row stands for: "5" are certain, "1#30" comes with luck.
struct Amount {
  int most = 0;
  bool certain = true;
  std::string text() const;  // "x5", "0 ~ 1"
};
Amount inBox(int box, GameDataManager::boxTemplate_ column);  // some boxes hold more for players of higher classes

}  // namespace ProcessButton
