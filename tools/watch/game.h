// The game that is watched: without a window, and with a server and a new account of its own.
#pragma once
#include "engine/files.h"
#include "engine/geometry.h"
#include "server/account.h"
#include "server/server.h"
#include "tools/network/phone_network.h"

struct Game {
  Game();
  ~Game();

  void start();              // with all that was prepared
  void restart();            // as if it had been closed at once
  void doze(float seconds);  // as the phone does
  void run(float seconds);
  bool runUntil(const std::function<bool()>& test, float seconds);
  bool isTimed() const { return network || !server; }  // else everything is answered between two ticks

  const files::Path data = std::filesystem::temp_directory_path() / ("watch" + std::to_string(getpid()));
  server::Account player;
  std::string language = "english";
  Vec2 size{720, 1280};
  std::string host;                        // empty: a server of its own
  files::Path accounts = data / "server";  // that server's folder
  std::optional<server::Server> server;
  std::optional<Weather> weather;  // none: nothing stands between game and server
  std::optional<PhoneNetwork> network;
  bool takesMoney = true;  // that server
  int speed = 1;           // how fast time passes behind a network
  bool begun = false;
  bool atTitle = false, isNewDevice = false;
  int64_t ahead = 0;  // of the real date

 private:
  void startServer();
  void open();
  void openTitle();

  std::chrono::steady_clock::time_point next{};  // tick of a game that is timed
  int64_t before = 0;                            // how far the games before this one have turned the steady clock
};
