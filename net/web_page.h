// Opens web pages in the player's browser.
#pragma once

namespace NetworkManager {

void openWebPage(std::string_view page);  // "/terms/" is a page of the game server, in the player's language

}  // namespace NetworkManager
