// A die on the board, or one of the five in a deck. Deck dice store the class, power-up and skin of their kind.
#pragma once
#include "battle/board/player.h"
#include "engine/touch.h"

class Character : public Component {
 public:
  static constexpr Order order = Order::dice;

  enum class DiceValueType { damage, skill1, skill2, skill3, skill4 };

  enum class BuffObjectType_ { speedup, crirate, makesp, death, higherDeath, postionGreenbuff, postionPurplebuff, max };

  struct CrowdControl {
    int64_t EndTime = 0;
    bool OnceCheck = false;                  // it is stunned or petrified
    bool isAttack = true, isControl = true;  // it may attack; it may be dragged
    std::string fx;
    Node fxobj;
  };

  int id = 0;  // its kind
  int diceClass = 1, powUplevel = 1, stargrade = 1, grade = 0;
  int tileindex = 0, seedtileindex = 0;  // its tile or deck slot; its random stream
  bool isme = false, isfield = true;
  bool isStreamInstance = false;  // restored from a snapshot: skips the usual start
  DiceSkin skin;
  int transformState = 1;
  CrowdControl CCState;
  std::vector<BattleManager::Buff> buff_list;

  // Set if this machine knows the die's kind, or its number of stars, only from the other player's snapshot.
  enum class Unverified { nothing, kind, stars } unverified{};

  // While the player holds it (character_merge.cpp)
  bool isOnDrag = false;
  Node CombineTargetDice;
  RoutineRef tooltip;

  // The field rune of its tile
  std::string rune_SpriteName = "None";
  int rune_attackBonus = 0, rune_criticalBonus = 0, rune_AttackSpeedBonus = 0;

  // Bonuses from other dice, mostly from its neighbours
  int buff_attackdamage = 0, buff_attackspeed = 0, buff_criticalrate = 0, buff_death = 0;
  int buff_DoubleAttackRate = 0, buff_siroAtk = 0, buff_siroAtkSpd = 0, buff_siroCriRate = 0;
  std::vector<int> tunguriLinklist;
  int BuffCheckBayCount = 4;  // how many neighbours count: 4, or 8 during a special skill

  // Its attack (character_attack.cpp). Times are in milliseconds of BattleManager::now().
  int64_t missiletiime = 0, missiletiime_sub = 0;  // when the main and the second attack were last due
  int attackspeed = 0, iLeakAttackCount = 0;       // time between two attacks; extra shots for missed attacks
  int crirate = 0;                                 // critical chance without bonuses, in hundredths of a percent
  int lastattackcount = 0, TotalAttackCount = 0;   // shots at the same monster in a row, and all shots
  int LastTartgetIndexID = -1;
  bool isDoubleAttackState = false;
  float fFlameMaxRangeDuration = 0;
  Node targetObject, LastAttackObj;

  // Damage for the damage meter, stored on the deck die. Messages between players use this order.
  enum DamageSource { normalHits, criticalHits, redRunes, blueRunes, yellowRunes, damageSources };
  std::array<int64_t, damageSources> totalDamage{};

  // Its permanent effects. Some rules check whether one is shown.
  std::array<Node, size_t(BuffObjectType_::max)> BuffObj;
  Node GreenPostionBuffFx, PurplePostionBuffFx, SuperArchonFx, SuperBalrogFx, LazerFx, LazerExpFx, TungguriFx;
  Node SiroRuneBuffFx, HellaFx, ReteFx;
  std::vector<Node> ChainObjlist, HigherChainObjlist;

  dicekind kind() const { return dicekind(id); }
  Ref<player> side() const { return GetPlayerbyBattle(isme); }
  // True while the number of dice of its kind on the board makes them stronger.
  bool isSuper() const { return SuperArchonFx.shown() || SuperBalrogFx.shown(); }

  // character_setup.cpp
  virtual void SetCharacterData(bool isme, int tileIndex, const DieSpec& spec, bool isSound, bool reconnection);
  void begin();  // starts it on its tile
  void PassiveInit();
  virtual void CharacterReset();
  void RefreshPowerUpLevel(int value);
  void UpdateSkinDiceData();
  void transformState_Update();
  void PlayTweenEffect(int group);
  void StopTweenEffect(int group);
  void PrivateObjectReposition();
  void teardown();  // destroys the effects that lie outside its object

  // character_values.cpp
  int GetValue(DiceValueType type) const;      // with class, power-up and stars
  int classValue(DiceValueType type) const;    // by class alone
  int poweredValue(DiceValueType type) const;  // with class and power-up
  int getattackspeed() const;                  // ms between two attacks; 0: never
  virtual int64_t getdamage(Node target, int64_t basedamage, bool isCri);
  float CalculrateCriticalDamage(float damage) const;
  int64_t GetStackDamage(Ref<Monster> monster);  // extra damage for `lastattackcount` shots at the same monster
  int skinDamage() const;                        // added to the damage of each shot
  int damageBonus() const;                       // sum of all damage bonuses, in hundredths of a percent
  int subInterval() const;  // ms between two uses of its second attack (fields, light swords); 0: it has none

  // character_abilities.cpp
  virtual void actionbuffcheck4bay(int tile);          // updates the die on that tile and its neighbours
  virtual void actionbuffCheck(bool isNewSpawnSound);  // updates the bonuses that this die gets from its neighbours
  void checkTungguri();
  void checkGodsTears();
  virtual void checkarchon();
  virtual void checkBalrog();
  void siroBuffCheck();
  void CharacterTransCheck(int checkValue);  // chooses the die's form by this random value; -1: draws one

  // character_merge.cpp
  void OnPress(bool selected);
  void cancelDrag();  // ends a drag without merging
  Routine SmartCombineCheck();
  // Returns the nearest die to merge with: of kind `id`, or of all others if isContains is false. id -1: of any kind.
  // isSwitch: a yamamoto only merges with its own kind.
  Node FindNearCharacter(int id, bool isContains, bool isSwitch);
  bool isPossibleCombineCharacter(const Character& target) const;
  bool mergesWith(const Character& target) const;  // checks their kinds only
  bool isDueToGrow() const;                        // with some tolerance for network delay
  Routine MoveToTargetCombine();
  Routine ComeBackZeroPosition(float speed);
  void OnDropbyPressUp(Node drag);
  static constexpr int alone = -1, swaps = -2;  // in merge requests, instead of the other die's tile
  void mergeWith(Character& dragged);           // becomes a random die of its deck, one star higher
  // Completes a merge: changes this die, removes the other one and triggers their merge abilities, which draw from `stream`.
  // In live battles, `seed` comes from the server: it restarts the stream of a die that the merge summons.
  void completeMerge(int kind, int stars, Character& dragged, int stream, std::optional<int> seed = {});

  // character_change.cpp
  void CharacterChange(int changeid, int stargrade);  // stargrade -1: keeps its stars
  void SwitchCharacter(Character& target);
  void AddStargrade(int add, int checkValue);  // checkValue: for CharacterTransCheck()
  void DieCharacter(bool withSkill);
  void reportStars() const;  // tells the server, if a quest asks for that number of stars

  // character_shot.cpp
  struct Shot {
    int64_t damage = 0;
    bool isCri = false, isDeath = false;
    std::array<int, 4> skills{};
    int addCriDmg = 0;  // critical chance from the rune; only passed on in snapshots
    std::string_view rune = "None";
    int volleyIndex = 0;  // each shot starts at another place around the die
  };
  void fireMissile(Node target, const Shot& shot);

  // character_attack.cpp
  void ResetAttackSpeed();
  bool MissileAttackCheck();
  bool SubMissileAttackCheck();
  Node findtargetobj(int targetRule) const;

  // character_buffs.cpp
  void addbuff(BattleManager::bufftype id, int value, int tick, int duration, Color color);
  void buff_update();
  void Stun(int milliseconds);
  void stone(int milliseconds);
  void clearControl();
  std::string gettilestream() const;  // modes_live/snapshot_boards.cpp
  std::string getdeckstream() const;

  // player_runes.cpp
  void fieldRuneCheck();
  int criticalBonus() const;  // added to its usual critical chance, in hundredths of a percent
  std::string GetfieldRuneStat(float& attack, float& speed, float& critical, int& type) const;

  void awake() override;
  void ready() override;
  void update() override;
  void lateUpdate() override;
  void onBackground(bool away) override;
  void onDestroy() override;

 private:
  Color effectColor() const;
  void payOut(int sp, Color color = {0, 255, 255});  // gives SP to its side, and shows it
  void clearMergeTarget();
  void showGrowth(const BattleManager::Buff& buff, int64_t now);
  void grow();
  void changeForm(BattleManager::Buff& buff, int forms);
  void makeSP();
  void immobilise(std::string_view fx, int milliseconds);
  Routine showStoneTimer(int milliseconds);

  void makeEffects();
  void armChains(const std::vector<Node>& chains, int rateDamage, int period);
  std::vector<Ref<Character>> findDice(bool (*belongs)(dicekind)) const;  // dice of a family on its side's board
  void collectGolems(std::vector<int>& found);
  void linkGolems(const std::vector<int>& group);

  struct Auras {  // bonuses from its neighbours, for the effects that show them
    bool speed = false, critical = false, death = false, higherDeath = false;
    int potion = 0;  // 1 green, 2 purple
    std::string_view deathEffect;
  };
  void hideAuraArrows();
  void addAura(const Character& giver, bool orthogonal, Auras& auras);
  void showAuraArrow(const char* arrow, bool orthogonal);
  void showAuras(const Auras& auras, bool isNewSpawnSound);

  int64_t countShotAt(Ref<Monster> monster);  // returns the extra damage for earlier shots at the same monster
  float damageFactor(Ref<Monster> monster) const;
  int64_t baseDamage(Node target, int64_t base) const;
  int castleAndSkinBonus() const;

  void fireMainShot();
  void fireExtraShots(Node target, bool isCri, std::array<int, 4> skills);
  void layOnPath(std::string_view name, int64_t damage, bool isCri, float duration, float speed, int tick, int rateDamage);
  void SubMissileFire();
  void FlameMaxRangeCheck();
  void LazerTargetOn();

  void performMerge(Character& dragged);
  static void requestMerge(int tile, int kind, int stars, int from);  // live: both boards change when the server answers
  int drawKind() const;                                               // draws the kind that a merge gives
  void mergeInto(int kind, Character& dragged);
  struct Merged {
    dicekind target, dragged;
    int freedTile, stars, stream;  // tile of the removed die; stars before the merge
    std::optional<int> seed;
  };
  void mergeAbility(const Merged& merged);
  void summonExtra(const Merged& merged);
  void Mastery_CombineAddSPCheck();
  void openCard(float delay);
  void closeCard();
  void shadeOthers(bool on);
  void pickUp();
  void release();  // flies to the die that lights up, or returns to its tile
  void refuseDrop();
  void returnToTile();
  void showRefusal();

  int64_t pausedSince_ = 0;
  bool hasCard_ = false;  // the open info card shows this die
};

void playDiceVoice(int kind);
void requireDie(int kind, int diceClass, int stars);  // throws if no such die can exist
