// Whole battles without a picture, many times faster than the clock: the computer plays both sides.
#pragma once
#include <gtest/gtest.h>

#include "battle/enemies/monstergenerate.h"
#include "battle/modes_local/local_battle.h"
#include "battle/modes_local/main_scene.h"
#include "core/game_data.h"
#include "core/plain_content.h"
#include "core/playerinfo.h"
#include "core/util.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "lobby/shell/requests.h"
#include "net/central_manager.h"
#include "server/content.h"

using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

inline const std::string noRunes = "0#0#0#0#0#0*0#0#0#0#0#0*0#0#0#0#0#0";

// The five first dice, and an opponent who has the same.
inline void makeAccount() {
  playerinfo::reset();
  FileManager::id = "me";
  for (int die = 1; die <= 5; ++die) {
    auto& row = playerinfo::inventory_Dice[die];
    row[playerinfo::ST_Inventory_Dice::id] = std::to_string(die);
    row[playerinfo::ST_Inventory_Dice::diceClass] = "1";
    playerinfo::Data_int[9 + die] = die;
  }
  for (const auto one : {ST_characterdata_int::grade, ST_characterdata_int::currentSelectDeckPage, ST_characterdata_int::CurrentRunePlane,
                         ST_characterdata_int::castleLv, ST_characterdata_int::greatHallLv, ST_characterdata_int::curguidequestindex})
    playerinfo::Data_int[one] = 1;
  playerinfo::Data_int[ST_characterdata_int::tutorialindex] = 20;
  playerinfo::Data_int[ST_characterdata_int::PvPCount] = 9;
  playerinfo::Data_string[ST_characterdata_string::runePlaneData] = noRunes;
  playerinfo::Data_string[ST_characterdata_string::nickname] = "Me";
}

inline std::string opponent() {
  std::string text = "ai1^Ember^1^100^0^100^";
  for (int die = 1; die <= 5; ++die) text += std::to_string(die) + "^1^0^1^0^0^0^";
  return text + noRunes + "^1^^100^7^3^^0^0^0^1^####^0";
}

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
