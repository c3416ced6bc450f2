// Whole battles without a picture, many times faster than the clock: the computer plays both sides.
#pragma once
#include <gtest/gtest.h>

#include "battle/enemies/monstergenerate.h"
#include "battle/modes_local/local_battle.h"
#include "battle/modes_local/main_scene.h"
#include "core/game_data.h"
#include "core/plain_content.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "lobby/shell/requests.h"
#include "net/central_manager.h"
#include "server/content.h"
#include "tests/modes_local/fighters.h"

using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

struct LocalBattleTest : testing::Test {
  std::vector<std::string> requests;   // to the server
  const decltype(ProcessButton::connections) connections = ProcessButton::connections;

  static int typeOf(std::string_view data) { return readInt(split(data, ',')[0]).value_or(-1); }
  std::vector<std::string> sent(wire::Totalpacket_type type) const {
    std::vector<std::string> found;
    std::ranges::copy_if(requests, std::back_inserter(found), [&](const auto& data) { return typeOf(data) == int(type); });
    return found;
  }

  void SetUp() override {
    PlainContent::open();
    static const std::string tables = server::Content(files::shippedFolder() / "data").gameData();
    ASSERT_TRUE(GameDataManager::LoadGameData(tables));
    makeAccount();
    GameManager::bUserAIMode = true;
    ProcessButton::connections.SendPacket = [this](wire::PACKETTYPE, const std::string& data, bool) {
      requests.push_back(data);
      if (typeOf(data) == int(wire::Totalpacket_type::FindAI)) dynamic_cast<LocalBattle&>(*BattleMode::current).receiveOpponent(opponent());
    };
  }
  void TearDown() override {
    ProcessButton::connections = connections;
    GameManager::bUserAIMode = false;
    Loop::reset();
  }
  static void begin(BattleManager::battletype mode, uint64_t seed) {
    looks = Random(seed);
    mainScene::startBattle(mode);
  }
  static bool runUntil(const std::function<bool()>& test, int seconds) {
    for (int i = 0; i < seconds * 60 && !test(); ++i) Loop::tick();
    return test();
  }
};
