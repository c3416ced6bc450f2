// In each tick, a die checks its two timers, aims, and shoots or lays something on the path.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/collision_object.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/line.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"
#include "wire/laid_object.h"

using namespace GameDataManager;

// Sets the main timer back by a full interval, so the first attack is due almost at once. For
// isHadver kinds, the second timer starts one interval ahead, and the check adds another: with
// 3000 ms, the first swords are due after 6000 ms.
void Character::ResetAttackSpeed() {
  const int64_t now = BattleManager::now();
  missiletiime = now - getattackspeed();
  missiletiime_sub =
      isHadver(kind()) ? now + number(systemDataTemplateID_::HadverSpecialLightSword, 2) : now - subInterval();
}

// Time in milliseconds between two uses of the second timer; 0 means that the kind has none.
// Power-ups shorten it: a base of 5000 with 200 per level gives 4600 at level 3.
int Character::subInterval() const {
  if (laysFields(kind()))
    return classValue(DiceValueType::skill2) - number(diceTemplate_::skill2_powerupvalue, id) * (powUplevel - 1);
  return isHadver(kind()) ? number(systemDataTemplateID_::HadverSpecialLightSword, 2) : 0;
}

// True if an attack is due, at most once a tick. After a delay, iLeakAttackCount is the number of extra shots for the
// attacks that were missed. This makes up for less than a second at once; the next ticks do the rest.
bool Character::MissileAttackCheck() {
  attackspeed = getattackspeed();
  const int64_t late = BattleManager::now() - missiletiime;
  // Also protects the division below from an interval of 0.
  if (attackspeed < 1 || late <= attackspeed) return false;
  const int elapsed = int(late % 1000);
  // With an interval of 200 and a delay of 650, this gives (650 - 200) / 200 = 2 extra shots, and
  // the timer moves by 650. With a delay of 1300, elapsed is 300, so there are none and the timer
  // moves by 200, which leaves 1100 for later ticks.
  iLeakAttackCount = (elapsed - attackspeed) / attackspeed;
  missiletiime += iLeakAttackCount < 1 ? attackspeed : elapsed;
  const int roll = BattleManager::instance->getrandomnumber(seedtileindex, 0, 10000);
  // The right side still reads the old state, so a double attack can't directly lead to another
  // one.
  isDoubleAttackState = roll < buff_DoubleAttackRate && !isDoubleAttackState;
  if (isDoubleAttackState) missiletiime -= attackspeed;  // attacks again in the next tick
  return true;
}

// Moves the timer by one interval only, so after a delay the missed uses follow one per tick.
bool Character::SubMissileAttackCheck() {
  const int interval = subInterval();
  if (interval < 1 || BattleManager::now() <= missiletiime_sub + interval) return false;
  missiletiime_sub += interval;
  return true;
}

// Returns an empty node if there is nothing to aim at. Under the notExistDebuff rule, a kind looks
// for a monster without the effect listed for it here, and kinds that aren't listed get no target.
// Rules without their own case, such as first, use findTopObject.
Node Character::findtargetobj(int rule) const {
  using enum BattleManager::bufftype;
  const auto monsters = monstergenerate::instance;
  switch (target_type_(rule)) {
    case target_type_::notExistDebuff:
      switch (kind()) {
        case dicekind::witch_toad: return monsters->findnotexistbuff(isme, poison);
        case dicekind::Ku_Hulin: return monsters->findnotexistbuff(isme, Weaken);
        case dicekind::spores: return monsters->findnotexistbuff(isme, gasmaker);
        case dicekind::bloody: return monsters->findnotexistbuff(isme, Vamp);
        default: return {};
      }
    case target_type_::maxhp: return monsters->findmonster_maxhp(isme);
    case target_type_::random: return monsters->findmonster_random(seedtileindex, isme);
    default: return monsters->findTopObject(isme);
  }
}

void Character::update() {
  const auto battle = BattleManager::instance;
  const auto mode = BattleMode::current;
  if (!battle || !mode || mode->areDiceStopped()) return;
  const int64_t now = BattleManager::now();
  if (battle->isOnHold()) {
    // A pause doesn't count as time between two attacks, except in duels against the computer. In live battles, now() stops
    // during a pause, so the timers need no correction.
    const bool needsCorrection = battle->battle_type != BattleManager::battletype::single && !battle->isLive();
    // Set only once per pause, so later ticks don't overwrite its start.
    if (!pausedSince_ && needsCorrection) pausedSince_ = now;
    return;
  }
  // Reads and clears the start of the pause in one step, so the correction happens once. For a
  // pause from 10000 to 13000, both timers move forward by 3000.
  if (const int64_t since = std::exchange(pausedSince_, 0)) {
    missiletiime += now - since;
    missiletiime_sub += now - since;
  }
  if (!isfield) return;

  // Both checks must run in every tick, so don't join them into one condition. As an attack that
  // is due is used up even when the die can't attack, no burst of saved attacks follows.
  const bool due = MissileAttackCheck(), subDue = SubMissileAttackCheck();  // the timers also run while it can't attack
  if (const auto handle = node().get<TouchArea>()) {
    const bool anySide = battle->battle_type == BattleManager::battletype::randomtotalwar;
    handle->moves = CCState.isControl && (isme || anySide);
  }
  // Comes before the shots, so that the isAttack tests below see the state after clearControl.
  if (CCState.OnceCheck && now > CCState.EndTime) clearControl();
  FlameMaxRangeCheck();
  if (due && CCState.isAttack) fireMainShot();
  if (subDue && CCState.isAttack && battle->battle_type != BattleManager::battletype::Idle) {
    if (laysFields(kind())) SubMissileFire();
    // Throws one sword per star, but only if CharacterTransCheck has rolled state 2.
    if (isHadver(kind()) && transformState == 2)
      for (int i = 0; i < stargrade; ++i)
        missilemanager::instance->start(SpawnSpecialLightSword(
            {.isme = isme, .diceID = id, .tileindex = tileindex, .RateDamage = GetValue(DiceValueType::skill2)}));
  }
  buff_update();
  // A die that can't attack loses its built-up hits, except while FlameMaxRangeCheck still holds
  // the full range.
  if (!CCState.isAttack && fFlameMaxRangeDuration <= 0) lastattackcount = 1;
}

// Sums the bonuses that come on top of crirate, in the same units as the roll from 0 to 10000.
// Without a side, only the die's own bonuses count.
int Character::criticalBonus() const {
  int bonus = buff_criticalrate + rune_criticalBonus + buff_siroCriRate;
  const auto owner = side();
  if (!owner) return bonus;
  bonus += owner->MasteryData_Normal[size_t(MasteryNormalType_::CriRate)];
  // Only full steps of the combo count: with a step of 10 and 500 per step, a combo of 25 adds
  // 1000. A step of 0 in the table adds nothing, and avoids a division by zero.
  if (const int every = number(systemDataTemplateID_::AwakeSiro_Data, 1); kind() == dicekind::awake_siro && every > 0)
    bonus += owner->Siro_ComboCount / every * number(systemDataTemplateID_::AwakeSiro_Data, 2);
  return bonus;
}

// Aims, rolls, and then does one of three things by kind: lays a field, lays a mine, or fires
// missiles. Only missiles need a target.
void Character::fireMainShot() {
  const auto battle = BattleManager::instance;
  const auto owner = side();
  if (!owner) return;
  const auto roll = [&] { return battle->getrandomnumber(seedtileindex, 0, 10000); };
  targetObject = findtargetobj(number(diceTemplate_::target, id));
  if (targetObject && isDoubleAttackState) ObjectPoolManager::instance->GetPrefab("Doublesign", node().world());

  // The roll stands first, so a number is drawn even if state 3 makes the hit critical anyway. The
  // instant death roll is likewise made without any bonus. Changing this order would change which
  // number decides what.
  const bool isCri = roll() < crirate + criticalBonus() || transformState == 3;
  const bool isDeath = roll() < buff_death;
  if (isDeath) GameManager::explain(node().world(), "[FF0000]instant death {0:N2}%", buff_death / 100);
  const int64_t damage = getdamage(targetObject, GetValue(DiceValueType::damage), isCri);
  std::array skills{GetValue(DiceValueType::skill1), GetValue(DiceValueType::skill2), GetValue(DiceValueType::skill3),
                    GetValue(DiceValueType::skill4)};
  // For these kinds, the first skill value carries the damage of the super form, and is 0 outside
  // it. Damage has 64 bits, so it is limited to the range of int.
  if (isArchon(kind()) || kind() == dicekind::balrog) skills[0] = isSuper() ? saturate<int>(double(damage)) : 0;
  ++TotalAttackCount;

  const std::string effect(cell(diceTemplate_::action_fx, id));
  const float speed = float(number(diceTemplate_::missilespeed, id));
  bool shot = true;
  if (kind() == dicekind::thorn_fairy) {
    // The second skill value is in milliseconds and the duration in seconds, so 3000 becomes 3.
    layOnPath(effect, skills[0], isCri, float(skills[1]) / 1000, speed, skills[2], 0);
  } else if (laysMines(kind())) {
    const bool strong = roll() < skills[1];
    // A strong mine uses the effect whose name ends in "02" instead of the last two characters, so
    // "_lv01" becomes "_lv02". Only a strong mine carries the rate damage from the first skill
    // value.
    layOnPath(strong ? effect.substr(0, effect.size() - 2) + "02" : effect, damage, isCri, 9999, speed, 0,
              strong ? skills[0] : 0);
  } else {
    const Shot bullet{damage, isCri, isDeath, skills, rune_criticalBonus, rune_SpriteName};
    fireMissile(targetObject, bullet);
    // Missed attacks are made up for with the same bullet, so they share its damage and its rolls.
    for (int i = 0; i < iLeakAttackCount; ++i) {
      if (targetObject) lastattackcount += iLeakAttackCount;
      fireMissile(targetObject, bullet);
    }
    // Without a target, the shot earns no rune experience. Laid objects count in any case.
    shot = bool(targetObject);
  }
  if (isNarserd(kind())) fireExtraShots(targetObject, isCri, skills);
  owner->dpsData[size_t(tileindex)].FireCount(damage);
  if (shot && isRune(rune_SpriteName) && number(systemDataTemplateID_::FieldRuneSpawnNextExp, 1) == 2)
    owner->GainTileRuneExp(tileindex, 1);
}

// Fires extra shots with only the die's ability: at other monsters, or at the same one while the awakened skill is active.
void Character::fireExtraShots(Node target, bool isCri, std::array<int, 4> skills) {
  // The bullet has no damage of its own and isn't marked as critical, so the critical bonus must
  // go into the ability value here.
  if (isCri) skills[0] = saturate<int>(CalculrateCriticalDamage(float(skills[0])));
  Shot bullet{0, false, false, skills, rune_criticalBonus, rune_SpriteName};
  if (kind() == dicekind::awake_narserd && side()->isAwakeNarserdActiveSkillOn) {
    bullet.isCri = isCri;
    // The main shot has already been fired, so 4 stars give 3 more, with indexes 1 to 3. One star
    // gives none.
    for (bullet.volleyIndex = 1; bullet.volleyIndex < stargrade; ++bullet.volleyIndex) fireMissile(target, bullet);
    return;
  }
  // Asks for one monster fewer than there are stars and passes the main target, which has had its
  // shot. Empty entries are skipped.
  for (const auto& other : monstergenerate::instance->findmonster_random_multi(isme, stargrade - 1, target))
    if (other) fireMissile(other->node(), bullet);
}

// Lays something on the path. In live battles, both machines do so when the server answers.
void Character::layOnPath(std::string_view name, int64_t damage, bool isCri, float duration, float speed, int tick,
                          int rateDamage) {
  const auto battle = BattleManager::instance;
  const Vec2 land = battle->GetLandTargetLocalPosition(isme, seedtileindex);
  // Converts the die's place on the board into the local space of the monster zone, where the
  // object moves.
  const Vec2 from = side()->monsterZone().transform().inverse()(node().parent().world() * unitsPerWorld);
  // Objects of kinds that lay fields get no rune bonuses. Their rune is written as "None" in a
  // local hit, but as "0" in the message.
  const bool runes = !laysFields(kind());
  const int attack = runes ? rune_attackBonus : 0, critical = runes ? rune_criticalBonus : 0;
  if (!battle->isLive() || battle->isSoloPlaying) {
    const Hit hit{.isme = isme,
                  .diceID = id,
                  .damage = damage + attack / 1000,
                  .isCri = isCri,
                  .rune_SpriteName = runes ? rune_SpriteName : "None",
                  .RateDamage = rateDamage};
    CollisionObject::lay(name, {hit, from, land, duration, speed, tick, critical});
  } else if (isme) {
    // Only the owner's machine sends this. The other one shows the same die with isme false and
    // does nothing here, so the object isn't requested twice.
    const wire::LaidObject laid{.effect = std::string(name),
                                .die = id,
                                .isCri = isCri,
                                .duration = duration,
                                .speed = speed,
                                .toX = land.x,
                                .toY = land.y,
                                .damage = damage,
                                .tick = tick,
                                .fromX = from.x,
                                .fromY = from.y,
                                .rateDamage = rateDamage,
                                .runeAttack = attack,
                                .runeCritical = critical,
                                .rune = runes ? rune_SpriteName : "0"};
    ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_installSubMissile, laid.text());
  }
}

// The field from the second timer is never critical, flies at half the normal missile speed, and
// takes its damage and duration from skill values that grow with class and power-ups.
void Character::SubMissileFire() {
  layOnPath(cell(diceTemplate_::action_fx, id), classValue(DiceValueType::skill3), false,
            float(poweredValue(DiceValueType::skill1)) / 1000, float(number(diceTemplate_::missilespeed, id)) * 0.5f, 0, 0);
}

// A flame with its full range keeps that range for a while after its target has died.
void Character::FlameMaxRangeCheck() {
  const bool archon = isArchon(kind());
  const Node super = archon ? SuperArchonFx : SuperBalrogFx;
  // Kinds without a flame, and dice without the super effect, end any hold here, so the time can't
  // block the reset in update.
  if ((!archon && kind() != dicekind::balrog) || !super) {
    fFlameMaxRangeDuration = 0;
    return;
  }
  if (fFlameMaxRangeDuration > 0) {
    // Stopping at exactly 0 makes the comparison below reliable. The built-up hits are lost only
    // then, not when the target dies.
    fFlameMaxRangeDuration = std::max(fFlameMaxRangeDuration - Clock::delta(), 0.f);
    if (fFlameMaxRangeDuration == 0) lastattackcount = 1;
    return;
  }
  const auto row = archon ? systemDataTemplateID_::FlameAttackRangeData : systemDataTemplateID_::BalrogAttackRangeData;
  const int step = number(row, 2);
  // The range grows in full steps: with base 100, step 3 and gain 20, 7 hits give 100 + 20 * 2 =
  // 140. A step of 0 leaves the base range and avoids a division by zero.
  const int range = number(row, 1) + (step ? number(row, 3) * (lastattackcount / step) : 0);
  const auto last = LastAttackObj.get<Monster>();
  // The hold starts only if the super form is shown, the range has reached the fourth skill value,
  // and the last monster is dead or off the field.
  if (range >= GetValue(DiceValueType::skill4) && super.shown() && last && (last->hp < 1 || !last->isfield))
    fFlameMaxRangeDuration = float(number(systemDataTemplateID_::Flame_MaxExpRange_Duration, 1)) / 1000;
}

void Character::lateUpdate() {
  if (!isfield || !BattleMode::current) return;
  if (BattleMode::current->areDiceStopped()) teardown();
  else if (kind() == dicekind::photo_cannon && !BattleManager::instance->isOnHold()) LazerTargetOn();
}

// Draws the laser beam, which gets wider with each hit on the same monster.
void Character::LazerTargetOn() {
  if (!LazerFx) return;
  targetObject = findtargetobj(int(target_type_::first));
  // The beam needs the current target to be the one that was hit last. When the target changes, it
  // goes out and its width starts again from one hit.
  const bool on = targetObject && targetObject == LastAttackObj && CCState.isAttack;
  LazerFx.show(on);
  LazerExpFx.show(on);
  if (!on) {
    lastattackcount = 1;
    return;
  }
  const Vec2 from = node().world(), to = targetObject.world();
  const float hits = float(lastattackcount);
  // One hit gives a scale of 1.2, and from five hits on it stays at 2.
  LazerFx.scaleTo(1 + std::min(1.f, 0.2f * hits));
  LazerFx.find("Sprite").placeWorld(from);
  const auto draw = [&](const char* name, float width, float maxWidth) {
    const auto line = LazerFx.find(name).get<Line>();
    if (!line) return;
    // Both lines reach their greatest width at 20 hits: 0.02 * (1 + 4) = 0.1 and 0.005 * (1 + 4) =
    // 0.025.
    const float now = std::min(maxWidth, width * (1 + 0.2f * hits));
    line->set(from, to);
    line->setWidth(now, now);
  };
  draw("Line01", 0.02f, 0.1f);
  draw("Line02", 0.005f, 0.025f);
  LazerExpFx.placeWorld(to);
}

void Character::onBackground(bool away) {  // BattleManager::now() stops meanwhile, so the timers stay correct
  if (away) cancelDrag();
}
