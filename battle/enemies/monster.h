// A monster on its path, or a boss with its skills. Monsters are pooled: spawning resets them.
#pragma once
#include "battle/base/battle_manager.h"
#include "battle/base/hit.h"
#include "battle/base/object_pool.h"
#include "engine/sprite.h"
#include "engine/tween.h"

class Monster : public FieldObject {
 public:
  static constexpr Order order = Order::monsters;

  enum class boss_kind { none, medusa, knight, beholder, magician, minotaur, max };

  struct BossSkill {
    std::string fxCasting = "None", fxSkill = "None";       // fxSkill "None": it has no skills
    float startDelay = 0, castingTime = 0, actionTime = 0;  // seconds
    int coolDown = 0;                                       // ms
    std::array<int, 3> maxCount{};                          // uses of each skill; 0: no limit
  };

  // A monster's type and base values, from the monster table or from a stage of the punitive war.
  struct Kind {
    int id = 1;  // 1 to 3 normal, 4 to 8 bosses
    BattleManager::monster_type_ type = BattleManager::monster_type_::normal;
    int speed = 0;   // in 0.1 units per second
    int iHPBar = 1;  // style of its HP gauge
    int iceSlowMax = 10000;
    float totalSlowMax = 1;
    BossSkill skill;
  };
  Kind kind;
  int MonsterTemplateIndex = 0;
  int id() const { return kind.id; }
  bool isBoss() const { return kind.type == BattleManager::monster_type_::boss; }
  boss_kind bosskind() const { return kind.id > 3 ? boss_kind(kind.id - 3) : boss_kind::none; }
  static std::string pictureOfBoss(int kind) { return "Boss_0" + std::to_string(kind) + "_Simple"; }

  // State since it was spawned
  bool isme = false, isme_coop = false;  // its side; co-op: it's on the shared lane, where both sides can hit it
  bool isfield = false, isBonus = false;
  int indexid = 0;  // serial number, the same on both machines: messages name the monster by it
  int64_t hp = 0, hp_max = 0;
  int rewardsp = 0, damage = 1;       // SP for its killer; lives lost if it gets through
  static constexpr int spirit = 100;  // movetype of a monster whose spirit carries its HP to a boss
  int movetype = 0;                   // leg of the path; 0: none; or `spirit`
  float totalwork = 0;                // units walked
  int fieldobjslow = 0;               // slowdown by ground objects in this tick, in basis points
  std::vector<BattleManager::Buff> buff_list;
  float BangBangTime = 0, StunTime = 0, SilenceTime = 0;  // seconds left
  bool isOnceBang = false, isOnceStun = false, isOnceSilence = false, TeleportCheck = false;

  // Bosses only
  int SkillCount = 0;
  int64_t skillticktime = 0;
  bool isCastleAttack = false;
  int SummonMonsterIndex = -1;

  Node OnPrefabObject, BuffFx_ice, DeathSpiritEffect;  // its picture, and effects on it
  int iSpriteWidth = 0, iSpriteHeight = 0;

  // monster.cpp: spawning and removal
  void SpawnMonster(bool isme, int id, int64_t hp, int rewardSp, int indexid, int64_t maxHp);
  void SpawnMonster(const Kind& kind, int64_t hp);  // punitive war
  void DestroyMonster(bool isForced);               // isForced: counts no kill, and leaves no gas

  // monster_walk.cpp
  void move();
  void continueFrom(int leg, Vec2 place, float walked);  // walks on from a place on its path
  Vec2 heading() const;                                  // its walking direction, smoothed at corners
  void OnEndPoint();
  void Teleport();  // back to the start of the path, at most once
  void ComeBackSpawnPosition();
  Routine SpiritMove();

  // monster_debuffs.cpp
  using Buff = BattleManager::Buff;
  void addbuff(const Buff& buff, std::string_view icon = "None");     // ignored if it already has one of this kind
  void addbuffsum(const Buff& buff, std::string_view icon = "None");  // adds its value to the one of this kind
  void addbuff_betterValue(const Buff& buff);                         // replaces a weaker one of this kind
  void chill(int value, Color color);                                 // slows it further with each call, and shows more ice
  int getbuffvalue(BattleManager::bufftype id) const;
  int getbuffstackCount(BattleManager::bufftype id) const;
  bool existbuff(BattleManager::bufftype id) const;
  void debuff_update();
  // isOnce: only if this hasn't happened to the monster before
  void Stun(float seconds, bool isOnce);
  void Silence(float seconds, bool isOnce);   // a boss can't use its skills
  void BangBang(float seconds, bool isOnce);  // it spins on the spot
  void Damaged(const Hit& hit);               // takes HP; kills it when none is left

  // monster_display.cpp
  void PrefabOnOff(int id, bool on);
  void PrefabOnOff_Spreader(int stargrade, bool on);
  void SetHPBar();
  void fall();  // shows how it falls and vanishes
  void DamagedFontDraw(const Hit& hit);

  // monster_boss.cpp
  void Skill_Update();
  void enterPath();  // the boss starts to walk
  Routine BossCastleAttack();

  std::string stream() const;  // modes_live/snapshot_field.cpp
  std::string stream_Hp() const;

  bool isAlive() const override { return isfield; }
  void awake() override;
  void update() override;

 private:
  void reset();
  void begin(int64_t health, int64_t maxHp, int sp, int serial);
  bool reachedCastle() const;
  float GetMoveValue() const;  // units to walk in this tick

  enum Pose { standing, firstStep, standingAgain, secondStep, hurt, poses };
  void setPicture(Node picture);
  void createMarks();
  void setPose(int next);
  void animate();                        // chooses the walking frame by distance; flinches after a hit
  void updateDrawOrder(Vec2 direction);  // monsters lower on the screen are drawn in front

  const Buff* find(BattleManager::bufftype type) const;  // null: it has none
  Buff* find(BattleManager::bufftype type);
  void append(Buff buff, std::string_view icon);
  void clearDebuffs();
  void tintPoisoned(bool on);
  void applyTick(const Buff& buff);
  Routine showWhile(Node mark, float Monster::* left);

  bool nextSkill();  // false: all are used up
  void aimLaser();
  Node targetTile(int column) const;
  Routine skillcasting(float time);
  float ActiveSkill();  // uses the skill; returns its duration in seconds
  void petrify(int milliseconds);
  void dash();
  void drawSword();
  void heal();
  void purify();
  bool quake(bool stuns);  // stuns the dice, or changes their kinds; false: there was none to stun
  Routine slash();
  Routine Skill_Lazer();
  Routine Skill_SpawnMonster();
  Routine Skill_MeteoStrike();

  int speedFactor_ = 1;  // 0 while a boss casts, more during a dash
  int laserRow_ = -1;    // row of tiles that the laser will hit
  Node skillFx_;         // shown until the cast or the skill ends
  Ref<TweenAlpha> fade_;
  Ref<Sprite> sprite_;
  std::array<std::string, poses> poseSprites_;  // names of its sprites, by pose
  int pose_ = standing;
  int64_t lastFlinch_ = 0;
  int64_t gaugeLayer_ = -1;  // the layer of HP that is shown in front
  int burstSize_ = 0;        // damage numbers in the current burst of hits
  int64_t lastNumberTime_ = 0;
  Node stunMark_, silenceMark_;
  Ref<Sprite> flash_;
  bool isSpiritFlying_ = false, poisoned_ = false;
};

void hitTarget(Node target, const Hit& hit);  // no target: does nothing
