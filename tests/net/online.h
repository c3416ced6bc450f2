// The game and a server of its own in one process, with the game's real tables.
#pragma once
#include <gtest/gtest.h>

#include "core/plain_content.h"
#include "core/playerinfo.h"
#include "core/util.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "engine/templates.h"
#include "lobby/shell/loaders.h"
#include "net/central_manager.h"
#include "net/network_manager.h"
#include "server/server.h"

struct Online : testing::Test {
  std::vector<std::string> faults;   // warnings and errors
  std::unique_ptr<server::Server> server;

  void SetUp() override {
    logs::forgetOnce();
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level != logs::Level::info) faults.emplace_back(text);
    });
    PlainContent::open();
    preferences::remove("guest_id");
    FileManager::id.clear();
    ProcessButton::uiRoot();
    startServer();
  }
  void TearDown() override {
    for (const std::string& fault : faults) ADD_FAILURE() << fault;
    server.reset();
    setTemplateSource({});
    Loop::reset();
    logs::setSink({});
  }

  void startServer(const std::string& address = "") {
    const auto folder = std::filesystem::temp_directory_path() / testing::UnitTest::GetInstance()->current_test_info()->name();
    server.reset();
    server = std::make_unique<server::Server>(server::Options{.data = folder, .content = files::shippedFolder(), .address = address});
  }

  // Turns the clock until the condition holds; between the ticks the server answers.
  template <class Condition>
  bool runUntil(Condition condition, float seconds = 5) {
    for (int ticks = int(seconds * 60); ticks > 0 && !condition(); --ticks) {
      Loop::tick();
      const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(2);
      while (server && !(server->idle() && answered()) && std::chrono::steady_clock::now() < deadline) {
        http::pump();
        std::this_thread::sleep_for(std::chrono::microseconds(100));
      }
    }
    return condition();
  }
  static bool answered() { return http::running() == 0; }
  void run(float seconds) {
    runUntil([] { return false; }, seconds);
  }

  RoutineRef connect(const std::string& url) { return UIManager::instance->start(GameManager::Connect(url)); }
  bool signIn() {
    connect(server->url());
    return runUntil([] { return GameManager::session->isInit; });
  }
};
