// What the game shows comes from its server: bundles by a list, kept in the cache and fetched again only when changed.
#pragma once
#include "engine/routine.h"

namespace Patch {

// Ends with everything in place. What fails is told and can be tried again.
Routine update(std::string serverAddress);

}  // namespace Patch
