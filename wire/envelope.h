// The two FlatBuffers messages of the TCP connections: the game's command and the server's answer. Payloads are verified
// before they are read.
#pragma once

namespace wire {

struct Command {
  std::string packetType = "13";
  std::string user, version, clientVersion;
  std::string text;  // the command's number, a comma, then values joined by |
  std::string authKey;
};

std::string commandFrame(const Command& command);                // game to server
std::optional<Command> readCommand(const std::string& payload);  // none if the payload is no command

std::string answerFrame(std::string_view text);  // server to game
std::string errorFrame(int error);               // a ProtocolCS::E_ErrorResult

}  // namespace wire
