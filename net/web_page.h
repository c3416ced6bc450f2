// What opens in the player's browser.
#pragma once

namespace NetworkManager {

void openWebPage(std::string_view page);  // "/terms/" is the server's own, in the player's language

}  // namespace NetworkManager
