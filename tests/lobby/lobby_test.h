// Pretends that the player is in the lobby, and records everything that the game sends: requests as "type:values", and
// messages to other servers with their channel in front, such as "match 1,...".
#pragma once
#include "engine/touch.h"
#include "tests/game_test.h"
#include "tests/modes_local/fighters.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "ui/screens.h"

struct LobbyTest : GameTest {
  std::vector<std::string> sent;
  bool online = true;
  const ProcessButton::Connections before = ProcessButton::connections;

  void SetUp() override {
    GameTest::SetUp();
    makeAccount();
    ProcessButton::curUIState = ProcessButton::UI_STATE::lobby;
    auto& connections = ProcessButton::connections;
    connections.SendPacket = [this](wire::PACKETTYPE type, const std::string& data, bool) {
      sent.push_back(std::to_string(int(type)) + ":" + data);
    };
    connections.SendServerTCP = [this](const std::string& text, int channel) {
      sent.push_back(std::array{"battle ", "chat ", "match "}.at(size_t(channel)) + text);
    };
    connections.isConnected = [this](int channel) { return online && channel != 0; };
    connections.reopen = [this](int channel) { sent.push_back("reopen " + std::to_string(channel)); };
  }
  void TearDown() override {
    ProcessButton::connections = before;
    playerinfo::reset();
    GameTest::TearDown();
  }

  static void tap(Node window, const char* button) { window.find(button).get<TouchArea>()->click(); }
  std::vector<std::string> newlySent() {
    run(0.5f);
    return std::exchange(sent, {});
  }
  bool wasSent(const std::string& message) {
    run(0.05f);
    return std::ranges::count(sent, message) > 0;
  }
};
