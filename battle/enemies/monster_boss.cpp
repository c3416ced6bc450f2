// The five bosses: two or three skills each, and their attack on the castle.
#include "battle/base/object_pool.h"
#include "battle/enemies/boss_entrance.h"
#include "battle/enemies/monster.h"
#include "battle/enemies/monstergenerate.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/line.h"
#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/loaders.h"

Routine BossHPIncreaseReaction(Node boss, bool isme) {
  const auto battle = BattleManager::instance;
  const auto monster = boss.get<Monster>();
  const auto side = battle->side(isme);
  if (!monster || !side) co_return;
  const Vec2 place = boss.parent().world();
  const Vec2 portrait = battle->battleObj.find(isme ? "Player/BossRespawn" : "Enemmy/BossRespawn").world();
  const int64_t full = std::exchange(monster->hp, 0);
  monster->isfield = false;
  monster->PrefabOnOff(monster->id(), false);
  ObjectPoolManager::instance->getPrefabOverConsole("BossSelectEndFX", portrait);
  const Node trail = battle->addfx_battle({}, "BossTrail_a01");
  trail.setDisplayPosition(portrait);
  const Vec2 from = trail.world();
  const Vec2 bend1 = from + Vec2{0, visualRandom.range(-0.1f, 0.1f)}, bend2 = from + Vec2{-0.1f, 0};
  // False if finishSpawns() has already put the boss on its path.
  const auto isArriving = [monster] { return monster && !monster->isfield; };
  for (float t = 0; t < 1 && isArriving(); t += Clock::delta()) {
    trail.placeWorld(ProcessButton::CalculateCubicBezierPoint(t, from, bend1, bend2, place));
    co_await NextTick();
  }
  trail.hide();
  if (!isArriving()) co_return;
  if (isme) SoundManager::Play(SoundType::Battle_Boss_Drop);
  battle->addfx_battle(place, "BossSummonlightFX");
  monster->PrefabOnOff(monster->id(), true);
  boss.place({});
  while (isArriving() && monster->hp < full) {
    monster->hp = std::min(full, monster->hp + std::max<int64_t>(saturate<int64_t>(Clock::delta() * double(full)), 1));
    monster->SetHPBar();
    co_await NextTick();
  }
  if (isArriving()) monster->enterPath();
}

void Monster::enterPath() {
  PrefabOnOff(id(), true);
  node().place({});
  hp = hp_max;
  isfield = true;
  SetHPBar();
  if (isme) SoundManager::Play(200 + int(bosskind()));
  if (BattleMode::current) BattleMode::current->onBossEntered(isme);
}

bool Monster::nextSkill() {
  const int skills = bosskind() == boss_kind::magician ? 3 : 2;
  for (int skipped = 0; skipped < skills; ++skipped, ++SkillCount) {
    const int maxUses = kind.skill.maxCount[size_t(SkillCount % skills)];
    if (maxUses == 0 || SkillCount / skills < maxUses) return true;
  }
  return false;
}

void Monster::Skill_Update() {
  const auto battle = BattleManager::instance;
  if (!isBoss() || kind.skill.fxSkill == "None" || (battle->isDuel() && battle->isFirstBoss)) return;
  if (skillticktime > BattleManager::now() || SilenceTime > 0 || !nextSkill()) return;
  float time = kind.skill.castingTime;
  if (isme) SoundManager::Play(205 + 5 * int(bosskind()) + visualRandom.range(1, 6));
  if (bosskind() == boss_kind::beholder) {
    SoundManager::PlaySoundStartPoint(SoundType::BeholderCasting, 1.5f);
    if (SkillCount % 2) time *= 2.5f, aimLaser();
  }
  skillticktime = BattleManager::now() + kind.skill.coolDown;
  start(skillcasting(time));
}

// Chooses the row of tiles that the laser will hit, and marks it as a warning.
void Monster::aimLaser() {
  laserRow_ = BattleManager::instance->getrandomnumber(isme ? eRandomSeed::bossSelect : eRandomSeed::bossSelectEnemy, 0, 3);
  skillFx_ = ProcessButton::GetExplosionEffectBase("indicater_a01", ObjectPoolManager::instance->PoolObject);
  skillFx_.placeWorld(targetTile(2).world());
}

Node Monster::targetTile(int column) const {
  return BattleManager::instance->getcombattileobj(isme, column * 3 + laserRow_);
}

Routine Monster::skillcasting(float time) {
  const auto resumeWalking = [this] {
    speedFactor_ = 1;
    destroy(std::exchange(skillFx_, {}));
  };
  const OnScopeExit over(resumeWalking);
  speedFactor_ = 0;
  BattleManager::instance->addfx_notgrid(node(), kind.skill.fxCasting, 1);
  for (; time > 0; time -= Clock::delta()) {
    if (SilenceTime > 0 || StunTime > 0) {  // interrupted: it tries again as soon as it can
      skillticktime = BattleManager::now();
      co_return;
    }
    co_await NextTick();
  }
  resumeWalking();
  const float seconds = ActiveSkill();
  co_await Seconds(seconds);
  ++SkillCount;
}

float Monster::ActiveSkill() {
  const float time = kind.skill.actionTime;
  const bool odd = SkillCount % 2;
  switch (bosskind()) {
    case boss_kind::medusa: petrify(int(time * 1000)); return 0;
    case boss_kind::knight: odd ? drawSword() : dash(); return time;
    case boss_kind::beholder:
      speedFactor_ = 0;
      start(odd ? Skill_Lazer() : Skill_SpawnMonster());
      return time;
    case boss_kind::magician:
      if (SkillCount % 3 == 0) start(Skill_MeteoStrike());
      else if (SkillCount % 3 == 1) heal();
      else purify();
      return time;
    case boss_kind::minotaur: return quake(odd) ? time : 0;
    default: return 0;
  }
}

void Monster::petrify(int milliseconds) {
  const auto owner = BattleManager::instance->side(isme);
  if (!owner || !owner->petrify(milliseconds)) return;
  SoundManager::PlaySoundStartPoint(SoundType::MedusaFlash, 1);
  BattleManager::instance->addfx_notgrid(node(), kind.skill.fxSkill, 1);
}

void Monster::dash() {
  SoundManager::PlaySoundStartPoint(SoundType::KnightDash, 1);
  skillFx_ = ProcessButton::GetExplosionEffectBase(kind.skill.fxSkill, node());
  const Vec2 direction = heading();
  skillFx_.rotate(std::atan2(direction.y, direction.x) * float(180 / M_PI));
  speedFactor_ = 5;
}

void Monster::drawSword() {
  SoundManager::PlaySoundStartPoint(SoundType::KnightSword, 1.4f);
  for (const char* fx : {"Boss_knight_sword_a01", "Boss_Knights_eye_a01"})
    BattleManager::instance->addfx_notgrid(node(), fx, 5);
  start(slash());
}

void Monster::heal() {
  SoundManager::PlaySoundStartPoint(SoundType::MagicianHealing, 0.5f);
  BattleManager::instance->addfx_notgrid(node(), "Boss_Magicheal_a01", 5);
  hp = std::min(hp_max, saturatedSum(hp, saturate<int64_t>(double(hp) * 0.3)));
  SetHPBar();
}

// Removes everything that dice have laid on the path, and all debuffs of the boss.
void Monster::purify() {
  const auto battle = BattleManager::instance;
  SoundManager::PlaySoundStartPoint(SoundType::MagicianPuri, 0.5f);
  battle->addfx_notgrid(node(), "Boss_Magicpurify_a01", 5);
  if (const auto owner = battle->side(isme)) owner->clearPath();
  clearDebuffs();
}

bool Monster::quake(bool stuns) {
  const auto battle = BattleManager::instance;
  const auto owner = battle->side(isme);
  if (stuns && !(owner && owner->stunDice())) return false;
  if (!stuns && owner) owner->changeDice();
  speedFactor_ = 0;
  SoundManager::PlaySoundStartPoint(SoundType::MinotaurQuake, 1.8f);
  battle->addfx_field(isme, "Boss_Mino_Earthquake_a01");
  battle->shakeField();
  return true;
}

// Hits the dice beside the leg of the path that the knight is on.
Routine Monster::slash() {
  static const std::vector<int> left{0, 1, 2, 3, 4, 5}, right{9, 10, 11, 12, 13, 14}, top{0, 3, 6, 9, 12};
  const auto& tiles = movetype == 3 ? right : movetype == 2 ? top : left;
  const auto owner = BattleManager::instance->side(isme);
  co_await Seconds(0.5f);
  for (const int tile : tiles)
    if (owner) owner->removeStar(tile, "Boss_KnightSlash_lv01");
}

Routine Monster::Skill_Lazer() {
  if (laserRow_ < 0) co_return;
  SoundManager::PlaySoundStartPoint(SoundType::BeholderLaser, 0.5f);
  const Vec2 first = targetTile(0).world(), last = targetTile(4).world(), direction = (last - first).direction();
  const Node beam = ProcessButton::GetExplosionEffectBase("Boss_eyelazer_lv01", node().parent());
  const Node burn = ProcessButton::GetExplosionEffectBase("Boss_eyelazer_exp_a01", beam);
  const OnScopeExit clean([beam] { destroy(beam); });
  BattleManager::instance->addfx_notgrid(targetTile(2), "Boss_eyelazer_floor_a01", 5);
  for (Vec2 at = first; isfield && distance(first, at) <= distance(first, last); at += direction * Clock::delta()) {
    for (const char* name : {"Line01", "Line02"})
      if (const auto line = beam.find(name).get<Line>()) line->set(node().world(), at);
    beam.find("Sprite").placeWorld(node().world());
    burn.placeWorld(at);
    co_await NextTick();
  }
  const auto owner = BattleManager::instance->side(isme);
  for (int column = 0; owner && column < 5; ++column) owner->removeStar(column * 3 + laserRow_);
}

Routine Monster::Skill_SpawnMonster() {
  const auto monsters = monstergenerate::instance;
  for (int i = 0; i < 3; ++i) {
    if (i) co_await Seconds(1);
    SoundManager::PlaySoundStartPoint(SoundType::BeholderSummons, 1);
    BattleManager::instance->addfx_notgrid(node().parent(), "Boss_Summon_a01", 5);
    co_await Seconds(0.5f);
    const int64_t health = std::max<int64_t>(saturate<int64_t>(double(hp) * 0.1), 1);
    monsters->SpawnMonster(isme, i < 2 ? 1 : 2, SummonMonsterIndex--, health, monsters->CalculateSP(i < 2 ? 0 : 1), health);
  }
}

Routine Monster::Skill_MeteoStrike() {
  const auto owner = BattleManager::instance->side(isme);
  const Node target = owner ? owner->pickFreeDie() : Node();
  if (!target) co_return;
  SoundManager::PlaySoundStartPoint(SoundType::MagicianMeteor, 1);
  const Node meteor = ProcessButton::GetExplosionEffectBase("Boss_Magician_Meteor", target.parent());
  meteor.keepUpright();
  bool struck = false;
  const OnScopeExit clean([&struck, meteor] { destroy(meteor, struck ? 2.f : 0.f); });
  while (meteor.shown("Boss_MagicMeteorsign_a01")) co_await NextTick();
  struck = bool(meteor);
  if (struck && owner) owner->killDie(target);
}

Routine Monster::BossCastleAttack() {
  const auto battle = BattleManager::instance;
  battle->addfx_notgrid(node(), kind.skill.fxCasting, 0);
  co_await Seconds(1);
  if (const auto leap = OnPrefabObject.get<TweenPosition>()) leap->restart();
  co_await Seconds(0.35f);
  // In a decided battle the castle takes no damage.
  if (BattleMode::current && BattleMode::current->isFieldStopped()) co_return;
  const Node blow = battle->addfx_notgrid(battle->battleObj.find(isme ? "Life" : "EnemmyLife"), "BossLastAt_01", 5);
  blow.place(blow.position() + Vec2{0, isme ? 30.f : -30.f});
  OnEndPoint();
}
