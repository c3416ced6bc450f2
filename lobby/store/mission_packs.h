// Packs whose rewards are claimed one by one after the purchase: one a day, or for trophies. They have a window of their
// own, and tabs in the window of the daily quests.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

enum class Scroll { stays, toNextMission };
void drawMissionPack(Node pack, int product, Scroll scroll);  // `pack` is made from "Package/MissionPack"
int claimableMissions(int product);

}  // namespace ProcessButton
