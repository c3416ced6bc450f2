// State that a whole battle shares: its clock, seeded random streams, lives and effects. Every battle has a new instance.
// The mode sets it up, and endField() releases it.
#pragma once
#include "battle/base/mode.h"
#include "battle/base/side.h"
#include "engine/random.h"
#include "engine/single.h"
#include "engine/state.h"

// The 74 seeded random streams. Both machines of a live battle must draw from them in the same order; otherwise their
// simulations diverge.
// clang-format off
enum class eRandomSeed {
  myDice1, myDice2, myDice3, myDice4, myDice5, myDice6, myDice7, myDice8, myDice9, myDice10, myDice11,
  myDice12, myDice13, myDice14, myDice15, myMissileCritical1, myMissileCritical2, myMissileCritical3,
  myMissileCritical4, myMissileCritical5, myMissileCritical6, myMissileCritical7, myMissileCritical8,
  myMissileCritical9, myMissileCritical10, myMissileCritical11, myMissileCritical12, myMissileCritical13,
  myMissileCritical14, myMissileCritical15, randomTargetObj, criticalRate, RuneSpawnPosition,
  SummonPosition, pvpBossHp, bossSelect, enemyDice1, enemyDice2, enemyDice3, enemyDice4, enemyDice5,
  enemyDice6, enemyDice7, enemyDice8, enemyDice9, enemyDice10, enemyDice11, enemyDice12, enemyDice13,
  enemyDice14, enemyDice15, enemyMissileCritical1, enemyMissileCritical2, enemyMissileCritical3,
  enemyMissileCritical4, enemyMissileCritical5, enemyMissileCritical6, enemyMissileCritical7,
  enemyMissileCritical8, enemyMissileCritical9, enemyMissileCritical10, enemyMissileCritical11,
  enemyMissileCritical12, enemyMissileCritical13, enemyMissileCritical14, enemyMissileCritical15,
  randomTargetObjEnemy, criticalRateEnemy, RuneSpawnPositionEnemy, SummonPositionEnemy, pvpBossHpEnemy,
  bossSelectEnemy, globalSeed, SpecialSkill, max,
};
// clang-format on

class BattleManager : public Single<BattleManager> {
 public:
  static constexpr Order order = Order::managers;

  enum class battletype { none, single, pvp, coop, randomtotalwar, Idle, coop_ai, punitiveWar, max };

  // clang-format off
  enum class bufftype {
    poison = 1, ice, gasmaker, Lock, Weaken, Awake_Narserd_Weaken, Vamp, growth, worldIce, superArchon,
    windsprit, liz, makesp,
  };
  // clang-format on

  enum class monster_type_ { normal = 1, boss };

  enum class RuneImage { Red = 1, Blue, Yellow };

  // A timed effect on a die or a monster. All times are milliseconds of BattleManager::now().
  struct Buff {
    bufftype id{};
    Color damagecolor;
    int level = 0, value1 = 0;
    int tick = 0;          // pause between two effects of the buff; 0: it has no repeated effect
    int64_t lasttick = 0;  // time of the last effect; before the first one: when the buff was added
    int stackCount = 0;
    int duration = 0;  // counted from lasttick; 0: endless
    Node AttachFx;
    bool isRemain = false, isme = false;
  };

  // A message from the battle server that takes effect at a given time of the battle.
  struct DelayPacket {
    float actiontime = 0;
    std::string packet;
  };

  Node battleObj;  // the battle screen
  battletype battle_type = battletype::none;
  bool isPause = false;
  bool isSoloPlaying = false;                  // the other live player has left; this machine plays on alone
  static inline PerLogin<bool> isFriendMatch;  // the current battle, or the next one, is against a friend
  float TotalTime = 0;                         // seconds since the battle began
  float WaveTime = 0;                       // live battles: seconds in the current stage; the server compares both machines
  bool isFirstBoss = false;                 // duels: the bosses of the first wave use no skills
  int nextBosskind = 0, nextBosskind2 = 0;  // a Monster::boss_kind; the second one only comes in rage mode
  int initwaveCount = 0;                    // live battles: number of stages so far
  int WaveRedCount = 10;                    // the next of the countdown's last ten seconds, which flash
  // When WaveTime, and the monsters' HP, were last sent to the server.
  int64_t WaveCheckTime1 = 0, WaveCheckTime2 = 0;
  // pingCount: unanswered pings of this machine; 2 or more are a bad connection. enemyServerPing: seconds since the server
  // last heard from the other player; 4 or more are a bad connection.
  int pingCount = 0, enemyServerPing = 0;
  std::vector<DelayPacket> packetlist;
  void replay(float until);            // handles the queued messages that are due before that time
  std::vector<int> makeStarQuest;      // star counts: each new die with one of them counts for a quest
  Node SpecialSkillDragOnChaseObject;  // follows the finger
  int64_t MaxDamage = 0;               // diagnostics: the largest hit
  int OverDamageCount = 0;             // diagnostics: hits above the limit in the tables

  static int64_t now();   // milliseconds, for all rules: steady time, but the battle's own time in live battles
  bool isOnHold() const;  // paused, or waiting for the player in a lesson
  bool isLive() const;    // actions are sent to the server and take effect when it echoes them
  bool isDuel() const { return battle_type == battletype::single || battle_type == battletype::pvp; }
  bool isCoop() const { return battle_type == battletype::coop || battle_type == battletype::coop_ai; }
  Ref<Side> side(bool isme) const;  // none between battles
  Node getcombattileobj(bool isme, int index) const;

  // battle_manager_streams.cpp
  static std::string newSeed();  // 74 numbers
  void settingseed(std::string_view seed, std::string_view mySeedNum);
  static int streamOf(bool isme, int tile) { return int(isme ? eRandomSeed::myDice1 : eRandomSeed::enemyDice1) + tile; }
  void reseed(int slot, int seed);                  // restarts a stream: both machines draw the same numbers from then on
  int getrandomnumber(int slot, int min, int max);  // in [min, max)
  int getrandomnumber(eRandomSeed slot, int min, int max) { return getrandomnumber(int(slot), min, max); }
  int getrandomnumber_bydeck(int slot);                                   // 0 to 4; not added to the draw counts
  std::vector<int> GetRandomInt(int slot, int length, int min, int max);  // all different
  const std::vector<int>& randCountList() const { return counts_; }
  std::deque<std::string> log_Packet;  // the latest random draws, for developers
  std::string mySeedNumber = "1";

  // battle_manager_effects.cpp
  bool isTopPosition(bool isme, Vec2 position) const;          // true on the horizontal leg of the path
  Vec2 GetLandTargetLocalPosition(bool isme, int randomseed);  // a random place on the path, drawn from that stream
  void addfx_field(bool isme, std::string_view fx);            // on that side's field
  Node addfx_battle(Vec2 world, std::string_view fx);
  Node addfx_notgrid(Node target, std::string_view fx, int max);  // where the target is now
  Node addfx_grid(Node target, std::string_view fx);              // moves with the target
  Node addLabelprefabs(Vec2 world, std::string_view text, Color color, bool overConsole = false);

  // battle_manager_lives.cpp
  void HeartBreak(int damage, int castle, bool isme);  // takes lives from that side
  void streamHeart(bool isme);                         // shows the lives from a snapshot
  void shakeField();                                   // when a skill strikes; ignored while the field is already shaking

  // battle_manager_sync.cpp: synchronises the battle clocks of both machines
  void Sync(bool isBoss);  // reports the time in the stage to the server
  void SetTImeSync(std::string_view seconds);
  void SetTImeSync_speed(std::string_view seconds);
  void noticeEnemyspeed(std::string_view seconds);
  void ResetSpeed();
  void InitWaveData();

  // battle_manager_pause.cpp
  void AutoPause(float seconds, std::string_view textKey);
  void pause(std::string_view textKey = "");  // pauses until resume(); the text tells the player why
  void resume();

  bool isRuneSpawnComplete = false;  // all field runes are on the boards; summoning is blocked until then
  int SpawnFieldRunesCallCount = 0;  // number of boards that have their field runes

  // battle_manager_display.cpp
  void SetIndicator(bool on, std::string_view textKey);
  void WarningSpawnTimer(float remaining);
  void WarningSpawnTimerOff();
  void SetDiceIcon(Node sprite, int diceIndex, int skinIndex) const;
  static int GetDiceVoice(int diceId);
  void PlayBossSound();

  void release();  // stops its routines, drops queued messages and ends a pause; endField() ends the rest
  void update() override;
  void onBackground(bool away) override;

 private:
  std::vector<Random> streams_;
  std::vector<int> counts_;
  void logDraw(int slot, int value);
  void setPaused(bool on, std::string_view textKey = "");
  void updatePause();
  int pauseTicksLeft_ = 0;
  float messageDelay_ = 0;             // how many seconds too late the current message is handled
  RoutineRef catchUp_, enemyCatchUp_;  // run while this machine, or the other one, is catching up

  Routine MakeSpeed(float seconds);
  Routine EnemyMultiSpeed(float seconds);
  void showConnections();
  float myRedTime_ = 0, enemyRedTime_ = 0;  // when each side's connection lamp last turned red
};

// Rune names. A die on a rune tile marks its hits with the name of that rune.
constexpr std::string_view redRune = "RuneFire", blueRune = "RuneWind", yellowRune = "RuneLight";
bool isRune(std::string_view spriteName);
struct RuneLook {  // effects on its tile: one on the ground, and a badge beside the die there
  BattleManager::RuneImage colour;
  const char *floor, *equip;
  std::string_view sprite;
  static constexpr Vec2 badge{-35, 35};
};
constexpr std::array runeLooks{
    RuneLook{BattleManager::RuneImage::Red, "RuneRed_floor", "RuneRed_equipFX", redRune},
    RuneLook{BattleManager::RuneImage::Blue, "RuneBlue_floor", "RuneBlue_equipFX", blueRune},
    RuneLook{BattleManager::RuneImage::Yellow, "RuneYellow_floor", "RuneYellow_equipFX", yellowRune}};
constexpr const RuneLook& lookOf(BattleManager::RuneImage colour) { return runeLooks.at(size_t(colour) - 1); }

// Converts a distance from the tables to world units.
constexpr float TransformDistance(float data) { return data * 0.02f; }
// The two machines of a live battle draw a board at different places, so they round differently. With this tolerance both
// include what lies exactly on the edge, which happens often on a grid.
constexpr float distanceTolerance = 1e-4f;
inline bool isWithin(Vec2 a, Vec2 b, float radius) { return distance(a, b) <= radius + distanceTolerance; }
// True once a projectile has reached or passed its target.
inline bool Vec3DistanceOverCheck(Vec2 start, Vec2 now, Vec2 target) {
  return distance(start, now) >= distance(start, target) - distanceTolerance;
}
