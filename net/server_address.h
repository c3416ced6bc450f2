// Connections whose server must first be asked for: that of a live battle, and the match server when it was lost.
#pragma once

namespace ProcessButton {

// Connect as soon as the address has come, and try again until the connection stands.
void connectTCPServer(const std::string& serverNum);  // the battle server that the players were sent to
void connectTCPServer_Match();

}  // namespace ProcessButton
