// The chat of co-op partners during a battle. Lines that arrive while the window is closed appear when it opens.
#pragma once

namespace ProcessButton {

void ShowBattleChat(bool bShow);
void AddBattleChat(bool isme, std::string_view chat, bool alert);  // chat: a line with escaped characters, as it is sent

}  // namespace ProcessButton
