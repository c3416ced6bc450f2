// What the game shows comes from its server: bundles by a list, kept in the cache and fetched again only when changed.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace Patch {

// Ends with everything in place. The files come from any of the hosts. What fails is told and can be tried again, with the
// next host; a large download is asked for, unless the files come from this device.
Routine update(std::vector<std::string> hosts, bool isOnDevice);
std::optional<float> progress();  // of its downloads; none while there are none
bool isAsking();                  // it waits for the player's answer

// While the game runs. Is there a version that every player must have? Then the player is led back to the title.
Routine checkVersion();
// The bundle of pictures that change between versions; they are shown as soon as they are here.
void updateRealTime();
inline PerLogin<std::string> realTimeVersion;  // of that bundle, as the server told it last

}  // namespace Patch
