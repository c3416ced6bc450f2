// Downloads the game's content: bundles named in a list. A cache keeps them, so only changed bundles are downloaded again.
#pragma once
#include "engine/routine.h"
#include "engine/state.h"

namespace Patch {

// Ends when all bundles are up to date. After a failure, the player can try again with the next host. Asks the player before
// a download, unless the server runs on this device.
Routine update(std::vector<std::string> hosts, bool isOnDevice);
std::optional<float> progress();  // of the download, from 0 to 1; none if there is no download
bool isAsking();                  // true while update() waits for the player's answer

// For use while the game runs. If there is a new version that every player needs, leads the player back to the title.
Routine checkVersion();
// Downloads the pictures that can change while the game runs, such as those of the news. The game uses them as soon as they
// arrive.
void updateRealTime();
inline PerLogin<std::string> realTimeVersion;  // the version of these pictures that the server named last

}  // namespace Patch
