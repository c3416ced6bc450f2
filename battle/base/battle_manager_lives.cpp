// Lives, and the effects that show their loss.
#include "battle/base/battle_manager.h"
#include "core/sound_manager.h"
#include "engine/tween.h"

namespace {

// Returns a side's hearts: four for the castle, three for the great hall, five in total war. The first one is lost last.
std::vector<Node> hearts(const BattleManager& battle, const Side& side, bool greatHall) {
  const bool totalWar = battle.battle_type == BattleManager::battletype::randomtotalwar;
  const Node row = side.screenPart().find(greatHall && !totalWar ? "life2" : "life");
  std::vector<Node> found;
  for (int i = (totalWar ? 5 : greatHall ? 3 : 4) - 1; i >= 0; --i)
    found.push_back(row.find(i ? "Sprite (" + std::to_string(i) + ")" : "Sprite"));
  return found;
}

void showFire(const BattleManager& battle, const Side& side) {
  const Node fire = battle.battleObj.find(side.isme ? "firefx" : "Enemyfirefx");
  fire.show();
  fire.show("step01", side.hp <= 2);
  fire.show("step02", side.hp <= 1);
}

void shake(Node field, float strength, TweenShake::Power power) {
  if (!field) return;
  const auto existing = field.get<TweenShake>(), shake = existing ? existing : field.add<TweenShake>();
  shake->duration = 0.5f;
  shake->strength = strength;
  shake->power = power;
  shake->restart();
}

// Shakes the field hard and lets its ground flash, when a life is lost.
void shakeAndFlash(Node field) {
  shake(field, 12, TweenShake::Power::fades);
  for (const auto& colour : field.findOptional("BG").all<TweenColor>()) colour->restart();
}

}  // namespace

void BattleManager::HeartBreak(int damage, int castle, bool isme) {
  const auto owner = side(isme);
  if (damage == 0 || !owner) return;
  const int before = owner->hp;
  owner->hp -= damage;
  const Node box = battleObj.find(isme ? "Life" : "EnemmyLife");
  const Node picture = box.findOptional("Castle") ? box.find("Castle") : box;
  for (const auto& tween : picture.all<Tween>()) tween->restart();
  showFire(*this, *owner);
  if (isme) SoundManager::Play(SoundType::Battle_HeartBreak);
  if (isme || battle_type == battletype::randomtotalwar) shakeAndFlash(battleObj);

  const auto row = hearts(*this, *owner, castle == 1);
  for (int i = before - 1; i >= std::max(owner->hp, 0); --i) {
    if (size_t(i) >= row.size()) continue;
    restartTweens(row[size_t(i)]);
    row[size_t(i)].findOptional("LifeFX").hide();
  }
  if (BattleMode::current) BattleMode::current->onLifeLost();
}

void BattleManager::streamHeart(bool isme) {
  const auto owner = side(isme);
  if (!owner || battle_type != battletype::pvp) return;
  showFire(*this, *owner);
  const auto row = hearts(*this, *owner, owner->hasGreatHall());
  for (size_t i = 0; i < row.size(); ++i) row[i].show(int(i) < owner->hp);
}

void BattleManager::shakeField() {
  const auto shakes = battleObj.get<TweenShake>();
  if (!shakes || !shakes->playing()) shake(battleObj, 3.5f, TweenShake::Power::stays);
}
