// A duel of "ann" against "ben", seen from the machine of either one.
#pragma once
#include "battle/modes_live/battle_pvp.h"
#include "tests/modes_local/local_battle_test.h"

struct DuelTest : LocalBattleTest {
  std::vector<std::string> errors;
  std::string own;

  void SetUp() override {
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    startAs("ann");
  }
  void TearDown() override {
    for (const std::string& error : errors) ADD_FAILURE() << error;
    logs::setSink({});
  }

  static std::string setUp(const std::string& user, const std::array<int, 5>& deck) {
    std::string dice;
    for (const int kind : deck) dice += std::to_string(kind) + "|1|";
    return "15," + user + "," + user + ",100,0,5|135|" + dice +
           "100|20|30|0|0|0|0|0|0||0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0#0_1_0_0_0|1500|0|0|0|1|64|0_0_0_0_0_0_0_0|####$";
  }
  void startAs(const std::string& user, std::array<int, 5> anns = {1, 2, 3, 4, 5},
               std::array<int, 5> bens = {6, 7, 8, 9, 10}) {
    close();
    open();
    own = FileManager::id = user;
    GameManager::bUserAIMode = false;
    begin(BattleManager::battletype::pvp, 1);
    std::string seeds;
    for (int i = 0; i < 74; ++i) addItem(seeds, '#', 7 * i);
    receive(setUp("ann", anns) + setUp("ben", bens) + "19,," + seeds + "|ann|1|ben|2|0$4,,10|1$");
  }
  static void receive(const std::string& messages) {
    GameManager::ReceiveDataTCP(messages);
    Loop::tick();
  }
  player& side(const std::string& user) const { return *Battle_pvp::instance->GetPlayer(user); }
};
