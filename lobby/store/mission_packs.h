// Packs whose rewards are claimed one by one once they are bought: on each of many days, or for trophies. They have a window
// of their own, and tabs in that of the daily quests.
#pragma once
#include "engine/node.h"

namespace ProcessButton {

enum class Scroll { stays, toNextMission };
void drawMissionPack(Node pack, int product, Scroll scroll);  // into an object made from "Package/MissionPack"
int claimableMissions(int product);

}  // namespace ProcessButton
