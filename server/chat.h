// Chat rooms: "1" is the server's, that of guild n is "-100n". Each keeps its last lines.
#pragma once

namespace server {

struct ChatRoom {
  std::set<std::string> members;
  std::deque<std::string> lines;  // sender#kind#class#name#critical damage#payload#time, the oldest first
};

struct Chat {
  std::map<std::string, ChatRoom> rooms{};
  std::unordered_map<std::string, int64_t> free{};  // when each player has no line to wait for any more
  std::string lobby{};                              // the one or two lines that lobbies show, joined by &
};

}  // namespace server
