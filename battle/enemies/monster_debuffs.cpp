// What dice do to monsters: hits, poison, ice, stuns.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/grid.h"
#include "engine/tween.h"
#include "engine/widget.h"
#include "ui/loaders.h"

using bufftype = BattleManager::bufftype;

const Monster::Buff* Monster::find(bufftype type) const {
  const auto found = std::ranges::find(buff_list, type, &Buff::id);
  return found == buff_list.end() ? nullptr : &*found;
}
Monster::Buff* Monster::find(bufftype type) { return const_cast<Buff*>(std::as_const(*this).find(type)); }

int Monster::getbuffvalue(bufftype type) const {
  const Buff* buff = find(type);
  return buff ? buff->value1 : 0;
}

int Monster::getbuffstackCount(bufftype type) const {
  const Buff* buff = find(type);
  return buff ? buff->stackCount : 0;
}

bool Monster::existbuff(bufftype type) const { return find(type); }

void Monster::append(Buff buff, std::string_view icon) {
  buff.lasttick = BattleManager::now();
  if (icon != "None") {
    const Node signs = node().find(isBoss() ? "Buffsign/Boss" : "Buffsign/mob");
    buff.AttachFx = ObjectPoolManager::instance->GetPrefab(icon, signs);
    if (const auto grid = signs.get<Grid>()) grid->reposition();
  }
  buff_list.push_back(buff);
}

void Monster::addbuff(const Buff& buff, std::string_view icon) {
  if (find(buff.id)) return;
  if (buff.id == bufftype::poison && BattleManager::instance->battle_type != BattleManager::battletype::Idle)
    SoundManager::Play(SoundType::Shot_Poison);
  append(buff, icon);
}

void Monster::addbuffsum(const Buff& added, std::string_view icon) {
  Buff* const buff = find(added.id);
  if (!buff) {
    const Vec2 at = node().world();
    if (added.id == bufftype::ice) GameManager::explain(at, "[0000FF]{0:0.##}% slower[-]", float(added.value1) / 100);
    if (added.id == bufftype::Awake_Narserd_Weaken) GameManager::explain(at, "[0000FF]weakened![-]");
    return append(added, icon);
  }
  if (added.id == bufftype::ice) buff->value1 = std::min(buff->value1 + added.value1, kind.iceSlowMax);
  if (added.id == bufftype::Awake_Narserd_Weaken) {
    buff->value1 += added.value1;
    buff->AttachFx.text("Sprite/Label", std::to_string(buff->stackCount + 2));
  }
  ++buff->stackCount;
}

void Monster::addbuff_betterValue(const Buff& better) {
  if (Buff* const buff = find(better.id)) {
    if (buff->value1 >= better.value1) return;
    buff->value1 = better.value1;
    buff->tick = better.tick;
    buff->damagecolor = better.damagecolor;
    return;
  }
  if (better.id == bufftype::gasmaker) BattleManager::instance->addfx_grid(node(), "Poison_gas_lv02");
  append(better, "None");
}

void Monster::chill(int value, Color color) {
  addbuffsum({.id = bufftype::ice, .damagecolor = color, .value1 = value, .isme = isme});
  if (!BuffFx_ice) BuffFx_ice = ProcessButton::GetExplosionEffectBase("State_Ice_a01", OnPrefabObject);
  BuffFx_ice.moveTo(OnPrefabObject);
  BuffFx_ice.place({});
  BuffFx_ice.show();
  const int shown = std::clamp(getbuffstackCount(bufftype::ice), 0, 2);
  for (int i = 0; i < 3; ++i) {
    const Node step = BuffFx_ice.find("Step0" + std::to_string(i + 1));
    step.show(i == shown);
    if (const auto widget = step.get<Widget>()) widget->resize({float(iSpriteWidth), float(iSpriteHeight)});
  }
}

void Monster::clearDebuffs() {
  for (const Buff& buff : buff_list) buff.AttachFx.hide();
  buff_list.clear();
  tintPoisoned(false);
  BuffFx_ice.hide();
  for (const Node effect : node().find("FxGrid").children()) effect.hide();
}

void Monster::tintPoisoned(bool on) {
  if (std::exchange(poisoned_, on) == on) return;
  for (const auto& colour : OnPrefabObject.all<TweenColor>(true)) {
    if (on) colour->restart();
    else colour->reset(), colour->enable(false);
  }
}

void Monster::debuff_update() {
  const int64_t now = BattleManager::now();
  tintPoisoned(existbuff(bufftype::poison));
  for (size_t i = 0; i < buff_list.size();) {
    if (Buff& buff = buff_list[i]; buff.tick > 0 && hp > 0 && buff.lasttick + buff.tick < now) {
      buff.lasttick = now;
      applyTick(Buff(buff));
      if (!isfield) return;  // the buff has killed it, and the list is cleared
    }
    Buff& buff = buff_list[i];
    if (buff.duration <= 0 || buff.lasttick + buff.duration >= now) {
      ++i;
      continue;
    }
    buff.AttachFx.hide();
    if (buff.id == bufftype::Lock) buff.value1 = 0;
    if (buff.isRemain) ++i;
    else buff_list.erase(buff_list.begin() + ptrdiff_t(i));
  }
}

void Monster::applyTick(const Buff& buff) {
  const auto battle = BattleManager::instance;
  if (buff.id == bufftype::poison) {
    Damaged(
        {.isme = buff.isme, .diceID = int(dicekind::witch_toad), .damage = buff.value1, .DamageColor = buff.damagecolor});
  } else if (buff.id == bufftype::Vamp) {
    if (const auto side = battle->side(buff.isme)) side->earnSP(buff.value1, true);
    battle->addfx_battle(node().world(), "AborbBite_lv01");
    battle->addLabelprefabs(node().world(), "+sp " + std::to_string(buff.value1), buff.damagecolor);
  }
}

void Monster::Stun(float seconds, bool isOnce) {
  if (seconds <= 0 || hp <= 0 || (isOnce && isOnceStun) || StunTime > 0) return;
  skillticktime += int64_t(seconds * 1000);
  StunTime = seconds;
  isOnceStun = true;
  start(showWhile(stunMark_, &Monster::StunTime));
}

void Monster::Silence(float seconds, bool isOnce) {
  if (!isBoss() || hp <= 0 || (isOnce && isOnceSilence) || SilenceTime > 0) return;
  SilenceTime = seconds;
  isOnceSilence = true;
  start(showWhile(silenceMark_, &Monster::SilenceTime));
}

Routine Monster::showWhile(Node mark, float Monster::* left) {
  mark.show();
  const OnScopeExit hides([mark] { mark.hide(); });
  while (this->*left > 0 && hp > 0) {
    if (left == &Monster::SilenceTime) SilenceTime -= Clock::delta();  // Monster::update() counts down the other ones
    co_await NextTick();
  }
}

void Monster::BangBang(float seconds, bool isOnce) {
  if ((isOnce && isOnceBang) || BangBangTime > 0) return;
  BangBangTime = seconds;
  skillticktime += int64_t(seconds * 1000);
  isOnceBang = true;
  const auto spin = OnPrefabObject.get<TweenRotation>();
  if (!spin || spin->enabled()) return;
  spin->duration = seconds;
  spin->from = 0;
  spin->to = 360 * std::floor(seconds);
  spin->restart();
}

void hitTarget(Node target, const Hit& hit) {
  if (const auto monster = target.get<Monster>()) monster->Damaged(hit);
}

void Monster::Damaged(const Hit& hit) {
  if (!isfield || hp < 1 || (hit.RateDamage == 0 && hit.TotalRateDamage == 0 && hit.damage <= 0)) return;
  const auto battle = BattleManager::instance;
  const auto limit = readInt(GameDataManager::cell(GameDataManager::systemDataTemplateID_::MaxDamage, 1));
  if (limit && hit.damage >= *limit) ++battle->OverDamageCount;
  const auto share = [](int rate, int64_t life) { return saturate<int64_t>(double(rate) / 10000 * double(life)); };
  int64_t value =
      saturate<int64_t>(double(hit.damage) + double(share(hit.RateDamage, hp)) + double(share(hit.TotalRateDamage, hp_max)));
  battle->MaxDamage = std::max(battle->MaxDamage, value);
  const auto addExtraDamage = [&](bufftype type) {
    value = saturatedSum(value, saturate<int64_t>(double(getbuffvalue(type)) / 10000 * double(value)));
  };
  addExtraDamage(bufftype::Weaken);
  if (hit.diceID == int(dicekind::awake_narserd)) addExtraDamage(bufftype::Awake_Narserd_Weaken);
  hp -= battle->battle_type == BattleManager::battletype::Idle ? 1 : value;
  const Hit taken = hit.withDamage(value);
  DamagedFontDraw(taken);
  const bool killed = hp < 1;
  if (killed) hp = 0;
  if (const auto attacker = battle->side(hit.isme)) attacker->recordHit(taken, node().world(), killed);
  if (const int64_t now = BattleManager::now(); now - lastFlinch_ > 700) lastFlinch_ = now;  // a flinch at most every 700 ms
  if (flash_ && !flash_.node().shown()) {  // doesn't restart a visible flash: many quick hits would hide the monster
    flash_.node().show();
    restartTweens(flash_.node());
  }
  SetHPBar();
  if (!killed) return;
  fall();
  monstergenerate::instance->destroymonster(hit.isme, node(), 0);
}
