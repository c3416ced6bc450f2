// The game that is watched: without a window, with its own server and a new account.
#pragma once
#include "engine/files.h"
#include "engine/geometry.h"
#include "server/account.h"
#include "server/server.h"
#include "tools/network/phone_network.h"

struct Game {
  Game();
  ~Game();

  void start();              // after all preparations
  void restart();            // as if the game was closed without warning
  void doze(float seconds);  // as if the phone was asleep
  void run(float seconds);
  bool runUntil(const std::function<bool()>& test, float seconds);
  bool isTimed() const { return network || !server; }  // otherwise all requests are answered between two ticks

  const files::Path data = std::filesystem::temp_directory_path() / ("watch" + std::to_string(getpid()));
  server::Account player;
  std::string language = "english";
  Vec2 size{720, 1280};
  std::string host;                        // empty: starts its own server
  files::Path accounts = data / "server";  // the server's folder
  std::optional<server::Server> server;
  std::optional<Weather> weather;  // none: a direct connection to the server
  std::optional<PhoneNetwork> network;
  bool takesMoney = true;  // whether its own server sells for money
  int speed = 1;           // how fast time passes with a network
  bool begun = false;
  bool atTitle = false, isNewDevice = false;
  int64_t ahead = 0;  // of the server's date, in ms

 private:
  void startServer();
  void open();
  void openTitle();

  std::chrono::steady_clock::time_point next{};  // time of the next tick, if isTimed()
  int64_t before = 0;                            // ms by which the server's steady clock is ahead of the game's
};
