// A monster on its path, or a boss with its skills. Pooled: spawning fills it anew.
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
    std::array<int, 3> maxCount{};                          // of each skill; 0: no limit
  };

  // What it is. A punitive-war stage and the table's rows fill the same.
  struct Kind {
    int id = 1;  // 1 to 3 normal, 4 to 8 bosses
    BattleManager::monster_type_ type = BattleManager::monster_type_::normal;
    int speed = 0;   // 0.1 units a second
    int iHPBar = 1;  // style of its gauge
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

  // Its life
  bool isme = false, isme_coop = false;  // its side; co-op: on the shared lane it is a target for both
  bool isfield = false, isBonus = false;
  int indexid = 0;  // serial, alike on both machines: the key of every message about it
  int64_t hp = 0, hp_max = 0;
  int rewardsp = 0, damage = 1;       // SP for the killer; lives it takes
  static constexpr int spirit = 100;  // fallen before a boss comes, to whom it flies
  int movetype = 0;                   // leg of the path; 0: none; or spirit
  float totalwork = 0;                // units walked
  int fieldobjslow = 0;               // by ground objects in this tick, basis points
  std::vector<BattleManager::Buff> buff_list;
  float BangBangTime = 0, StunTime = 0, SilenceTime = 0;
  bool isOnceBang = false, isOnceStun = false, isOnceSilence = false, TeleportCheck = false;

  // A boss
  int SkillCount = 0;
  int64_t skillticktime = 0;
  bool isCastleAttack = false;
  int SummonMonsterIndex = -1;

  Node OnPrefabObject, BuffFx_ice, DeathSpiritEffect;  // its picture; effects upon it
  int iSpriteWidth = 0, iSpriteHeight = 0;

  // monster.cpp: spawning and removal
  void SpawnMonster(bool isme, int id, int64_t hp, int rewardSp, int indexid, int64_t maxHp);
  void SpawnMonster(const Kind& kind, int64_t hp);  // punitive war
  void DestroyMonster(bool isForced);

  // monster_walk.cpp
  void move();
  void goOn(int leg, Vec2 place, float walked);  // from somewhere on its path
  Vec2 headed() const;                           // the way that it goes, rounding corners
  void OnEndPoint();
  void Teleport();  // back to the start, once in its life
  void ComeBackSpawnPosition();
  Routine SpiritMove();

  // monster_debuffs.cpp
  using Buff = BattleManager::Buff;
  void addbuff(const Buff& buff, std::string_view icon = "None");  // unless it has one of the kind
  void addbuffsum(const Buff& buff, std::string_view icon = "None");
  void addbuff_betterValue(const Buff& buff);
  void chill(int value, Color color);  // slower with each time, and more ice to be seen
  int getbuffvalue(BattleManager::bufftype id) const;
  int getbuffstackCount(BattleManager::bufftype id) const;
  bool existbuff(BattleManager::bufftype id) const;
  void debuff_update();
  void Stun(float seconds, bool isOnce);
  void Silence(float seconds, bool isOnce);
  void BangBang(float seconds, bool isOnce);
  void Damaged(const Hit& hit);  // and falls, when nothing is left of it

  // monster_display.cpp
  void PrefabOnOff(int id, bool on);
  void PrefabOnOff_Spreader(int stargrade, bool on);
  void SetHPBar();
  void fall();  // topples where it stands, and is gone in smoke
  void DamagedFontDraw(const Hit& hit);

  // monster_boss.cpp
  void Skill_Update();
  void enterPath();  // a boss that has come
  Routine BossCastleAttack();

  std::string stream() const;  // modes_live/snapshot_field.cpp
  std::string stream_Hp() const;

  bool lives() const override { return isfield; }
  void awake() override;
  void update() override;

 private:
  void reset();
  void begin(int64_t health, int64_t maxHp, int sp, int serial);
  bool reachedCastle() const;
  float GetMoveValue() const;  // units of this tick

  enum Pose { standing, firstStep, standingAgain, secondStep, hurt, poses };
  void wear(Node picture);
  void fitMarks();
  void pose(int next);
  void animate();         // steps as far as it has come; flinches when hit
  void lineUp(Vec2 way);  // who is lower on the screen stands in front

  const Buff* find(BattleManager::bufftype type) const;  // null: it has none
  Buff* find(BattleManager::bufftype type);
  void append(Buff buff, std::string_view icon);
  void clearDebuffs();
  void tintPoisoned(bool on);
  void tickOf(const Buff& buff);
  Routine showWhile(Node mark, float Monster::* left);

  bool nextSkill();  // false: all are used up
  void aimLaser();
  Node aimedAt(int column) const;
  Routine skillcasting(float time);
  float ActiveSkill();  // the seconds that it takes
  void petrify(int milliseconds);
  void dash();
  void drawSword();
  void heal();
  void purify();
  bool quake(bool stuns);  // else it changes the dice; false: there are none
  Routine slash();
  Routine Skill_Lazer();
  Routine Skill_SpawnMonster();
  Routine Skill_MeteoStrike();

  int pace_ = 1;       // times its speed: a boss stands still while it casts, and dashes
  int laserRow_ = -1;  // of tiles
  Node skillFx_;       // shown until its cast, or its act, ends
  Ref<TweenAlpha> fade_;
  Ref<Sprite> picture_;
  std::array<std::string, poses> sprites_;  // of its picture, by pose
  int pose_ = standing;
  int64_t flinched_ = 0;
  int64_t gaugeLayer_ = -1;  // that is drawn in front
  int numbers_ = 0;          // of the hail that it is in
  int64_t numbered_ = 0;
  Node stunMark_, silenceMark_;
  Ref<Sprite> flash_;
  bool spiritFlies_ = false, poisoned_ = false;
};

void hitTarget(Node target, const Hit& hit);  // none: nothing happens
