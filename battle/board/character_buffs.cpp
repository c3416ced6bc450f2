// What happens to a die over time: its own buffs, and stuns and petrification by bosses.
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/tween.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/requests.h"

using bufftype = BattleManager::bufftype;

namespace {

constexpr int growthDue = 2;  // value of a growth buff whose time is over

void restartScaleTweens(Node node) {
  for (const auto& tween : node.all<TweenScale>(true)) tween->restart();
}

}  // namespace

bool Character::isDueToGrow() const {
  constexpr int64_t tolerance = 1000;  // ms by which the two machines may differ
  const int64_t soon = BattleManager::now() + tolerance;
  return std::ranges::any_of(buff_list, [&](const auto& buff) {
    return buff.id == bufftype::growth && (buff.value1 == growthDue || buff.lasttick + buff.tick < soon);
  });
}

void Character::addbuff(bufftype type, int value, int tick, int duration, Color color) {
  buff_list.push_back({.id = type,
                       .damagecolor = color,
                       .value1 = value,
                       .tick = tick,
                       .lasttick = BattleManager::now(),
                       .duration = duration,
                       .isme = isme});
}

Color Character::effectColor() const {
  const auto text = GameDataManager::cell(GameDataManager::diceTemplate_::effect_damage_RGB, id);
  return text.size() == 6 ? parseColor(text) : Color{0, 0, 0, 0};
}

void Character::buff_update() {
  const int64_t now = BattleManager::now();
  for (size_t i = 0; i < buff_list.size(); ++i) {
    auto& buff = buff_list[i];
    if (buff.id == bufftype::growth && stargrade <= 6) showGrowth(buff, now);
    if (buff.lasttick + buff.tick >= now) continue;
    buff.lasttick = now;
    switch (buff.id) {
      case bufftype::growth:
        buff.value1 = growthDue;
        if (stargrade <= 6) grow();
        else buff_list.erase(buff_list.begin() + ptrdiff_t(i));
        return;  // the list has changed
      case bufftype::worldIce:
        for (const auto& monster : std::vector(monstergenerate::instance->targets(isme)))
          if (monster && monster->node().shown()) monster->chill(buff.value1, buff.damagecolor);
        SoundManager::Play(SoundType::Shot_Blizzard);
        BattleManager::instance->addfx_field(isme, GameDataManager::cell(GameDataManager::diceTemplate_::action_fx, id));
        break;
      case bufftype::windsprit: changeForm(buff, 3); break;
      case bufftype::liz: changeForm(buff, 2); break;
      case bufftype::makesp: makeSP(); break;
      default: break;
    }
  }
}

void Character::showGrowth(const BattleManager::Buff& buff, int64_t now) {
  const float left = float(buff.lasttick + buff.tick - now);
  const float whole = float(poweredValue(DiceValueType::skill1));
  node().fill("gage", (whole - left) / whole);
  const auto shake = node().get<TweenShake>();
  if (shake && left / 1000 < shake->duration && !shake->enabled()) shake->restart();  // it is about to grow
}

// Becomes a random die of the deck, one star higher. In total war and the punitive war it doesn't grow.
void Character::grow() {
  const auto battle = BattleManager::instance;
  const auto owner = side();
  if (!owner) return;
  if (const auto shake = node().get<TweenShake>()) {
    shake->reset();
    shake->enable(false);
  }
  StopTweenEffect(1);
  const auto next = owner->deck_character[size_t(ruleRandom.range(0, 5))];
  SoundManager::Play(SoundType::SE_Dice_CrimyChange);
  if (!next || !(battle->isDuel() || battle->isCoop())) return;
  if (battle->isLive() && (isme || !battle->isSoloPlaying)) {
    if (isme) requestMerge(tileindex, next->id, stargrade + 1, alone);
    return;
  }
  id = next->id;
  ++stargrade;
  reportStars();
  ObjectPoolManager::instance->GetPrefab("Pub_Transformer_lv01", node(), 1);
  CharacterReset();
}

// Reports the die to the server if a quest asks for that number of stars.
void Character::reportStars() const {
  const auto& questStars = BattleManager::instance->makeStarQuest;
  if (isme && std::ranges::find(questStars, stargrade) != questStars.end())
    ProcessButton::sendInBackground(wire::Totalpacket_type::questClear, wire::DailyQuestIndex_::makestar, stargrade);
}

// Changes to the next form. Skill n is the duration of form n, but the lizard's two forms use each other's.
void Character::changeForm(BattleManager::Buff& buff, int forms) {
  static constexpr DiceValueType durations[] = {DiceValueType::skill1, DiceValueType::skill2, DiceValueType::skill3};
  transformState = transformState % forms + 1;
  const int length = forms == 2 ? 2 - transformState + 1 : transformState;
  buff.tick = poweredValue(durations[size_t(length - 1)]);
  restartScaleTweens(node().find("Character"));
  transformState_Update();
  ObjectPoolManager::instance->GetPrefab("Pub_Transformer_lv01", node(), 1);
}

void Character::makeSP() {
  payOut(GetValue(DiceValueType::skill1));
  destroy(BattleManager::instance->addfx_grid(node(), GameDataManager::cell(GameDataManager::diceTemplate_::action_fx, id)),
          0.7f);
  SoundManager::Play(SoundType::SE_Coin);
}

// Stuns or petrifies the die, and ends a drag. If it is already stunned or petrified, that isn't extended or replaced.
void Character::immobilise(std::string_view fx, int milliseconds) {
  if (!CCState.OnceCheck) {
    CCState = {.EndTime = BattleManager::now() + milliseconds,
               .OnceCheck = true,
               .isAttack = false,
               .isControl = false,
               .fx = std::string(fx),
               .fxobj = ProcessButton::GetExplosionEffectBase(fx, node())};
  }
  cancelDrag();
  node().show("FxGrid", false);
  actionbuffcheck4bay(tileindex);
}

void Character::Stun(int milliseconds) { immobilise("Faint_a01", milliseconds); }

void Character::stone(int milliseconds) {
  if (CCState.OnceCheck) return immobilise("", 0);
  immobilise("Medusa_stone_lv01", milliseconds);
  start(showStoneTimer(milliseconds));
}

Routine Character::showStoneTimer(int milliseconds) {
  for (; milliseconds >= 1; milliseconds -= 1000) {
    if (CCState.fxobj) CCState.fxobj.text("cooltime", std::to_string(milliseconds / 1000));
    co_await Seconds(1);
  }
}

void Character::clearControl() {
  const Node mark = CCState.fxobj;
  CCState = {};
  destroy(mark);
  node().show("FxGrid");
  actionbuffcheck4bay(tileindex);
  checkarchon();
}
