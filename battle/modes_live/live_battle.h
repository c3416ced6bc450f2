// A battle with another player. Both machines simulate both boards. Each action is a request to the battle server, which
// lets both machines carry it out at the same battle time. The server also controls the stages.
#pragma once
#include "battle/frame/battle_frame.h"
#include "battle/modes_live/reconnect.h"
#include "net/messages.h"
#include "wire/battle_messages.h"
#include "wire/fight.h"

using wire::Fight;

class LiveBattle : public BattleFrame {
 public:
  using stage_type = wire::stage_type;
  stage_type stagetype = stage_type::none;
  std::string roomID;
  int roomType = 0;
  bool isTCPReceivePowerUpDataWaiting = false;  // the server hasn't answered a power-up or a special skill yet
  bool hasReported = false;                     // this machine has reported that it is done with the stage
  bool settingtimeflag = false;                 // the server was asked for the battle's time

  static LiveBattle* running();  // none in other modes
  static LiveBattle* running(int mode) { return running() && running()->mode() == mode ? running() : nullptr; }
  virtual int mode() const = 0;
  Ref<player> GetPlayer(std::string_view id) const;  // any other id means the other player

  void changestage(stage_type type, std::string_view userid = {});  // userid: the player who gives up
  void reportStageDone();
  void sendPendingReport();           // repeats that report, if it still holds
  void resumeStage(stage_type type);  // continues a stage that has already begun
  void abandon() override;
  void closeForReturn();  // the screen then opens again, with boards from the other player's snapshot

  // other_player.cpp: pauses and continues
  void onConnectionLost();  // pauses until the server says how to continue
  void resume();

  // live_battle_setup.cpp: the players' decks and bonuses, exchanged when their room opens
  static std::string ownSetUp(std::string_view roomData, std::string_view peer = {});
  void receiveSetUp(const GameManager::Message& message);
  virtual void onSetUpReceived(player& side) = 0;  // names, castles and decks are known

  bool isResumed() const override { return GameManager::isReturning; }
  bool isFighting() const { return stagetype == stage_type::normal || stagetype == stage_type::bosstime; }
  bool isReady() const override { return stagetype != stage_type::none && stagetype != stage_type::reconnect; }
  void begin() override;  // tells the server that this machine is ready to start, or to continue
  bool isLive() const override { return true; }
  bool areDiceStopped() const override { return isOver(); }
  bool isFieldStopped() const override { return isOver(); }
  bool isPossiblePowerUp(bool isme, int slot) const override;
  void update() override;
  void onBackground(bool away) override;

 protected:
  using Report = wire::Totalpacket_type_battle;

  void open(Node screen, BattleManager::battletype type, int monsterMode);  // both boards, without names and decks yet
  bool isOver() const;
  void reportKill(const Monster& monster, int lives);

  // Where the two modes differ
  virtual bool canEnter(stage_type) const { return true; }
  virtual void enterStage(stage_type type) = 0;  // starts a stage other than finish and giveUp
  virtual Node openResult(bool gaveUp, std::string_view quitter) = 0;
  virtual void updateRunning() = 0;          // each tick of a running battle
  virtual bool isFieldCleared() const = 0;   // no monster is left or still to come; in duels, on the own board
  virtual Report readyReport() const = 0;    // the message that reports this machine as ready
  virtual void sendStageReport() const = 0;  // sends what the server needs before monsters or bosses come
  virtual void payForSummon(player&) {}      // co-op subtracts the price at once, without waiting for the server

  bool allows(bool isme, Button button) const override;
  bool summon(player& owner) override;
  bool powerUp(player& owner, int slot) override;
  bool fireSkill(player& owner, int slot) override;
  void leave() override;

 private:
  void syncClock();
  void SendSyncMonsterHPPacket();  // monster_sync.cpp
  void watchConnection();
  void reportDamageMeter();
  Routine showPendingSummon(int tile);
  void finish(std::string_view quitter);
  float timeSincePing_ = 0;
};
