// The game's servers on this machine: accounts and data over HTTP, battle, chat and match over TCP, patch
// files. The game starts one inside itself when no server address is set; server/main.cpp runs it alone.
#pragma once

#include "settled_date.h"

namespace server {

int64_t steadyTime();
int64_t workDone();  // by this thread: the processor's time, in microseconds

struct Options {
  std::filesystem::path data = "data";           // the accounts
  std::filesystem::path content;                 // what the build has baked: data/ for the server, patch/ for the game
  std::string address;                           // empty: a loopback address that nobody else uses
  std::vector<std::string> names{};              // what else games call it; those of its certificate are known
  uint16_t port = 0;                             // of HTTP; 0: a free one. The TCP ports are fixed
  std::filesystem::path certificate{}, key{};    // for all ports, in PEM; none: they speak openly
  std::vector<std::string> fileHosts{};          // games fetch their content from one of these; none: from here
  bool standInShop = false;                      // sells for money to who says that they have paid: to try things out
  std::function<int64_t()> now = SettledDate();  // the date; called on the server's thread, as the next one
  std::function<int64_t()> steady = steadyTime;  // milliseconds that only go forward: the clock of battles
  std::function<int64_t()> work = workDone;      // what answers cost
  uint64_t seed = 0;                             // of what is drawn; 0: another one each time
};

struct AddressTaken : std::runtime_error {
  using runtime_error::runtime_error;
};

class Server {
 public:
  explicit Server(Options options);  // runs from here to its end; throws when it can't
  ~Server();

  const std::string& address() const;
  const std::string& url() const;  // http://127.1.2.3:40000
  // Everything that had been sent to it before this call is handled, and every answer has left.
  bool idle();

 private:
  struct Running;
  std::unique_ptr<Running> running;
};

}  // namespace server
