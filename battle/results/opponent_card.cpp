#include "battle/results/opponent_card.h"

#include "battle/base/kinds.h"
#include "battle/board/battle_dice_card.h"
#include "battle/board/character.h"
#include "core/game_data.h"
#include "core/text_lookups.h"
#include "core/util.h"
#include "engine/format.h"
#include "engine/touch.h"
#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/click_binding.h"
#include "ui/dice_fx.h"
#include "ui/loaders.h"

using namespace GameDataManager;

namespace {

// Returns the weighted sum of summons, merges and power-ups.
float actionScore(const player& side) {
  using enum systemDataTemplateID_;
  return float(number(battleresult, 1) * side.spawnCount + number(battleresult, 2) * side.CombineCount +
               number(battleresult, 3) * side.PowerUpCount);
}

float toNumber(const std::string& text) { return readFloat(text).value_or(0); }

void compare(Node gauges, float mine, float theirs) {
  const float maximum = std::max(mine, theirs);
  for (const auto& [side, value] : {std::pair{"PlayerGauge", mine}, {"EnemyGauge", theirs}})
    gauges.fill(side, maximum > 0 ? value / maximum : 1);
}

// Calls close() at the next touch.
Routine closeOnTouch(std::function<void()> close) {
  co_await NextTick();
  co_await Until(Touch::beganThisTick);
  close();
}

void showDie(Node place, Character& die, Node cards, bool isVeiled) {
  BattleManager::instance->SetDiceIcon(place, die.id, die.skin.index);
  GameManager::DiceFXOn(place, die.grade, die.diceClass);
  place.show("CrimyFX", isJoker(die.kind()) || isSpaceMatter(die.kind()));
  ProcessButton::onClick(place, [die = Ref<Character>(&die), cards, isVeiled] {
    if (!die) return;
    GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *die, 0, cards, isVeiled);
    UIManager::instance->start(closeOnTouch(GameManager::closeDiceInfo));
  });
}

std::string medalOf(const player& side) { return Util::medalOf(side.grade); }

void showProfile(Node card, const player& you) {
  card.text("enemy/UserInfo/id", you.nickname);
  card.sprite("enemy/UserInfo/Class", medalOf(you));
  card.text("enemy/GetTrophy/id", you.trophy);
  card.text("enemy/GetTrophy (1)/id", you.combatPower);
  card.text("cri/Label", you.totalCriticalDamage + "%");
  card.text("SpecialPower/UpRate", formatText("{0}%", int(you.specialSkillPercent())));
  card.text("enemy/WinRate/id", you.winRate + "%");
  for (size_t slot = 0; slot < you.deck_character.size(); ++slot) {
    const auto die = you.deck_character[slot];
    if (!die) continue;
    card.text("EnemyDiceLevel/DiceLv" + std::to_string(slot + 1), TextManager::levelText(die->diceClass));
    showDie(card.find("grid").child(int(slot)), *die, card.find("DiceBigStatTrans"), slot > 0);
  }
}

void compareSides(Node detail, const player& me, const player& you) {
  for (const auto& [name, side] : {std::pair{"UserInfo", &me}, {"EnemyInfo", &you}}) {
    detail.find(name).text("id", side->nickname);
    detail.find(name).sprite("Class", medalOf(*side));
  }
  const Node gauges = detail.find("PowerGauge");
  compare(gauges.find("Collect"), actionScore(me), actionScore(you));
  compare(gauges.find("AttackRate"), toNumber(me.combatPower), toNumber(you.combatPower));
  compare(gauges.find("UltimateDM"), me.specialSkillPercent(), you.specialSkillPercent());
  compare(gauges.find("CriDM"), toNumber(me.totalCriticalDamage), toNumber(you.totalCriticalDamage));
}

void CreateEnemyRunePopup(int colour, Node parent, Node button, const player::RuneBonus& bonus) {
  button.show(bonus.AtkBonus > 0 || bonus.AtkSpdBonus > 0 || bonus.CriDmgBonus > 0);
  if (!button.shown()) return;
  const Node card = ProcessButton::GetPrefabsBase("DicePopUp/ResultEnermyRuneInfo", parent);
  card.show("enemy/Runeinfo/rune0" + std::to_string(colour));
  const auto percent = [](int value) { return formatText("+{0:F2}%", float(value) * 0.01f); };
  card.text("Stat/Attack/point", percent(bonus.AtkBonus));
  card.text("Stat/AttackSpeed/point", percent(bonus.AtkSpdBonus));
  card.text("Stat/Critical/point", percent(bonus.CriDmgBonus));
  card.text("Stat/Ability/point", formatText("+{0}%", bonus.SpecialSkillper));
  card.hide();
  ProcessButton::onClick(button, [card] {
    card.show();
    restartTweens(card);
    UIManager::instance->start(closeOnTouch([card] {
      for (const auto& tween : card.all<TweenPosition>()) tween->reverse();
      ProcessButton::ReverseTweenAlphaChild(card);
    }));
  });
}

}  // namespace

Node CreateEnemyPopup(Node result, Ref<player> opponent, bool won, bool coop) {
  const Node card = ProcessButton::GetPrefabsBase("DicePopUp/ResultEnermyPopUp", result);
  const player& you = *opponent;
  showProfile(card, you);
  for (const auto& [colour, bonus] : {std::pair{1, &you.RedRune}, {2, &you.BlueRune}, {3, &you.YellowRune}})
    CreateEnemyRunePopup(colour, card, card.find("enemy/Runeinfo/rune0" + std::to_string(colour)), *bonus);
  const Node detail = card.find("DetailInfo");
  compareSides(detail, *GetPlayerbyBattle(true), you);
  for (const auto& [name, winner] : {std::pair{"UserInfo/id", won}, {"EnemyInfo/id", !won}}) {
    detail.find(name).show("Win", !coop && winner);
    detail.find(name).show("Lose", !coop && !winner);
  }
  for (const char* part : {"BtnClose", "Back"}) ProcessButton::onClick(card.find(part), [card] { card.hide(); });
  ProcessButton::onClick(result.find("Enermyinformation"), [card] {
    card.show();
    restartTweens(card);
  });
  card.hide();
  return card;
}
