// The game and its own server in one process, with the game's real tables.
#pragma once
#include <gtest/gtest.h>

#include <thread>

#include "core/plain_content.h"
#include "core/playerinfo.h"
#include "core/signed_in.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/templates.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "server/server.h"
#include "ui/loaders.h"

struct Online : testing::Test {
  std::vector<std::string> faults;             // warnings and errors
  std::atomic<int64_t> serverClockOffset = 0;  // milliseconds by which the server's clock is ahead
  std::unique_ptr<server::Server> server;

  void SetUp() override {
    logs::resetErrorOnce();
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level != logs::Level::info) faults.emplace_back(text);
    });
    files::setDataFolder(std::filesystem::temp_directory_path() / "device");
    preferences::reload();
    preferences::remove("guest_id");
    PlainContent::open();
    FileManager::id.clear();
    startServer();
  }
  void TearDown() override {
    for (const std::string& fault : faults) ADD_FAILURE() << fault;
    server.reset();
    setTemplateSource({});
    Loop::reset();
    logs::setSink({});
  }

  virtual void startServer() { startServer("", 0); }
  void startServer(const std::string& address, int port) {
    const auto folder =
        std::filesystem::temp_directory_path() / testing::UnitTest::GetInstance()->current_test_info()->name();
    server = std::make_unique<server::Server>(
        server::Options{.data = folder,
                        .content = files::shippedFolder(),
                        .address = address,
                        .port = uint16_t(port),
                        .standInShop = true,
                        .now = [this] { return Clock::realDate() + serverClockOffset; },
                        .steady = [this] { return server::steadyTime() + serverClockOffset; }});
  }
  void restartServer() {
    const std::string address = server->address(), url = server->url();
    server.reset();
    startServer(address, parseInt(url.substr(url.rfind(':') + 1)));
  }

  // Runs ticks until the condition holds. After each tick, waits for the answers to all requests.
  bool runUntil(const std::function<bool()>& condition, float seconds = 5) {
    for (int ticks = int(std::lround(seconds * 60)); ticks > 0 && !condition(); --ticks) {
      Loop::tick();
      const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(5);
      while (((server && !server->idle()) || http::running()) && std::chrono::steady_clock::now() < deadline) {
        http::pump();
        std::this_thread::sleep_for(std::chrono::microseconds(50));
      }
    }
    return condition();
  }
  void run(float seconds) {
    runUntil([] { return false; }, seconds);
  }

  void connect(const std::string& url) {
    ProcessButton::uiRoot();
    NetworkManager::koreaServer = url;
    UIManager::instance->start(GameManager::Connect());
  }
  bool signIn() {
    connect(server->url());
    return runUntil([] { return *GameManager::isGameStarted; });
  }
};
