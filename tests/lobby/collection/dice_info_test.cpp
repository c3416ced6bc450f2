// The info card of a die, for every kind.
#include "battle/board/battle_dice_card.h"

#include "battle/base/mode.h"
#include "battle/board/character.h"
#include "core/playerinfo.h"
#include "engine/label.h"
#include "tests/game_test.h"

namespace {

struct Mode : BattleMode {  // a battle in which nothing happens
  Ref<player> sides[2];
  Ref<Side> side(bool isme) const override { return sides[isme]; }
  Node getcombattileobj(bool, int) const override { return {}; }
  std::vector<Node> getcombatdeckobj(bool) const override { return {}; }
  void onMonsterGone(Monster&, int) override {}
};

struct DiceInfo : GameTest {
  Ref<Mode> mode;

  void SetUp() override {
    GameTest::SetUp();
    playerinfo::Data_int[playerinfo::ST_characterdata_int::castleLv] = 1;
    disabled(create("battle").add<BattleManager>());
    BattleMode::current = mode = disabled(create("mode").add<Mode>());
    for (const bool isme : {false, true}) mode->sides[isme] = disabled(create("side").add<player>());
  }
  template <class T>
  static Ref<T> disabled(Ref<T> component) {
    component->enable(false);
    return component;
  }
  Ref<Character> die(int kind) {
    const auto die = disabled(create("die").add<Character>());
    die->id = kind;
    die->grade = GameDataManager::number(GameDataManager::diceTemplate_::grade, kind);
    die->diceClass = 7;
    die->isme = true;
    return die;
  }
};

TEST_F(DiceInfo, EveryKindHasCompleteCard) {
  for (int kind = 1; kind < int(dicekind::max); ++kind) {
    const auto one = die(kind);
    GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *one, 0);
    ASSERT_TRUE(GameManager::DetialPopup) << kind;
    for (const auto& label : GameManager::DetialPopup.all<Label>()) {
      EXPECT_FALSE(label->text().empty()) << kind << " " << label.node().name() << " of " << label.node().parent().name();
      EXPECT_EQ(label->text().find('{'), std::string::npos) << kind << " " << label->text();
    }
    GameManager::closeDiceInfo();
    for (const std::string& error : std::exchange(errors, {})) ADD_FAILURE() << kind << ": " << error;
  }
}

TEST_F(DiceInfo, BonusesAreShownBesideTheirStat) {
  const auto one = die(1);
  const Node card = (GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *one, 0), GameManager::DetialPopup);
  const int plain = std::stoi(card.textOf("StatGrid/Attack/Label"));
  EXPECT_FALSE(card.shown("StatGrid/Critical/RuneAttack"));
  GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *die(2), 0);
  EXPECT_EQ(GameManager::DetialPopup, card) << "must reuse the same card";
  GameManager::closeDiceInfo();

  one->buff_attackdamage = 10000;  // doubles the damage
  one->buff_criticalrate = 250;
  one->rune_SpriteName = redRune;
  GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *one, 0);
  const Node strong = GameManager::DetialPopup;
  EXPECT_GE(std::stoi(strong.textOf("StatGrid/Attack/Label")), plain * 3 / 2);
  EXPECT_TRUE(strong.shown("StatGrid/Attack/RuneAttack"));
  EXPECT_NE(strong.textOf("StatGrid/Critical/RuneAttack").find("+2.5%"), std::string::npos);
  EXPECT_TRUE(strong.shown("BgStat2/RedRune"));
  EXPECT_FALSE(strong.shown("BgStat"));
}

}  // namespace
