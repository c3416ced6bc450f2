// What players have won from the capsule machine: in its window, and as a line that runs through the lobby.
#pragma once

namespace ProcessButton {

void UpdateGachaInfoData();  // in the open window

}  // namespace ProcessButton
