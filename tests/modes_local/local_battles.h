// Battles without a screen or a server, many times faster than real time. The computer plays both sides.
#pragma once
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/main_scene.h"
#include "battle/modes_local/battle_single.h"
#include "core/game_data.h"
#include "core/plain_content.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "net/central_manager.h"
#include "server/content.h"
#include "tests/modes_local/fighters.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

using playerinfo::ST_characterdata_int;
using playerinfo::ST_characterdata_string;

// Sets up an account, the tables and the server's answers while an instance exists.
struct LocalBattles {
  std::vector<std::string> requests;  // sent to the server
  Fighter me, you;
  // The server's answer to a search for a computer opponent.
  std::function<std::string()> findOpponent = [this] { return opponent(you); };

  LocalBattles() { open(); }
  ~LocalBattles() { close(); }

  static const std::string& tables() {
    static const std::string tables = server::Content(files::shippedFolder() / "data").gameData();
    return tables;
  }
  void open() {
    PlainContent::open();
    if (!GameDataManager::LoadGameData(tables())) throw std::runtime_error("the tables are damaged");
    makeAccount(me);
    GameManager::bUserAIMode = true;
    ProcessButton::connections.SendPacket = [this](wire::PACKETTYPE type, const std::string& data, bool) {
      requests.push_back(data);
      if (type == wire::PACKETTYPE::PT_Totalpacket && std::stoi(data) == int(wire::Totalpacket_type::FindAI))
        dynamic_cast<BattleFrame&>(*BattleMode::current).receiveOpponent(findOpponent());
    };
  }
  void close() {
    ProcessButton::connections = connections_;
    GameManager::bUserAIMode = false;
    Loop::reset();
  }
  static void begin(BattleManager::battletype mode, uint64_t seed) {
    visualRandom = Random(seed);
    mainScene::startBattle(mode);
  }
  // Starts a duel and stops it in its first wave: nobody plays, and no monsters come.
  static Ref<Battle_single> beginEmpty(uint64_t seed = 1) {
    begin(BattleManager::battletype::single, seed);
    const auto battle = Battle_single::instance;
    runUntil([&] { return battle->stagetype == Battle_single::stage_type::normal; }, 60);
    GameManager::bUserAIMode = false;
    battle->StartPowUpNoUse = false;
    battle->my_player_you->fAI_DelayTime = battle->WaveTime = 1e9f;
    for (const bool isme : {true, false}) GetPlayerbyBattle(isme)->resetTileCharacter();
    return battle;
  }
  static bool runUntil(const std::function<bool()>& test, int seconds) {
    for (int i = 0; i < seconds * 60 && !test(); ++i) Loop::tick();
    return test();
  }
  std::vector<std::string> sent(wire::Totalpacket_type type) const {
    std::vector<std::string> found;
    std::ranges::copy_if(requests, std::back_inserter(found),
                         [&](const auto& data) { return data.starts_with(std::to_string(int(type)) + ","); });
    return found;
  }

 private:
  // The real connections, restored at the end.
  const decltype(ProcessButton::connections) connections_ = ProcessButton::connections;
};
