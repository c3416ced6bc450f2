// News of what players have won from the capsule machine, shown in its window and as a line that runs through the lobby.
#pragma once

namespace ProcessButton {

void UpdateGachaInfoData();  // redraws the news in the open window

}  // namespace ProcessButton
