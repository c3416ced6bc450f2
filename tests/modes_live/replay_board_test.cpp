// What the battle server tells both machines, and what becomes of their boards.
#include "engine/format.h"
#include "tests/modes_live/duel_test.h"

namespace {

struct Replay : DuelTest {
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
