// What each kind's projectile does when it arrives.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/line.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"

using namespace GameDataManager;
using bufftype = BattleManager::bufftype;

namespace {

constexpr Color white{}, red{255, 0, 0};
constexpr int maxLightning = 10;  // at a time: more would cover too much of the screen

// Creates an effect with up to two bolts, which showBolt() shows. It disappears after half a second.
Node makeLightning(const Missile& from) {
  const Node bolts = ObjectPoolManager::instance->GetPrefab(cell(diceTemplate_::action_fx, from.hit.diceID),
                                                            from.node().world(), maxLightning);
  for (const char* bolt : {"Line01", "Line02"}) bolts.findOptional(bolt).hide();
  BattleManager::instance->after("hide lightning " + std::to_string(bolts.index()), 0.5f, [bolts] { bolts.hide(); });
  return bolts;
}

void showBolt(Node effect, const char* name, Node from, Node to) {
  const auto line = effect.find(name).get<Line>();
  if (!line) return;
  const float width = std::max(distance(from.world(), to.world()) * visualRandom.range(0.1f, 0.2f), 0.03f);
  line->set(from.world(), to.world());
  line->setWidth(width, width);
  line->node().show();
}

}  // namespace

void Missile::strike() {
  const auto battle = BattleManager::instance;
  if (IsGrardianMissile) return hitTarget(targetobj, hit);
  if (battle->battle_type != BattleManager::battletype::Idle) playHitSound();
  if (isDeath && !targetMon->isBoss()) return kill();

  const auto kind = dicekind(hit.diceID);
  if (isHadver(kind)) return hitWithSword();
  if (isArchon(kind) || kind == dicekind::balrog) return hitArea();
  if (isNarserd(kind)) return narserd();
  switch (kind) {
    case dicekind::firelizard: return burst();
    case dicekind::electric_eel: return hitWithLightning();
    case dicekind::thor: return hitWithChainLightning();
    case dicekind::reaper: return reap();
    case dicekind::photo_cannon: return hitTarget(targetobj, hit);
    case dicekind::elf_archer:
      hitWithEffect(targetobj, hit.withDamage(hit.damage, white));
      if (shootCount % 3 == 0) hitTarget(targetobj, hit.withDamage(skill1Value));
      return;
    case dicekind::spores:
      return targetMon->addbuff_betterValue({.id = bufftype::gasmaker,
                                             .damagecolor = hit.DamageColor,
                                             .value1 = skill1Value,
                                             .tick = skill3Value,
                                             .duration = skill2Value,
                                             .isme = hit.isme});
    default: hitWithEffect(targetobj, hit); applySideEffect();
  }
}

// After the hit of some kinds: debuffs, extra damage or a teleport.
void Missile::applySideEffect() {
  using Buff = BattleManager::Buff;
  const auto debuff = [&](Buff buff, std::string_view icon = "None") {
    buff.damagecolor = hit.DamageColor;
    buff.isme = hit.isme;
    if (targetMon && targetMon->isfield) targetMon->addbuff(buff, icon);
  };
  const auto icon = [&] { return cell(diceTemplate_::action_fx, hit.diceID); };
  switch (dicekind(hit.diceID)) {
    case dicekind::witch_toad:
      return debuff({.id = bufftype::poison, .value1 = skill1Value, .tick = skill2Value, .duration = skill3Value});
    case dicekind::bloody:
      return debuff({.id = bufftype::Vamp, .value1 = skill1Value, .tick = skill2Value, .duration = skill3Value});
    case dicekind::Ku_Hulin: return debuff({.id = bufftype::Weaken, .value1 = skill1Value}, icon());
    case dicekind::skunky:
      if (roll() < skill1Value)
        debuff({.id = bufftype::Lock, .value1 = 1, .duration = skill2Value, .isRemain = true}, icon());
      return;
    case dicekind::ice_troll:
      if (targetMon && targetMon->isfield) targetMon->chill(skill1Value, hit.DamageColor);
      return;
    case dicekind::crazy_gunner: return hitTarget(targetobj, hit.withDamage(skill1Value, red));
    case dicekind::portal: return teleport();
    default: return;
  }
}

void Missile::hitWithEffect(Node target, const Hit& dealt) const {
  if (dealt.damage < 1) return;
  constexpr float spread = 0.02f;  // varies the place of the hit effect
  const Vec2 place = target.world() + Vec2{visualRandom.range(-spread, spread), visualRandom.range(-spread, spread)};
  const bool strong = dicekind(dealt.diceID) == dicekind::liz && windSpiritState == 2;
  const std::string_view fx = strong ? "Izrial_Exp_lv02" : cell(diceTemplate_::fx, dealt.diceID);
  if (fx != "None") ObjectPoolManager::instance->GetPrefab(fx, place, 5);
  hitTarget(target, dealt);
}

int Missile::roll() const {
  return BattleManager::instance->getrandomnumber(
      hit.isme ? eRandomSeed::randomTargetObj : eRandomSeed::randomTargetObjEnemy, 0, 10000);
}

void Missile::playHitSound() const {
  const int form = isWindSpirit(dicekind(hit.diceID)) ? std::clamp(windSpiritState, 1, 3) - 1 : 0;
  SoundManager::Play(soundNamed(cell(diceTemplate_::Sound_FX01 + form, hit.diceID)));
}

void Missile::kill() {
  BattleManager::instance->addfx_battle(targetobj.world(), "Direct_Kill_lv01");
  SoundManager::Play(SoundType::SE_DirectKill);
  GameManager::explain(node().world(), "[FF0000]D E A T H ![-]");
  targetMon->hp = 0;
  monstergenerate::instance->destroymonster(hit.isme, targetobj, 0);
}

void Missile::reap() {
  if (roll() >= skill1Value) return hitWithEffect(targetobj, hit);
  if (!targetMon->isBoss()) return kill();
  BattleManager::instance->addfx_battle(targetobj.world(), "Direct_Kill_lv01");
  SoundManager::Play(SoundType::SE_DirectKill);
  hitWithEffect(targetobj, hit.withDamage(2 * hit.damage));
}

void Missile::teleport() {
  if (ruleRandom.range(0, 10000) >= skill1Value || !targetMon || !targetMon->isfield) return;
  const auto battle = BattleManager::instance;
  if (!battle->isLive() || battle->isSoloPlaying) return targetMon->Teleport();
  if (hit.isme)
    ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_MonsterTeleport, 0, TargetId,
                                 targetMon->isme ? "True" : "False");
}

void Missile::burst() {
  hitWithEffect(targetobj, hit.withDamage(hit.damage, white));
  for (const auto& monster :
       monstergenerate::instance->within(hit.isme, node().world(), TransformDistance(float(skill2Value))))
    hitTarget(monster.node(), hit.withDamage(skill1Value));
}

void Missile::narserd() {
  hitWithEffect(targetobj, hit.withDamage(skill1Value));
  if (hit.damage != 0) hitTarget(targetobj, hit.withDamage(hit.damage, white));
  if (dicekind(hit.diceID) == dicekind::awake_narserd && targetMon && targetMon->isfield)
    targetMon->addbuffsum(
        {.id = bufftype::Awake_Narserd_Weaken, .damagecolor = hit.DamageColor, .value1 = skill2Value, .isme = hit.isme},
        cell(diceTemplate_::action_fx, hit.diceID));
}

void Missile::hitWithLightning() {
  const Node first = targetobj;
  std::vector<Node> others;  // the three foremost monsters, without the target
  for (int i = 0; i < 3; ++i)
    if (const Node next = monstergenerate::instance->findTopObject(hit.isme, i); next != first) others.push_back(next);
  const Node second = others[0], third = others[1];
  const Node bolts = makeLightning(*this);
  const auto jumpTo = [&](const char* bolt, Node from, Node to, float share) {
    if (!to) return;
    showBolt(bolts, bolt, from, to);
    SoundManager::Play(SoundType::Chain_Electricity);
    hitWithEffect(to, hit.withDamage(int64_t(float(skill1Value) * share)));
  };
  hitTarget(first, hit.withDamage(hit.damage, white));
  hitWithEffect(first, hit.withDamage(skill1Value));
  jumpTo("Line01", first, second, 0.7f);
  jumpTo("Line02", second, third, 0.4f);
}

void Missile::hitWithChainLightning() {
  std::vector<Node> chain{targetobj};
  for (int i = 0; i < skill4Value; ++i) {
    const Node next = monstergenerate::instance->findTopObject(hit.isme, i);
    if (!next) break;
    chain.push_back(next);
  }
  hitTarget(targetobj, hit.withDamage(hit.damage, white));
  hitWithEffect(targetobj, hit.withDamage(skill1Value));
  for (size_t i = 0; i + 1 < chain.size(); ++i) {
    showBolt(makeLightning(*this), "Line01", chain[i], chain[i + 1]);
    hitWithEffect(chain[i + 1], hit.withDamage(skill1Value));
  }
  if (chain.size() > 1) SoundManager::Play(SoundType::Chain_Electricity);
}

void Missile::hitWithSword() {
  hitWithEffect(targetobj, hit);
  const int slot = BattleManager::streamOf(hit.isme, hit.tileindex);
  if (BattleManager::instance->getrandomnumber(slot, 0, 10000) >= skill1Value || !targetMon) return;
  Hit sword = hit;
  sword.RateDamage = targetMon->isBoss() ? skill2Value : 5000;
  missilemanager::instance->start(SpawnLightSword(targetMon, sword));
}

Routine SpawnLightSword(Ref<Monster> target, Hit hit) {
  const int serial = target->indexid;
  const Node sword = BattleManager::instance->addfx_notgrid(target.node(), "LightSwordskill", 30);
  while (sword.shown() && !sword.shown("attack")) co_await NextTick();
  if (sword.shown() && target && target->indexid == serial) target->Damaged(hit);  // the pooled monster may have been reused
}

Routine SpawnSpecialLightSword(Hit hit) {
  if (hit.RateDamage == 0) co_return;
  const auto& monsters = monstergenerate::instance->targets(hit.isme);
  const int slot = BattleManager::streamOf(hit.isme, hit.tileindex);
  const int chosen = BattleManager::instance->getrandomnumber(slot, 0, int(monsters.size()));
  if (monsters.empty()) co_return;
  const Vec2 place = monsters[size_t(chosen)]->node().world();
  const Node sword = ObjectPoolManager::instance->GetPrefab("LightSwordskill02", place);
  while (sword.shown() && !sword.shown("attack")) co_await NextTick();
  if (!sword.shown()) co_return;
  const float reach = TransformDistance(float(number(systemDataTemplateID_::HadverSpecialLightSword, 3)));
  Hit common = hit;
  common.RateDamage = 5000;
  for (const auto& monster : monstergenerate::instance->within(hit.isme, place, reach))
    if (monster) monster->Damaged(monster->isBoss() ? hit : common);
}

// The more often the same monster was hit, the wider the flames reach.
void Missile::hitArea() {
  if (skill1Value < 1) return hitWithEffect(targetobj, hit);
  const bool balrog = dicekind(hit.diceID) == dicekind::balrog;
  const auto row = balrog ? systemDataTemplateID_::BalrogAttackRangeData : systemDataTemplateID_::FlameAttackRangeData;
  const int step = number(row, 2);
  const int reach = std::min(number(row, 1) + (step ? number(row, 3) * (LastAttackCount / step) : 0), skill4Value);
  const float range = TransformDistance(float(reach));
  const Node flames =
      BattleManager::instance->addfx_notgrid(targetobj, balrog ? "Akan_Higher_indicater_a01" : "Akan_indicater_a01", 5);
  flames.scaleTo(4 * range);
  for (const auto& monster : monstergenerate::instance->within(hit.isme, node().world(), range))
    hitTarget(monster.node(), hit);
}
