// One side of a battle: its deck of five, its board of 15 tiles, its SP, lives and bonuses.
#pragma once
#include "battle/base/battle_manager.h"
#include "battle/base/kinds.h"
#include "wire/set_up.h"

class Character;

// The 15 tiles: tile = column * 3 + row, with 5 columns of 3. Dice check their neighbours in the order of neighbours().
namespace board {
constexpr int tiles = 15;
struct Neighbour {
  int tile;
  const char* arrow;  // child of the arrow effect that points to that tile
};
std::vector<Neighbour> neighbours(int tile, int count, bool isme);  // count 4 or 8
}  // namespace board

using wire::DiceSkin;

struct DieSpec {
  int kind = 0, diceClass = 1, powUpLevel = 1, stargrade = 1;
  DiceSkin skin;
};

class player : public Side {
 public:
  static constexpr Order order = Order::boards;
  enum class AIType { none, First, SoloUtil, MainDealer, max };

  struct TileRuneInfo {
    bool isField = false;                 // the tile has a rune
    int type = 0, level = 0, curExp = 0;  // type: a RuneImage
  };
  struct DPSData {                     // damage per second of a tile, over windows of 3 seconds
    int iCharacter_Dps = 0, iDps = 0;  // of shots fired, of hits landed
    int iCharacter_CheckAttackCount = 0, iCheckAttackCount = 0;
    int64_t iCharacter_StackDmg = 0, iStackDmg = 0, iCharacter_WaveTotalStackDamage = 0, iWaveTotalStackDamage = 0;
    float fDpsCheckTime = 3;
    void Init() { *this = {}; }
    void FireCount(int64_t damage);
    void HitCount(int64_t damage);
    void TimeCheck_Update();
  };
  struct RuneBonus {  // of one colour, in hundredths of a percent; SpecialSkillper in percent
    int AtkBonus = 0, CriDmgBonus = 0, AtkSpdBonus = 0;  // CriDmgBonus raises the critical chance, not the damage
    float SpecialSkillper = 0;
  };

  int sp_button = 10, sp_mysp = 100;
  int serverSP = 100;  // live battles: SP as the server knows it, the same on both machines
  std::array<Ref<Character>, 5> deck_character;
  std::array<Ref<Character>, board::tiles> tile_character;
  std::array<bool, board::tiles> TileIndexSendTCP{};  // a summon there is waiting for the server's answer
  std::array<TileRuneInfo, board::tiles> TileRuneInfoArray;
  std::array<DPSData, board::tiles> dpsData;

  std::array<int, 5> specialSkill_StackCount{};
  std::array<bool, 5> isSpecialSkill_FireReady{};
  bool hasFreeSkill = false;                // the next skill costs no charge
  std::array<float, 5> skillSecondsLeft{};  // seconds left of each slot's timed skill
  bool isAwakeNarserdActiveSkillOn = false;
  int Kenji_ComboCount = 0, Siro_ComboCount = 0;
  int64_t normalDamage = 0, criDamage = 0, runeDamage = 0;
  int spawnCount = 0, CombineCount = 0, PowerUpCount = 0;
  bool isFirstSummon = true, OncePowUp_Auto = false;  // OncePowUp_Auto: has powered up, so auto-play no longer does

  std::array<int, 4> MasteryData_Normal{};                  // MasteryNormalType_
  std::array<std::array<int, 4>, 8> MasteryData_Special{};  // MasterySpecialType_
  std::array<int, 8> SkinStatValue{};                       // SkinDiceBuffType
  RuneBonus RedRune, YellowRune, BlueRune;
  std::map<int, int> castleBuffDict;  // sums of bonuses, by wave * 10 + type of bonus

  std::string userid, nickname, Debuggingnickname, trophy, winRate = "0", castle_LV = "0";
  std::string totalCriticalDamage = "0", combatPower;
  int grade = 0;
  int iAI_Level = 1;                 // of a computer player; 2: it plans, 1: it acts at random
  float fAI_PaneltyTotalDamage = 0;  // share of its damage that a computer player loses
  float fAI_DelayTick = 1.5f, fAI_DelayTime = 0, fAuto_DelayTime = 0, UserAIDelayTime = 0, fEarnSpOverTime = 0;

  void init(bool isME);
  void initcastleBuff();  // castles strengthen dice only in duels
  float getCastleBuff(int bufftype, int wave) const;
  int castleAttackBonus(int dice) const;     // attack bonus for dice of the castle's own tribe, in hundredths of a percent
  void GainSP(int addValue, bool isAbsorb);  // on this machine only
  void InitStartSP();
  int get_empty_tileindex(bool isSummonerPosition);  // -1: none
  int GetFirstSummonStargrade();
  void FreeSpecialSkillCheck();   // some masteries make the first skills free
  void setFreeSkills(int count);  // sets how many are left
  int freeSkills() const;
  void DeckCharacterRefresh();
  void Kenji_ComboCountUp(int iTileindex);
  void Siro_ComboCountUp(int iTileindex);
  void AddDamageMeterInfo(const Hit& hit);
  void resetTileCharacter();
  std::string stream() const;                // modes_live/snapshot_boards.cpp
  std::vector<Ref<Character>> dice() const;  // on the board, in the order of tiles
  int deckSlotOf(int kind) const;            // -1: not in the deck
  // Creates a die on a tile, from the template "Dice/Dice".
  Ref<Character> place(int tile, const DieSpec& spec, bool isSound, bool restored = false);
  Ref<Character> placeFromDeck(int tile, int slot, int stargrade);
  Ref<Character> summonOnto(int tile, int slot);  // the first one may have more stars

  // player_runes.cpp
  bool layRune(int tile);  // shows the tile's rune; false: that rune gives no bonus
  bool showsRune(int tile) const;
  void GainTileRuneExp(int tile, int exp);
  Routine CopySpawnRune(int sourceTile);
  void CheckBigRuneBuffList(const wire::RuneBuffs& buffs);
  RuneBonus& runeOf(BattleManager::RuneImage colour);
  float specialSkillPercent() const {  // of all runes together
    return RedRune.SpecialSkillper + BlueRune.SpecialSkillper + YellowRune.SpecialSkillper;
  }

  // player_ai.cpp
  void Battle_single_AIPlayer_Update();
  void Battle_Coop_AIPlayer_Update();
  void Battle_Auto();
  void UserAIProcess();

  static DiceSkin skinOf(int inventoryKey);                               // the skin that a die of the account wears
  void setDeck(int slot, int kind, int diceClass, const DiceSkin& skin);  // creates the deck die of a slot
  void update() override;

  // player_field.cpp
  void earnSP(int value, bool isAbsorb = false) override;  // also reports it to the battle server
  void recordHit(const Hit& hit, Vec2 place, bool killed) override;
  void layGas(Vec2 place, const Hit& hit, int tick, int milliseconds) override;
  bool petrify(int milliseconds) override;
  bool stunDice() override;
  void changeDice() override;
  void removeStar(int tile, std::string_view fx) override;
  Node pickFreeDie() override;
  void killDie(Node die) override;
  void clearPath() override;

 private:
  void initDeck();
  void setBattleLoadPoint();
  void reportSP(int value) const;
  void showCount(const char* name, bool (*family)(dicekind), int value);
};

Ref<player> GetPlayerbyBattle(bool isme);  // none between battles
Routine SpawnFieldRunes(bool isme);        // player_runes.cpp: three on each board
void endField();                           // stops the battle's dice, and removes projectiles and monsters
