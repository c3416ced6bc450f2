// The frame that all battles share: two boards, what the player reads of them, the buttons, and the steps that begin and
// end a wave. A mode says where it differs.
#pragma once
#include "battle/board/character.h"
#include "wire/account.h"

struct BoardProfile;

class BattleFrame : public BattleMode {
 public:
  Ref<player> my_player_me, my_player_you;  // under "Player" and "Enemmy" of the battle screen
  float WaveTime = 0;                       // seconds left of the wave
  float WaveProcesstime = 0;                // seconds of waves fought
  bool bosstimecheck = false;               // the wave's clock runs
  bool isAuto = false;
  bool StartPowUpNoUse = true;  // the player has not summoned yet
  bool needBossSelect = true;   // co-op: the next ordinary stage names the boss that comes
  int playType = 0;             // total war: 1 with a random deck
  bool Rotate = false;          // the boards have changed places

  virtual void init(Node screen) = 0;
  virtual bool isReady() const = 0;                 // both sides are there: the curtain may rise
  virtual bool comesBack() const { return false; }  // the player, into a battle that has begun
  virtual void begin() = 0;
  virtual void abandon();  // without a result: the lobby opens

  Ref<Side> side(bool isme) const override { return isme ? my_player_me : my_player_you; }

  bool monstersLeft(bool isme) const;  // also those that are still coming
  bool monstersLeft() const { return monstersLeft(true) || monstersLeft(false); }

  static void reportEnd();  // there is no battle to come back to, and friends see it

  static int keysFor(int stages);  // of co-op, as far as the game knows

  // battle_frame_view.cpp
  virtual void turnBoards(bool turned);
  bool below(bool isme) const override { return isme != Rotate; }

  // battle_frame_hud.cpp
  void updateDeckDiceinfo() override;
  void UpdateDeckDicePowerUpState() override;
  void updateUserInfo();
  void updateCastleInfo();
  virtual int powerUpCost(int level) const;
  virtual bool isPossiblePowerUp(bool isme, int slot) const;

  // battle_frame_buttons.cpp
  bool onbutton(bool isme, Button button, int value, bool isDrag, bool isCheckOver) override;
  void tap(bool isme, Button button, int value);  // by the player; what can't be done is answered as well
  void switchAuto();
  void applyPowerUp(player& owner, int slot, int level);  // paid for: the deck's die and its like on the board
  int GetEmptyTileCharacterCount(bool isme) const;
  int GetEmptyRuneTileIndex(bool isme, bool bReverse) const;  // a free tile with a rune, or without one; -1: none

  void reportKills();  // and the damage done since the last report: quests count them

  // battle_frame_setup.cpp
  virtual bool awaitsOpponent() const { return false; }
  void receiveOpponent(std::string_view profile);  // the other player as the server describes them

 protected:
  // Set-up, in this order
  void open(Node screen, BattleManager::battletype type);
  void readProfile();                                           // what the account brings: runes, masteries, names
  void takeProfile(player& side, const BoardProfile& profile);  // and the deck
  void bindButtons();
  void seed();  // all chance of the battle
  virtual void opponentReady() {}
  using Quest = wire::DailyQuestIndex_;
  void reportStart(std::initializer_list<Quest> quests);  // what this battle counts for

  // Buttons: true when it took place
  virtual bool allows(bool /*isme*/, Button) const { return true; }
  bool listens(bool isme, Button button) const;  // no button does anything before the runes lie
  virtual int chooseTile(player& owner) { return owner.get_empty_tileindex(false); }
  int chooseTileByRunes(player& owner) const;                               // free runes are found more often than by chance
  virtual void placeSummon(const player&, int& /*tile*/, int& /*slot*/) {}  // a lesson chooses instead of chance
  virtual bool summon(player& owner);
  virtual bool powerUp(player& owner, int slot);
  void payForPowerUp(player& owner, int slot);
  virtual bool fireSkill(player& owner, int slot);
  void showSlots(bool isme);
  virtual void leave() = 0;  // the button of the result: back to the lobby
  void dragSkill(int slot);  // a charged skill follows the finger and fires above the board
  void endDrag(int slot);

  // Waves
  void showSummonMarks(bool isme, const char* button);
  void beginWave();  // dice are free again, and their meters start afresh
  void layRunes();
  Routine warnOfRage();
  Routine prepareWave();                         // of a duel: until its first monster may come
  bool advanceWave(float end);                   // monsters come; false: its time is over
  void hint(bool fights);                        // for who does not know what to do
  void tellWhoWaits(bool bossTime);              // in a duel: the other one still fights
  void announce(int firstBoss, int secondBoss);  // 0: only one comes
  void announceBosses();                         // in rage mode chance adds a second one
  void sendSpirits();                            // the field's monsters become the boss's strength
  void reportDamage(std::string_view title);     // diagnostics: the largest hits

  // Stages of co-op
  void showKeys(int stages) const;
  static bool isBossStage(int stage);
  static bool beginsRage(int stage);
  float prepareStage();              // the seconds until its monsters may come
  Routine nameStage(float seconds);  // from now on
  void beginStage();                 // an ordinary one, which may name the next boss
  void callBoss();
  bool stageOver(bool boss) const;    // both boards have had their share, and nobody is left
  std::string largestHits(int wave);  // diagnostics, counted anew from now on

  void endBattle();  // whatever the mode started ends here
  Node screen() const { return BattleManager::instance->battleObj; }

 private:
  Node finger_;
};

namespace GameManager {
void SetBallanceAIPlayer(player& computer);                             // as strong as suits the player's grade and luck
void SetPlayerMasteryBuff(std::string_view masteryData, player& side);  // adds to it
}  // namespace GameManager
