// One purchase and one upgrade at a time: set by who asks for it, off with the server's answer, whatever it says.
#pragma once

namespace ProcessButton {
inline bool isBuying = false, isUpgradeProcessing = false;
}
