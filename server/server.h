// The game's servers: accounts and game data over HTTP, battles, chat and matchmaking over TCP, and patch files. The game
// starts one inside itself if no server address is set; server/main.cpp runs it on its own.
#pragma once

#include "settled_date.h"

namespace server {

int64_t steadyTime();
int64_t threadCpuTime();  // processor time of this thread, in microseconds

struct Options {
  std::filesystem::path data = "data";               // folder for the accounts
  std::filesystem::path content;                     // built content: data/ for the server, patch/ for the game
  std::string address;                               // empty: a loopback address that no other server uses
  std::vector<std::string> names{};                  // further host names; those in the certificate are known
  uint16_t port = 0;                                 // for HTTP; 0: any free one. The TCP ports are fixed
  std::filesystem::path certificate{}, key{};        // PEM files for all ports; empty: no encryption
  std::vector<std::string> fileHosts{};              // games download the patch from one of these; empty: from here
  bool standInShop = false;                          // accepts every payment unchecked, to try things out
  std::function<int64_t()> now = SettledDate();      // the date; called on the server's thread, like the next two
  std::function<int64_t()> steady = steadyTime;      // milliseconds that never go back, for battles
  std::function<int64_t()> cpuTime = threadCpuTime;  // processor time, to limit expensive requests
  uint64_t seed = 0;                                 // for random numbers; 0: a different one each time
};

struct AddressTaken : std::runtime_error {
  using runtime_error::runtime_error;
};

class Server {
 public:
  explicit Server(Options options);  // runs until it is destroyed; throws if it can't start
  ~Server();

  const std::string& address() const;
  const std::string& url() const;  // such as http://127.1.2.3:40000
  // True if everything that was sent before this call is handled, and every answer has left.
  bool idle();

 private:
  struct Running;
  std::unique_ptr<Running> running;
};

}  // namespace server
