// The hall of fame stores who was the first to reach each milestone.
#pragma once
#include "world.h"

namespace server {

// Records milestones that an account has just reached.
void recordMilestones(World& world, const Account& before, const Account& now);

}  // namespace server
