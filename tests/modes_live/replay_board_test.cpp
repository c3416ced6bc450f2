// What the battle server tells both machines, and what becomes of their boards.
#include "battle/modes_live/battle_pvp.h"
#include "engine/format.h"
#include "tests/modes_local/local_battle_test.h"

namespace {

// A duel of "ann" and "ben", as one of their machines sees it.
struct Replay : LocalBattleTest {
  std::vector<std::string> errors;
  std::string own;

  void SetUp() override {
    logs::setSink([this](logs::Level level, std::string_view text) {
      if (level == logs::Level::error) errors.emplace_back(text);
    });
    sit("ann");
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
  void sit(const std::string& user, std::array<int, 5> anns = {1, 2, 3, 4, 5}, std::array<int, 5> bens = {6, 7, 8, 9, 10}) {
    close();
    open();
    own = FileManager::id = user;
    GameManager::bUserAIMode = false;
    begin(BattleManager::battletype::pvp, 1);
    std::string seeds;
    for (int i = 0; i < 74; ++i) seeds += (i ? "#" : "") + std::to_string(7 * i);
    hear(setUp("ann", anns) + setUp("ben", bens) + "19,," + seeds + "|ann|1|ben|2|0$4,,10|1$");
  }
  static void hear(const std::string& messages) {
    GameManager::ReceiveDataTCP(messages);
    Loop::tick();
  }
  player& side(const std::string& user) const { return *Battle_pvp::instance->GetPlayer(user); }

  // "7:1*2" is a die of kind 1 with two stars on tile 7.
  std::string dice(const std::string& user) const {
    std::string text;
    for (const auto& die : side(user).dice()) text += formatText("{0}:{1}*{2} ", die->tileindex, die->id, die->stargrade);
    return text;
  }
  std::string points(const std::string& user) const {
    const player& one = side(user);
    return formatText("{0} of {1}, {2} lives", one.sp_mysp, one.sp_button, one.hp);
  }
};

TEST_F(Replay, EveryActionChangesTheBoardOfWhoActed) {
  const struct {
    const char *messages, *anns, *bens;
  } cases[] = {
      {"2,ann,7|0|1|11$2,ben,7|1|1|12$", "7:1*1 ", "7:7*1 "},
      {"2,ann,7|0|1|11$2,ann,7|1|1|12$", "0:2*1 7:1*1 ", ""},             // taken meanwhile: the first free one
      {"2,ann,7|-1|1|0$2,ann,8|0|1|12$", "", ""},                         // refused, and the end of its text
      {"2,ann,7|0|1|1$2,ann,8|0|1|2$6,ann,7|3|2|8|1|5$", "7:3*2 ", ""},   // merged
      {"2,ann,7|0|1|1$6,ann,7|4|2|-1|1|5$", "7:4*2 ", ""},                // grown
      {"2,ann,7|0|1|1$2,ann,8|1|1|2$6,ann,7|8|0|-2|1|5$2,ann,9|0|1|1$", "7:2*1 8:1*1 ", ""},
      {"2,ann,7|0|1|1$6,ann,7|4|2|3|1|5$2,ann,9|0|1|1$", "7:1*1 ", ""},   // the dragged one is gone
      {"2,ann,7|0|2|11$", "", ""},                                        // of another battle
  };
  for (const auto& c : cases) {
    sit("ann");
    hear(c.messages);
    EXPECT_EQ(dice("ann"), c.anns) << c.messages;
    EXPECT_EQ(dice("ben"), c.bens) << c.messages;
  }
}

}  // namespace
