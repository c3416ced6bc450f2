// The connection of a live battle, whose server must first be asked for.
#pragma once

namespace ProcessButton {

// To the battle server that the players were sent to: as soon as its address has come, and again until it stands.
void connectTCPServer(const std::string& serverNum);
void connectTCPServer();  // anew, to the same one

}  // namespace ProcessButton
