// Short lines between two partners during a co-op battle. What arrives while the window is closed waits for it.
#pragma once

namespace ProcessButton {

void ShowBattleChat(bool bShow);
void AddBattleChat(bool isme, std::string_view chat, bool alert);  // a line as the servers write it

}  // namespace ProcessButton
