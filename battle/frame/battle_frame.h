// The common base of all battle screens: two boards, their figures, the buttons, and the start and end of waves. Each mode
// overrides what it does differently.
#pragma once
#include "battle/board/character.h"
#include "wire/account.h"

struct BoardProfile;

class BattleFrame : public BattleMode {
 public:
  Ref<player> my_player_me, my_player_you;  // under "Player" and "Enemmy" of the battle screen
  float WaveTime = 0;                       // seconds left of the wave
  float WaveProcesstime = 0;                // seconds spent in waves so far
  bool bosstimecheck = false;               // duels: the first wave has been prepared
  bool isAuto = false;
  bool StartPowUpNoUse = true;  // the player has not summoned yet
  bool needBossSelect = true;   // co-op: the next normal stage announces a boss
  int playType = 0;             // total war: 1 with a random deck
  bool Rotate = false;          // the boards have swapped places

  virtual void init(Node screen) = 0;
  virtual bool isReady() const = 0;                 // both sides are set up: the battle can be shown
  virtual bool isResumed() const { return false; }  // the player returns to a running battle
  virtual void begin() = 0;
  virtual void abandon();  // leaves without a result, to the lobby

  Ref<Side> side(bool isme) const override { return isme ? my_player_me : my_player_you; }

  bool hasMonstersLeft(bool isme) const;  // includes a boss that is still arriving
  bool hasMonstersLeft() const { return hasMonstersLeft(true) || hasMonstersLeft(false); }

  static void reportEnd();  // tells the server that no battle is left to return to, and friends that the player is free

  static int keysFor(int stages);  // keys that co-op pays, as far as the game can tell

  // battle_frame_view.cpp
  virtual void swapBoards(bool swapped);
  bool isAtBottom(bool isme) const override { return isme != Rotate; }

  // battle_frame_hud.cpp
  void updateDeckDiceinfo() override;
  void UpdateDeckDicePowerUpState() override;
  void updateUserInfo();
  void updateCastleInfo();
  virtual int powerUpCost(int level) const;
  virtual bool isPossiblePowerUp(bool isme, int slot) const;

  // battle_frame_buttons.cpp
  bool onbutton(bool isme, Button button, int value, bool isDrag, bool isCheckOver) override;
  void tap(bool isme, Button button, int value);  // a tap by the player; gives feedback even if nothing can be done
  void toggleAuto();
  // After the payment: raises the deck die and all dice of its kind on the board.
  void applyPowerUp(player& owner, int slot, int level);
  int GetEmptyTileCharacterCount(bool isme) const;
  int GetEmptyRuneTileIndex(bool isme, bool bReverse) const;  // a free tile with a rune, or (bReverse) without one; -1: none

  void reportKills();  // also the damage since the last report; quests count both

  // battle_frame_setup.cpp
  virtual bool awaitsOpponent() const { return false; }
  void receiveOpponent(std::string_view profile);  // the other player, as described by the server

 protected:
  // Set-up
  void open(Node screen, BattleManager::battletype type);
  void applyOwnBonuses();                                        // bonuses of the account: runes, masteries, names
  void applyProfile(player& side, const BoardProfile& profile);  // also sets the deck
  void bindButtons();
  void seed();  // seeds all random numbers of the battle
  virtual void onOpponentReady() {}
  using Quest = wire::DailyQuestIndex_;
  void reportStart(std::initializer_list<Quest> quests);  // reports the quests that this battle counts for

  // Buttons; they return true if the action was done
  virtual bool allows(bool /*isme*/, Button) const { return true; }
  bool isButtonEnabled(bool isme, Button button) const;  // false until the runes are on the boards
  virtual int chooseTile(player& owner) { return owner.get_empty_tileindex(false); }
  int chooseTileByRunes(player& owner) const;                                // finds free runes more often than by chance
  virtual void adjustSummon(const player&, int& /*tile*/, int& /*slot*/) {}  // a lesson may choose both
  virtual bool summon(player& owner);
  virtual bool powerUp(player& owner, int slot);
  void payForPowerUp(player& owner, int slot);
  virtual bool fireSkill(player& owner, int slot);
  void showSlots(bool isme);
  virtual void leave() = 0;  // the button of the result: returns to the lobby
  void dragSkill(int slot);  // a charged skill follows the finger, and fires when it reaches the field
  void endDrag(int slot);

  // Waves
  void updateSummonButton(bool isme, const char* button);
  void resetForWave();  // ends stuns, and resets the damage statistics
  void spawnRunes();
  Routine startRageMode();
  Routine prepareWave();                    // prepares a wave of a duel; ends when monsters may come
  bool advanceWave(float end);              // spawns monsters; false: the wave's time is over
  void helpIdlePlayer(bool isFighting);     // helps a player who doesn't summon: with a finger, then with auto-play
  void updateWaitingNotice(bool bossTime);  // duel: shows that the opponent is still fighting
  void showNextBosses(int firstBoss, int secondBoss);  // secondBoss 0: only one comes
  void announceBosses();                               // in rage mode, draws a second one
  void releaseSpirits();                               // the field's monsters become spirits that strengthen the bosses
  void reportDamage(std::string_view title);           // diagnostics: the largest hits

  // Stages of co-op
  void showKeys(int stages) const;
  static bool isBossStage(int stage);
  static bool isFirstRageStage(int stage);
  float prepareStage();                  // returns the seconds until its monsters come
  Routine showStageName(float seconds);  // after that many seconds
  void beginStage();                     // a normal stage, which may announce the next boss
  void spawnStageBoss();
  bool isStageCleared(bool boss) const;  // all its monsters have come, and none is left
  std::string largestHits(int wave);     // diagnostics; resets the counters

  void endBattle();  // ends everything that the mode has started
  Node screen() const { return BattleManager::instance->battleObj; }

 private:
  Node finger_;
};

namespace GameManager {
// Sets the strength of a computer opponent, by the player's grade and recent results.
void SetBallanceAIPlayer(player& computer);
void SetPlayerMasteryBuff(std::string_view masteryData, player& side);  // adds the bonuses to the side
}  // namespace GameManager
