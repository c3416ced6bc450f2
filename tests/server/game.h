// A game that speaks to a server of its own over real sockets, with raw bytes.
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
  std::string receive();  // what has come, at the latest after two seconds; empty: nothing, or the end
 private:
  int handle;
};

// "getVipFreeReward,2,," as the game sends it: "94,2,,"
std::string named(const std::string& request);

void writeTables(const std::filesystem::path& content);  // small ones, with round numbers

class Game {
 public:
  Game();  // a new folder for its accounts, small tables, and a clock that stands at noon
  explicit Game(const std::filesystem::path& content);
  ~Game();

  std::string http(const std::string& request);               // a whole exchange; the body of the answer
  std::string post(int type, const std::string& data = "0");  // as the signed-in player
  wire::Answer ask(const std::string& data);                  // PT_Totalpacket
  void signIn(const std::string& id);                         // loads the account
  int64_t number(wire::ST_characterdata_int slot);            // of the account as it stands
  std::string text(wire::ST_characterdata_string slot);
  std::string dice();
  void change(const std::function<void(server::Account&)>& how);  // as if earned elsewhere
  void set(wire::ST_characterdata_int slot, int64_t value);
  void restart();

  std::filesystem::path folder, content;
  int64_t now = parseDate("2026-01-31 12:00");
  std::string player, key, secret;
  std::function<int64_t()> work = server::workDone;  // what the server's answers cost
  std::string called;                                // the address that it signs in to; empty: the server's
  std::string start;                                 // a mark of the last sign-in
  std::string once;                                  // the mark of what is asked, when it may be asked again
  bool standInShop = true;
  std::unique_ptr<server::Server> server;

 private:
  std::vector<std::string> load();
};

// The data of the first record of a type, with this key if one is given; "none" when there is none.
std::string record(const wire::Answer& answer, wire::BT_ type, const std::string& key = "*");
