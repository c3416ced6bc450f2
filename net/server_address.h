// Connects to the server of a live battle.
#pragma once

namespace ProcessButton {

// Asks for the address of the battle server, then tries to connect until it succeeds.
void connectTCPServer(const std::string& serverNum);
void connectTCPServer();  // reconnects to the same server

}  // namespace ProcessButton
