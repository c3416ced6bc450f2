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
  bool runsInRealTime() const { return network || !server; }  // otherwise all requests are answered between two ticks

  const files::Path data = std::filesystem::temp_directory_path() / ("watch" + std::to_string(getpid()));
  server::Account player;
  std::string language = "english";
  Vec2 size{720, 1280};
  std::string host;                        // empty: starts its own server
  files::Path accounts = data / "server";  // the server's folder
  std::optional<server::Server> server;
  std::optional<NetworkConditions> conditions;  // none: a direct connection to the server
  std::optional<PhoneNetwork> network;
  bool sellsForMoney = true;  // whether its own server sells for money
  int speed = 1;              // how fast time passes with a network
  bool started = false;
  bool atTitle = false, isNewDevice = false;
  int64_t serverDateOffset = 0;  // of the server's date, in ms

 private:
  void startServer();
  void open();
  void openTitle();

  std::chrono::steady_clock::time_point nextTick{};  // time of the next tick, if runsInRealTime()
  int64_t serverClockOffset = 0;                     // ms by which the server's steady clock is ahead of the game's
};
