// A game client that sends raw bytes to its own server over real sockets.
#pragma once

#include "engine/date.h"
#include "server/account.h"
#include "server/server.h"
#include "wire/frame.h"
#include "wire/http_text.h"
#include "wire/requests.h"

class Socket {
 public:
  Socket(const std::string& address, uint16_t port);
  ~Socket();
  Socket(const Socket&) = delete;
  void send(std::string_view bytes);
  std::string receive();  // waits up to two seconds; empty if nothing arrives or the connection is closed
 private:
  int handle;
};

// Replaces a request's name by its number: "getVipFreeReward,2,," becomes "94,2,,".
std::string named(const std::string& request);

void writeTables(const std::filesystem::path& content);  // small tables with round numbers

class Game {
 public:
  Game();  // starts with an empty folder for accounts, small tables, and a clock that stands still at noon
  explicit Game(const std::filesystem::path& content);
  ~Game();

  std::string http(const std::string& request);               // sends a whole request and returns the answer's body
  std::string post(int type, const std::string& data = "0");  // as the signed-in player
  wire::Answer ask(const std::string& data);                  // PT_Totalpacket
  void signIn(const std::string& id);                         // loads the account
  int64_t number(wire::ST_characterdata_int slot);            // from the current account
  std::string text(wire::ST_characterdata_string slot);
  std::string dice();
  void change(const std::function<void(server::Account&)>& how);  // as if earned elsewhere
  void set(wire::ST_characterdata_int slot, int64_t value);
  void restart();

  std::filesystem::path folder, content;
  int64_t now = parseDate("2026-01-31 12:00");
  std::string player, key, secret;
  std::function<int64_t()> cpuTime = server::threadCpuTime;  // microseconds of work that the server has done
  std::string signInAddress;  // the address that the game signs in to; if empty, the server's own
  std::string start;          // identifies the last sign-in
  std::string once;           // identifies a request that may be repeated
  bool standInShop = true;
  std::unique_ptr<server::Server> server;

 private:
  std::vector<std::string> load();
};

// Returns the data of the first record of this type, and with this key if one is given. "none" if there is no such record.
std::string record(const wire::Answer& answer, wire::BT_ type, const std::string& key = "*");
