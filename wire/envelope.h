// The two FlatBuffers messages of the TCP connections: what the game sends and what a server answers.
// Payloads are verified before they are read.
#pragma once

namespace wire {

struct Command {
  std::string packetType = "13";
  std::string user, version, clientVersion;
  std::string text;  // number, comma, values joined by |
  std::string authKey;
};

std::string commandFrame(const Command& command);                // game to server
std::optional<Command> readCommand(const std::string& payload);  // none: not such a message

std::string answerFrame(std::string_view text);  // server to game
std::string errorFrame(int error);               // a ProtocolCS::E_ErrorResult

}  // namespace wire
