#include "battle/board/special_skill.h"

#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/skin_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/touch.h"
#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/loaders.h"

using namespace GameDataManager;
using C = diceTemplate_;

namespace {

const Registered<SpecialSkillManager> registered("SpecialSkillManager");

constexpr float gaugeHeight = 101;
constexpr float opponentScale = 0.45f;  // the opponent's deck is drawn smaller
constexpr Color red{255, 0, 0};

Node gaugeOf(bool isme, int slot) {
  const auto slots = BattleMode::current ? BattleMode::current->getcombatdeckobj(isme) : std::vector<Node>();
  return size_t(slot) < slots.size() ? slots[size_t(slot)] : Node();
}

int requiredCharge(const Character& die) {
  return number(SpecialSkillExpTemplate_::SpecialSkillNeedExp, number(C::SpecialSkillExp, die.id));
}

bool isCastleDie(const player& side, int dice) {
  return BattleManager::instance->isDuel() && side.castle == cell(C::tribe, dice);
}

void setFill(Node gauge, float share) {
  gauge.fill("GageBase/Gage", share);
  const Node light = gauge.findOptional("GageBase/Gagelight");
  light.place({light.position().x, (share - 0.5f) * gaugeHeight});
}

void playTweens(Node gauge, int group) {
  for (const auto& tween : gauge.all<TweenScale>(true))
    if (tween->group == group) tween->restart();
}

// Covers a slot or uncovers it. The player can only drag an uncovered one.
void cover(Node gauge, bool on) {
  if (const auto area = gauge.findOptional("Cover").get<TouchArea>()) area->enable(on);
}

int64_t damageOf(const player& side, const Character& die) {
  using enum systemDataTemplateID_;
  const auto monsters = monstergenerate::instance;
  int wave = 0;
  if (BattleManager::instance->isDuel())
    wave = std::min(number(SpecialSkillBallance, 1) * (monsters->SpawnCountList[0] - 1), number(SpecialSkillBallance, 2));
  else if (!BattleMode::current->isOtherBoardRotated())
    wave = std::min(number(SpecialSkillBallance, 3) * monsters->WaveCount, number(SpecialSkillBallance, 4));
  const float castle =
      isCastleDie(side, die.id)
          ? 1 + side.getCastleBuff(int(playerinfo::castleBuff::specialskill_damage), monsters->WaveCount) / 100
          : 1;
  const float rune = 1 + side.specialSkillPercent() / 100;
  const float skin = 1 + float(side.SkinStatValue[size_t(ProcessButton::SkinDiceBuffType::SPECIALSKILL_DAMAGE)]) / 10000;
  const float byClass = float(number(C::SpecialSkillDamage, die.id)) +
                        float(number(C::SpecialSkillDamage_ClassupValue, die.id)) * float(die.diceClass - 1);
  const float base = std::trunc(byClass * float(number(C::SpecailSkill_Value01, die.id)) / 10000);
  return saturate<int64_t>(std::ceil(skin * castle * rune * (base + float(std::max(wave, 0)) / 10000 * base)));
}

// Returns the monsters that a skill can hit: in co-op, those of both sides.
std::vector<Ref<Monster>> possibleTargets(bool isme) {
  if (BattleMode::current->isOtherBoardRotated()) return monstergenerate::instance->targets(isme);
  const auto monsters = monstergenerate::instance;
  auto all = monsters->playerMonsterList;
  all.insert(all.end(), monsters->enemyMonsterList.begin(), monsters->enemyMonsterList.end());
  return all;
}

void playSkillVoice(const Character& die) {
  const auto sound = soundNamed(cell(C::Sound_FX03, die.id));
  if (int(sound) < 400 || int(sound) > 450) return;
  SoundManager::PlayDoubleVoice(SoundType(BattleManager::GetDiceVoice(die.id)));
  SoundManager::PlayDoubleVoice(sound);
}

}  // namespace

void SpecialSkillManager::finishFlights() {
  for (const auto& orb : std::exchange(orbs_, {})) arrive(*orb);
  for (const auto& flight : std::exchange(flights_, {})) strike(*flight);
  for (const RoutineRef& skill : std::exchange(bombs_, {})) skill.stop();
}

void SpecialSkillManager::release() {
  stopRoutines();
  orbs_.clear();
  flights_.clear();
  bombs_.clear();
}

void SpecialSkillManager::SpecialSkillStackCountUpCoroutine(bool isme, int dice, Vec2 from, int stars, bool lesson) {
  const auto side = GetPlayerbyBattle(isme);
  const int slot = side ? std::max(side->deckSlotOf(dice), 0) : 0;
  if (!side || !side->deck_character[size_t(slot)]) return;
  const Character& die = *side->deck_character[size_t(slot)];
  int gain = lesson ? requiredCharge(die)
                    : number(SpecialSkillExpTemplate_::OneStarExp + (std::clamp(stars, 1, 6) - 1),
                             number(C::SpecialSkillExp, die.id));
  if (isCastleDie(*side, die.id))
    gain += int(side->getCastleBuff(int(playerinfo::castleBuff::specialskill_add), monstergenerate::instance->WaveCount) /
                10000 * float(gain));
  start(charge(orbs_.emplace_back(std::make_shared<Orb>(isme, slot, gain)), from, lesson));
}

void SpecialSkillManager::arrive(Orb& orb) {
  if (std::exchange(orb.hasArrived, true)) return;
  const auto side = GetPlayerbyBattle(orb.isme);
  int& count = side->specialSkill_StackCount[size_t(orb.slot)];
  count = std::min(count + orb.gain, requiredCharge(*side->deck_character[size_t(orb.slot)]));
}

// An orb flies from the merge to the deck, where it fills the gauge of that kind.
Routine SpecialSkillManager::charge(std::shared_ptr<Orb> orb, Vec2 from, bool lesson) {
  const bool isme = orb->isme;
  const int slot = orb->slot;
  const auto side = GetPlayerbyBattle(isme);
  const Node gauge = gaugeOf(isme, slot);
  const Node light = ObjectPoolManager::instance->getPrefabOverConsole("SAblity_Energy_a01", from);
  const Vec2 bend1 = from + Vec2{0, visualRandom.range(0.f, 1.f) * (isme ? 1.f : -1.f)},
             bend2 = from + Vec2{visualRandom.range(-1.f, 1.f), 0};
  for (float t = 0; t < 1 && light && gauge; t += Clock::delta()) {
    light.placeWorld(ProcessButton::CalculateCubicBezierPoint(t, from, bend1, bend2, gauge.world()));
    co_await NextTick();
  }
  light.hide();
  if (!gauge || !side || !side->deck_character[size_t(slot)]) co_return;
  if (isme) SoundManager::PlaySoundStartPoint(SoundType::Battle_Special_Charge, 0.4f);
  ObjectPoolManager::instance->getPrefabOverConsole("SAblity_acquire_a01", gauge.find("Sprite").world())
      .scaleTo(isme ? 1 : opponentScale);

  std::erase(orbs_, orb);
  arrive(*orb);
  const int need = requiredCharge(*side->deck_character[size_t(slot)]);
  const auto share = [&] {  // changes with the next merge, and when the skill is fired
    return float(side->specialSkill_StackCount[size_t(slot)]) / float(need);
  };
  const auto fill = gauge.find("GageBase/Gage").get<Sprite>();
  gauge.findOptional("GageBase/Gagelight").show(share() >= 0.2f && share() <= 0.9f);
  while (side && fill && fill->fill() < share()) {
    setFill(gauge, std::min(fill->fill() + Clock::delta() * (lesson ? 1 : 0.1f), share()));
    co_await NextTick();
  }
  if (gauge && side) updateSpecialSkill(isme, slot, need);
}

void SpecialSkillManager::updateSpecialSkill(bool isme, int slot, int need) {
  const auto side = GetPlayerbyBattle(isme);
  const Node gauge = gaugeOf(isme, slot);
  if (!side || !gauge) return;
  const int count = side->specialSkill_StackCount[size_t(slot)];
  setFill(gauge, need > 0 ? std::min(float(count) / float(need), 1.f) : 0);
  if (count >= need) OnSpecialSkillReady(isme, slot, true);
}

void SpecialSkillManager::setCharge(bool isme, int slot, int count) {
  const auto side = GetPlayerbyBattle(isme);
  side->specialSkill_StackCount.at(size_t(slot)) = std::max(count, 0);
  updateSpecialSkill(isme, slot, requiredCharge(*side->deck_character[size_t(slot)]));
}

void SpecialSkillManager::OnSpecialSkillReady(bool isme, int slot, bool on) {
  const auto side = GetPlayerbyBattle(isme);
  const Node gauge = gaugeOf(isme, slot);
  if (!side || !gauge) return;
  side->isSpecialSkill_FireReady[size_t(slot)] = on;
  gauge.show("Sprite/FullGageFX", on && !side->hasFreeSkill);
  if (isme) cover(gauge, !on);
  if (!on) {
    side->specialSkill_StackCount[size_t(slot)] = 0;
    setFill(gauge, 0);
    gauge.findOptional("GageBase/Gagelight").hide();
  }
  playTweens(gauge, on ? 0 : 1);
}

void SpecialSkillManager::OnFreeSpecialSkillReady(bool isme, bool on) {
  const auto side = GetPlayerbyBattle(isme);
  if (!side) return;
  side->hasFreeSkill = on;
  for (int slot = 0; slot < 5; ++slot) {
    const Node gauge = gaugeOf(isme, slot);
    if (!gauge) return;
    side->isSpecialSkill_FireReady[size_t(slot)] = on;
    gauge.show("Sprite/FreeFullGageFX", on);
    if (on) gauge.show("Sprite/FullGageFX", false);
    if (isme) cover(gauge, !on);
    playTweens(gauge, on ? 0 : 1);
    if (!on) updateSpecialSkill(isme, slot, requiredCharge(*side->deck_character[size_t(slot)]));
  }
}

namespace {

// Returns the seconds that a shot needs on the screen of the player who fires it. The other player's screen shows that deck
// elsewhere, but the shot must land at the same moment.
float flightTime(int slot, const Monster& target) {
  constexpr float speed = 1500 / unitsPerWorld;
  const Vec2 place = target.node().position(), onOwnBoard = target.isme ? place : BattleMode::current->mirrored(place);
  const Node zone = GetPlayerbyBattle(true)->monsterZone();
  return (zone.transform()(onOwnBoard) / unitsPerWorld - gaugeOf(true, slot).world()).length() / speed;
}

}  // namespace

bool SpecialSkillManager::setTimedSkill(bool isme, int slot, float seconds) {
  const auto kind = GetPlayerbyBattle(isme)->deck_character[size_t(slot)]->kind();
  if (kind != dicekind::awake_narserd && kind != dicekind::awake_gods_tears) return false;
  RoutineRef& skill = timedSkills_[isme][size_t(slot)];
  skill.stop();
  if (seconds > 0)
    skill = start(kind == dicekind::awake_narserd ? runNarserdSkill(isme, slot, seconds)
                                                  : runGodsTearsSkill(isme, slot, seconds));
  return true;
}

bool SpecialSkillManager::FireSpecialSkillCoroutine(bool isme, int slot) {
  const auto side = GetPlayerbyBattle(isme);
  const auto monsters = monstergenerate::instance;
  if (!side || slot < 0 || slot >= 5 || !side->deck_character[size_t(slot)] || !monsters->IsMonsterInField(isme))
    return false;
  const Character& die = *side->deck_character[size_t(slot)];
  const auto kind = die.kind();
  const auto isSameKind = [&](const auto& other) { return other->kind() == kind; };
  if (kind == dicekind::awake_gods_tears && !std::ranges::any_of(side->dice(), isSameKind)) return false;

  const Node gauge = gaugeOf(isme, slot);
  if (side->hasFreeSkill) {
    OnFreeSpecialSkillReady(isme, false);
    side->FreeSpecialSkillCheck();
  } else {
    OnSpecialSkillReady(isme, slot, false);
  }
  playSkillVoice(die);

  Skill skill{{.isme = isme, .diceID = die.id, .damage = damageOf(*side, die), .DamageColor = red},
              TransformDistance(float(number(C::SpecailSkill_Value02, die.id))),
              float(number(C::SpecailSkill_Value03, die.id)) / 1000};
  if (kind == dicekind::awake_stunky) {
    bombs_.push_back(start(bomb(skill)));
  } else if (setTimedSkill(isme, slot, float(number(C::SpecailSkill_Value01, die.id)) / 1000)) {
    return true;
  } else if (const auto target = monsters->findTopObject(isme).get<Monster>()) {
    const Node flash = ObjectPoolManager::instance->GetPrefab("FullGageShootFX", gauge.find("Sprite"));
    flash.scaleTo(isme ? 1 : 0.4f);
    skill.hit.DrawForce = true;
    const auto& flight = flights_.emplace_back(std::make_shared<Flight>(skill, target.node().world()));
    start(shoot(flight, gauge.world(), flightTime(slot, *target)));
  }
  return true;
}

namespace {

std::string_view effectOf(int dice, C column, std::string_view otherwise) {
  const auto name = cell(column, dice);
  return name == "None" || name.empty() ? otherwise : name;
}

void showBlast(int dice, Vec2 at) {
  const auto battle = BattleManager::instance;
  battle->shakeField();
  const Node blast = battle->addfx_battle(at, effectOf(dice, C::SpecialSkill_Exp, "Fire_Exp_lv01"));
  for (const Node part : blast.children()) part.scaleTo(3);
  for (const float echo : {0.f, 0.08f}) SoundManager::Play(soundNamed(cell(C::Sound_FX01, dice)), echo);
}

}  // namespace

Routine SpecialSkillManager::shoot(std::shared_ptr<Flight> flight, Vec2 from, float seconds) {
  const auto battle = BattleManager::instance;
  const Skill skill = flight->skill;
  const Vec2 to = flight->to;
  const Node mark = battle->addfx_battle(to, "SA_indicater_a01");
  const Node shot = battle->addfx_battle({}, effectOf(skill.hit.diceID, C::SpecialSkill_projectile, "Projectile_Fire_a01"));
  shot.setDisplayPosition(from);
  from = shot.world();
  const OnScopeExit clean([=] {
    mark.hide();
    shot.hide();
  });
  mark.scaleTo(4 * skill.radius);
  shot.scaleTo(2.2f);
  showEmblem(shot, skill.hit.diceID);
  face(shot, to - from);
  for (float flown = 0; flown < seconds && !flight->over; flown += Clock::delta()) {
    shot.placeWorld(from + (to - from) * (flown / seconds));
    co_await NextTick();
    flight->over |= !BattleMode::current || BattleMode::current->areDiceStopped();  // nothing lands in a decided battle
  }
  std::erase(flights_, flight);
  strike(*flight);
}

void SpecialSkillManager::strike(Flight& flight) {
  if (std::exchange(flight.over, true)) return;
  const auto& [skill, to, over] = flight;
  showBlast(skill.hit.diceID, to);
  for (const auto& monster : possibleTargets(skill.hit.isme)) {
    if (!monster || !isWithin(monster->node().world(), to, skill.radius)) continue;
    monster->Damaged(skill.hit);
    if (dicekind(skill.hit.diceID) == dicekind::awake_siro && monster) monster->Silence(skill.seconds, true);
  }
}

// Drops four bombs: the first on the foremost monster, the others at random places on the path.
Routine SpecialSkillManager::bomb(Skill skill) {
  const auto battle = BattleManager::instance;
  const auto side = GetPlayerbyBattle(skill.hit.isme);
  const Node zone = side->monsterZone();
  battle->addfx_notgrid(zone, "Airplane_lv01", 5);
  SoundManager::Play(SoundType::SE_Bomber);
  co_await Seconds(1);
  for (int i = 0; i < 4 && zone; ++i) {
    if (i) co_await Seconds(0.3f);
    const Node first = i ? Node() : monstergenerate::instance->findTopObject(skill.hit.isme);
    const Vec2 land = first ? Vec2() : battle->GetLandTargetLocalPosition(skill.hit.isme, int(eRandomSeed::SpecialSkill));
    const Vec2 at = first ? first.world() : zone.transform()(land) / unitsPerWorld;
    SoundManager::Play(SoundType::Shot_Missile);
    battle->shakeField();
    const Node blast = ObjectPoolManager::instance->GetPrefab("Mine_Exp_lv02", at, 5);
    blast.scaleTo(blast.scale() * 1.5f);
    for (const auto& monster : monstergenerate::instance->within(skill.hit.isme, at, skill.radius)) {
      hitTarget(monster.node(), skill.hit);
      if (monster) monster->Stun(skill.seconds, false);
    }
  }
}

// Shows the remaining seconds of a timed skill at the deck.
Routine SpecialSkillManager::countDown(bool isme, int slot, float seconds) {
  const Node label = ProcessButton::GetExplosionEffectBase("SpecialSkill_Count_lv01", gaugeOf(isme, slot));
  label.scaleTo(isme ? 1 : opponentScale);
  const auto side = GetPlayerbyBattle(isme);
  const OnScopeExit clean([=] {
    destroy(label);
    if (side) side->skillSecondsLeft[size_t(slot)] = 0;
  });
  for (; side && seconds > 0; seconds -= Clock::delta()) {
    side->skillSecondsLeft[size_t(slot)] = seconds;
    label.text(formatText("{0:N0}", seconds));
    co_await NextTick();
  }
}

Routine SpecialSkillManager::runNarserdSkill(bool isme, int slot, float seconds) {
  const auto side = GetPlayerbyBattle(isme);
  const auto mark = [side](bool on) {
    if (!side) return;
    side->isAwakeNarserdActiveSkillOn = on;
    for (const auto& die : side->dice()) die->node().show("Anubis_Awake", on && die->kind() == dicekind::awake_narserd);
  };
  const OnScopeExit ends([mark] { mark(false); });
  const RoutineRef timer = start(countDown(isme, slot, seconds));
  const OnScopeExit stopsCount([timer] { timer.stop(); });
  while (timer.running()) {
    mark(true);  // also on dice that came later
    co_await NextTick();
  }
}

Routine SpecialSkillManager::runGodsTearsSkill(bool isme, int slot, float seconds) {
  const auto side = GetPlayerbyBattle(isme);
  const auto setNeighbourCount = [this, isme, side](int count) {
    (isme ? isMy_AwakeGodsTears8BayBuffOn : isEnemy_AwakeGodsTears8BayBuffOn) = count == 8;
    if (!side) return;
    for (const auto& die : side->dice()) {
      die->BuffCheckBayCount = count;
      if (count == 8 || die->kind() == dicekind::awake_gods_tears)
        ObjectPoolManager::instance->GetPrefab("Pub_Transformer_lv01", die->node(), 1);
    }
    for (const auto& die : side->dice()) die->actionbuffCheck(false);
  };
  const OnScopeExit ends([setNeighbourCount] { setNeighbourCount(4); });
  setNeighbourCount(8);
  const RoutineRef timer = start(countDown(isme, slot, seconds));
  const OnScopeExit stopsCount([timer] { timer.stop(); });
  co_await timer;
}
