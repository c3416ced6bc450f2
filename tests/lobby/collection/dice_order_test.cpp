// The order in which dice are listed, and their descriptions.
#include "core/dice_texts.h"
#include "core/game_data.h"
#include "engine/format.h"
#include "lobby/collection/dice_page.h"
#include "tests/game_test.h"

namespace {

using namespace GameDataManager;
using playerinfo::ST_Inventory_Dice;

struct Collection : GameTest {
  void TearDown() override {
    playerinfo::reset();
    GameTest::TearDown();
  }
};

TEST_F(Collection, IsSortedAsChosen) {
  using enum GameManager::tagDiceSettingSortType;
  const struct {
    int key, kind, level;
  } dice[] = {{1, 1, 9}, {2, 2, 3}, {3, 29, 5}, {4, 30, 5}};  // two common dice and two legendary ones
  for (const auto& die : dice) {
    auto& row = playerinfo::inventory_Dice[die.key];
    row[ST_Inventory_Dice::id] = std::to_string(die.kind);
    row[ST_Inventory_Dice::diceClass] = std::to_string(die.level);
  }
  const struct {
    GameManager::tagDiceSettingSortType order;
    std::vector<int> keys;  // in ascending order
  } cases[] = {{GRADE, {1, 2, 3, 4}}, {BASIC, {2, 1, 4, 3}}, {LEVEL, {2, 3, 4, 1}}};
  for (const auto& c : cases)
    for (const bool descending : {false, true}) {
      GameManager::SelectedDicesettingSortType = c.order;
      GameManager::isDescending = descending;
      std::vector<int> keys = GameManager::sortedDice();
      if (descending) std::ranges::reverse(keys);
      EXPECT_EQ(keys, c.keys) << int(c.order);
    }
}

TEST_F(Collection, DescriptionsShowTheGainOfUpgrades) {
  using namespace ProcessButton;
  using enum upgrade_show_state;
  constexpr int cinder = 1;  // its text contains the damage of skill 1
  const int now = number(diceTemplate_::skill1_value1, cinder), next = number(diceTemplate_::skill1_value1 + 1, cinder);
  const std::string plain = GetDiceSkillDesc(cinder, 1, none),
                    more = GetDiceValueString(diceskilltype(number(diceTemplate_::skill1_type, cinder)), next - now);
  EXPECT_EQ(plain.find('['), std::string::npos);
  ASSERT_GT(next, now);
  EXPECT_NE(GetDiceSkillDesc(cinder, 1, classup).find("[00ff00](+" + more + ")[-]"), std::string::npos);
  EXPECT_EQ(GetDiceSkillDesc(cinder, 20, classup), GetDiceSkillDesc(cinder, 20, none))
      << "must show no gain at the highest level";
  const std::string both = GetDiceSkillDesc(cinder, 1, all);
  EXPECT_NE(both.find("[00ff00]"), std::string::npos);
  EXPECT_EQ(both.find("[ff00ff]") != std::string::npos, number(diceTemplate_::skill1_powerupvalue, cinder) != 0);
}

}  // namespace
