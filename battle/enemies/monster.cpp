#include "battle/enemies/monster.h"

#include "battle/base/kinds.h"
#include "battle/enemies/monstergenerate.h"
#include "core/game_data.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/trigger.h"
#include "engine/tween.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using M = monsterTemplate_;
using bufftype = BattleManager::bufftype;

namespace {

const Registered<Monster> registered("Monster");

systemDataTemplateID_ rageRow() {
  return BattleManager::instance->isCoop() ? systemDataTemplateID_::Coop_RageMode : systemDataTemplateID_::PVP_RageMode;
}

int64_t raised(int64_t value, int basisPoints) {
  return saturate<int64_t>(double(value) + std::trunc(double(value) * basisPoints / 10000));
}

Monster::Kind kindOf(int row) {
  const auto ms = [row](M column) { return float(number(column, row)) / 1000; };
  Monster::Kind kind{
      .id = number(M::MonsterID, row),
      .type = BattleManager::monster_type_(number(M::type, row)),
      .speed = number(M::speed, row),
      .iHPBar = number(M::HPBar, row),
      .iceSlowMax = number(M::IceSlowMax, row),
      .totalSlowMax = float(number(M::TotalSlowMax, row)) / 10000,
      .skill = {std::string(cell(M::fx_casting, row)),
                std::string(cell(M::fx_skill, row)),
                ms(M::SkillStartDelayTime),
                ms(M::castingTime),
                ms(M::Actiontime),
                number(M::Cooldown, row),
                {number(M::SkillCountMax1, row), number(M::SkillCountMax2, row), number(M::SkillCountMax3, row)}}};
  const int wave = monstergenerate::instance->WaveCount;
  if (monstergenerate::instance->isRageMode) kind.speed = int(raised(kind.speed, readInt(cell(rageRow(), 2)).value_or(0)));
  // The later the stage, the sooner a co-op boss uses its first skill.
  if (kind.type == BattleManager::monster_type_::boss && BattleManager::instance->isCoop())
    for (const auto entry : split(cell(systemDataTemplateID_::coopBossFirstSkillCoolTimeForRound, 1), '*')) {
      const auto parts = split(entry, '#');
      if (parts.size() == 2 && parseInt(parts[0]) <= wave) kind.skill.startDelay = float(parseInt(parts[1])) / 1000;
    }
  return kind;
}

}  // namespace

void Monster::awake() {
  fade_ = node().get<TweenAlpha>();
  node().add<Trigger>()->tag = "Monster";  // ground objects recognise monsters by this tag
}

// Resets a pooled monster for its next spawn.
void Monster::reset() {
  destroy(std::exchange(DeathSpiritEffect, {}));
  isfield = isme_coop = isBonus = TeleportCheck = isCastleAttack = isSpiritFlying_ = false;
  movetype = indexid = fieldobjslow = SkillCount = 0;
  totalwork = 0;
  hp = hp_max = 0;
  SummonMonsterIndex = -1;
  clearDebuffs();
  node().place({});
  if (fade_) fade_->restart();
  PrefabOnOff(id(), true);
  BangBangTime = StunTime = SilenceTime = 0;
  isOnceBang = isOnceStun = isOnceSilence = false;
  skillticktime = BattleManager::now();
}

void Monster::SpawnMonster(bool side, int kindInGroup, int64_t health, int sp, int serial, int64_t maxHp) {
  isme = side;
  MonsterTemplateIndex =
      rowWith(M::MonsterGroup, std::to_string(monstergenerate::instance->CurrentMode)).value() + kindInGroup - 1;
  kind = kindOf(MonsterTemplateIndex);
  reset();
  if (isBoss() && monstergenerate::instance->isRageMode) {
    health = raised(health, number(rageRow(), 3));
    maxHp = std::max(maxHp, health);
  }
  begin(health, maxHp ? maxHp : health, sp, serial);
}

void Monster::SpawnMonster(const Kind& newKind, int64_t health) {
  isme = true;
  kind = newKind;
  reset();
  begin(health, health, 0, 0);
}

void Monster::begin(int64_t health, int64_t maxHp, int sp, int serial) {
  hp = health;
  hp_max = std::max<int64_t>(maxHp, 1);
  rewardsp = sp;
  indexid = serial;
  isfield = true;
  movetype = 1;
  if (const auto side = BattleManager::instance->side(isme)) updateDrawOrder(side->loadpoint[1] - side->loadpoint[0]);
  SetHPBar();
}

void Monster::update() {
  const auto battle = BattleManager::instance;
  if (!battle) return;
  pauseEffects(battle->isPause && !isBoss());
  if (battle->isOnHold() || !BattleMode::current || BattleMode::current->isFieldStopped()) return;
  if (isfield) {
    animate();
    const bool held = BangBangTime > 0 || StunTime > 0;
    BangBangTime -= std::min(BangBangTime, Clock::delta());
    StunTime -= std::min(StunTime, Clock::delta());
    if (held) return;
    if (isBoss() && !isCastleAttack && reachedCastle()) {
      isCastleAttack = true;
      start(BossCastleAttack());
    }
    if (!isCastleAttack) {
      move();
      if (!isfield) return;  // it has reached the end
      if (kind.skill.startDelay <= 0) Skill_Update();
      else if (movetype != 0) {
        kind.skill.startDelay -= Clock::delta();
        skillticktime = BattleManager::now();
      }
    }
    debuff_update();
  } else if (movetype == spirit && !isSpiritFlying_) {
    start(SpiritMove());
  }
  fieldobjslow = 0;
}

bool Monster::reachedCastle() const {
  const auto side = BattleManager::instance->side(isme);
  const Node trigger = side ? side->monsterZone().findOptional("BossCastleAttackTrigger") : Node();
  return trigger && distance(trigger.position(), node().position()) <= 10;
}

void Monster::DestroyMonster(bool isForced) {
  const auto battle = BattleManager::instance;
  if (isBonus && isfield) battle->addLabelprefabs(node().world(), "+sp " + std::to_string(rewardsp), {0, 255, 255});
  isfield = false;
  stopRoutines();
  if (isme && hp < 1 && !isForced) ++monstergenerate::instance->KillMonsterDict[std::to_string(id())];
  if (std::exchange(isCastleAttack, false)) {  // shows the end of a boss that was attacking the castle
    const Node dummy = ProcessButton::GetExplosionEffectBase("MonsterDummy", node().parent());
    dummy.keepUpright();
    dummy.placeWorld(node().world());
    for (const Node part : dummy.children()) part.hide();
    for (const std::string& part : {OnPrefabObject.name(), std::string("BossTimeEnd")}) dummy.show(part);
    restartTweens(dummy);
    destroy(dummy, 5);
  }
  destroy(std::exchange(DeathSpiritEffect, {}));
  if (const auto* gas = isForced ? nullptr : find(bufftype::gasmaker))
    if (const auto owner = battle->side(isme))
      owner->layGas(node().world(),
                    {.isme = isme, .diceID = int(dicekind::spores), .damage = gas->value1, .DamageColor = gas->damagecolor},
                    gas->tick, gas->duration);
  clearDebuffs();
  monstergenerate::instance->DeleteMonsterList(isme, this);
}

std::string Monster::stream_Hp() const { return formatText("{0}&{1}&{2}", indexid, isme, hp); }
