// What each kind's projectile does when it arrives.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/line.h"
#include "ui/requests.h"

using namespace GameDataManager;
using bufftype = BattleManager::bufftype;

namespace {

constexpr Color white{}, red{255, 0, 0};
constexpr int mostLightning = 10;  // at a time: the eye tells no more apart, and they cover much of the screen

// One or two bolts to be led from monster to monster, gone after half a second.
Node makeLightning(const Missile& from) {
  const Node bolts = ObjectPoolManager::instance->GetPrefab(cell(diceTemplate_::action_fx, from.diceId), from.node().world(),
                                                            mostLightning);
  for (const char* bolt : {"Line01", "Line02"}) bolts.findOptional(bolt).hide();
  BattleManager::instance->after("hide lightning " + std::to_string(bolts.index()), 0.5f, [bolts] { bolts.hide(); });
  return bolts;
}

void connect(Node effect, const char* name, Node from, Node to) {
  const auto line = effect.find(name).get<Line>();
  if (!line) return;
  const float width = std::max(distance(from.world(), to.world()) * looks.range(0.1f, 0.2f), 0.03f);
  line->set(from.world(), to.world());
  line->setWidth(width, width);
  line->node().show();
}

}  // namespace

void Missile::hit() {
  const auto battle = BattleManager::instance;
  if (IsGrardianMissile) return battle->hitTarget(true, 0, targetobj, damage, isCri, white);
  if (battle->battle_type != BattleManager::battletype::Idle) playHit();
  if (isDeath && !targetMon->isBoss()) return kill();

  const auto kind = dicekind(diceId);
  if (isHadver(kind)) return swordOfLight();
  if (isArchon(kind) || kind == dicekind::balrog) return areaStrike();
  if (isNarserd(kind)) return narserd();
  switch (kind) {
    case dicekind::firelizard: return burst();
    case dicekind::electric_eel: return chainLightning();
    case dicekind::thor: return multiChain();
    case dicekind::reaper: return reap();
    case dicekind::photo_cannon: return plainHit(targetobj, damage, DamageColor);
    case dicekind::elf_archer:
      skillHit(targetobj, damage, white);
      if (shootCount % 3 == 0) plainHit(targetobj, skill1Value, DamageColor);
      return;
    case dicekind::spores:
      return targetMon->addbuff_betterValue(bufftype::gasmaker, skill1Value, skill3Value, skill2Value, DamageColor, isme);
    case dicekind::liz:
      return battle->hitTargetwithskilleffect(
          isme, diceId, targetobj, windSpiritState == 2 ? "Izrial_Exp_lv02" : cell(diceTemplate_::fx, diceId), damage, isCri,
          DamageColor, rune_SpriteName, tileindex, RateDamage, TotalRateDamage);
    default: skillHit(targetobj, damage, DamageColor); afflict();
  }
}

// What some kinds do to a monster that has taken their hit.
void Missile::afflict() {
  const auto debuff = [&](bufftype type, int value, int tick, int duration, std::string_view icon = "None",
                          bool remains = false) {
    if (targetMon && targetMon->isfield) targetMon->addbuff(type, value, tick, duration, DamageColor, icon, remains, isme);
  };
  const auto icon = [&] { return cell(diceTemplate_::action_fx, diceId); };
  switch (dicekind(diceId)) {
    case dicekind::witch_toad: return debuff(bufftype::poison, skill1Value, skill2Value, skill3Value);
    case dicekind::bloody: return debuff(bufftype::Vamp, skill1Value, skill2Value, skill3Value);
    case dicekind::Ku_Hulin: return debuff(bufftype::Weaken, skill1Value, 0, 0, icon());
    case dicekind::skunky:
      if (roll() < skill1Value) debuff(bufftype::Lock, 1, 0, skill2Value, icon(), true);
      return;
    case dicekind::ice_troll:
      if (targetMon && targetMon->isfield) targetMon->chill(skill1Value, DamageColor);
      return;
    case dicekind::crazy_gunner: return plainHit(targetobj, skill1Value, red);
    case dicekind::portal: return teleport();
    default: return;
  }
}

// With the kind's own flash; a plain one is the number alone.
void Missile::skillHit(Node target, int64_t value, Color color) {
  BattleManager::instance->hitTargetwithskilleffect(isme, diceId, target, cell(diceTemplate_::fx, diceId), value, isCri,
                                                    color, rune_SpriteName, tileindex, RateDamage, TotalRateDamage);
}

void Missile::plainHit(Node target, int64_t value, Color color) {
  BattleManager::instance->hitTarget(isme, diceId, target, value, isCri, color, rune_SpriteName, tileindex, RateDamage,
                                     TotalRateDamage);
}

int Missile::roll() const {
  return BattleManager::instance->getrandomnumber(isme ? eRandomSeed::randomTargetObj : eRandomSeed::randomTargetObjEnemy, 0,
                                                  10000);
}

void Missile::playHit() const {
  const int form = isWindSpirit(dicekind(diceId)) ? std::clamp(windSpiritState, 1, 3) - 1 : 0;
  SoundManager::Play(soundNamed(cell(diceTemplate_::Sound_FX01 + form, diceId)));
}

void Missile::kill() {
  BattleManager::instance->addfx_battle(targetobj.world(), "Direct_Kill_lv01");
  SoundManager::Play(SoundType::SE_DirectKill);
  GameManager::explain(node().world(), "[FF0000]D E A T H ![-]");
  targetMon->hp = 0;
  monstergenerate::instance->destroymonster(isme, targetobj, 0);
}

void Missile::reap() {
  if (roll() >= skill1Value) return skillHit(targetobj, damage, DamageColor);
  if (!targetMon->isBoss()) return kill();
  BattleManager::instance->addfx_battle(targetobj.world(), "Direct_Kill_lv01");
  SoundManager::Play(SoundType::SE_DirectKill);
  skillHit(targetobj, 2 * damage, DamageColor);
}

void Missile::teleport() {
  if (chance.range(0, 10000) >= skill1Value || !targetMon || !targetMon->isfield) return;
  if (!BattleManager::instance->live()) return targetMon->Teleport();
  if (isme)
    ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_MonsterTeleport, 0, TargetId,
                                 targetMon->isme ? "True" : "False");
}

void Missile::burst() {
  skillHit(targetobj, damage, white);
  for (const auto& monster : FindMonsterInRange(TransformDistance(float(skill2Value))))
    plainHit(monster.node(), skill1Value, DamageColor);
}

void Missile::narserd() {
  skillHit(targetobj, skill1Value, DamageColor);
  if (damage != 0) plainHit(targetobj, damage, white);
  if (dicekind(diceId) == dicekind::awake_narserd && targetMon && targetMon->isfield)
    targetMon->addbuffsum(bufftype::Awake_Narserd_Weaken, skill2Value, 0, 0, DamageColor,
                          cell(diceTemplate_::action_fx, diceId), isme);
}

void Missile::chainLightning() {
  const auto monsters = monstergenerate::instance;
  const Node second = monsters->findTopObject(isme, 1), third = monsters->findTopObject(isme, 2);
  const Node bolts = makeLightning(*this);
  const auto leap = [&](const char* bolt, Node from, Node to, float share) {
    if (!to) return;
    connect(bolts, bolt, from, to);
    SoundManager::Play(SoundType::Chain_Electricity);
    skillHit(to, int64_t(float(skill1Value) * share), DamageColor);
  };
  const Node first = targetobj;
  plainHit(first, damage, white);
  skillHit(first, skill1Value, DamageColor);
  leap("Line01", first, second, 0.7f);
  leap("Line02", second, third, 0.4f);
}

void Missile::multiChain() {
  std::vector<Node> chain{targetobj};
  for (int i = 0; i < skill4Value; ++i) {
    const Node next = monstergenerate::instance->findTopObject(isme, i);
    if (!next) break;
    chain.push_back(next);
  }
  plainHit(targetobj, damage, white);
  skillHit(targetobj, skill1Value, DamageColor);
  for (size_t i = 0; i + 1 < chain.size(); ++i) {
    connect(makeLightning(*this), "Line01", chain[i], chain[i + 1]);
    skillHit(chain[i + 1], skill1Value, DamageColor);
  }
  if (chain.size() > 1) SoundManager::Play(SoundType::Chain_Electricity);
}

void Missile::swordOfLight() {
  const auto battle = BattleManager::instance;
  skillHit(targetobj, damage, DamageColor);
  const int slot = BattleManager::streamOf(isme, tileindex);
  if (battle->getrandomnumber(slot, 0, 10000) >= skill1Value || !targetMon) return;
  missilemanager::instance->start(battle->SpawnLightSword(diceId, isme, targetobj, damage, isCri, DamageColor,
                                                          rune_SpriteName, tileindex,
                                                          targetMon->isBoss() ? skill2Value : 5000, 0, false));
}

// The more often the same monster was hit, the wider it burns.
void Missile::areaStrike() {
  if (skill1Value < 1) return skillHit(targetobj, damage, DamageColor);
  const bool balrog = dicekind(diceId) == dicekind::balrog;
  const auto row = balrog ? systemDataTemplateID_::BalrogAttackRangeData : systemDataTemplateID_::FlameAttackRangeData;
  const int step = number(row, 2);
  const int reach = std::min(number(row, 1) + (step ? number(row, 3) * (LastAttackCount / step) : 0), skill4Value);
  const float range = TransformDistance(float(reach));
  const Node flames =
      BattleManager::instance->addfx_notgrid(targetobj, balrog ? "Akan_Higher_indicater_a01" : "Akan_indicater_a01", 5);
  flames.scaleTo(4 * range);
  for (const auto& monster : FindMonsterInRange(range)) plainHit(monster.node(), damage, DamageColor);
}
