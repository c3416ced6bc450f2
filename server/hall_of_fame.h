// The hall of fame remembers who has reached each of its milestones first.
#pragma once
#include "world.h"

namespace server {

void noteMilestones(World& world, const Account& before, const Account& now);  // that an account has just reached

}  // namespace server
