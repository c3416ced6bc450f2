// A battle with another player. Both machines simulate both boards: what a player does is a request to the battle server,
// and the boards change when it tells both at the same battle time. The server also leads from stage to stage.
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
  bool isTCPReceivePowerUpDataWaiting = false;  // a power-up or a special skill is on its way
  bool reported = false;                        // the server was told that this stage is over here
  bool settingtimeflag = false;                 // the server was asked for the battle's time

  static LiveBattle* running();  // none in other modes
  static LiveBattle* running(int mode) { return running() && running()->mode() == mode ? running() : nullptr; }
  virtual int mode() const = 0;
  Ref<player> GetPlayer(std::string_view id) const;  // whoever is not the own user is the other one

  void changestage(stage_type type, std::string_view userid = {});  // of who gives up
  void report();                                                    // this stage is over here
  void sendPendingReport();                                         // once more, if it is
  void goOnIn(stage_type type);                                     // one that began before this player came back
  void abandon() override;
  void closeForReturn();  // its screen opens anew, with boards that the other player's game describes

  // other_player.cpp: the battle stands still
  void lose();  // the connection: until the server says how it goes on
  void goOn();

  // live_battle_setup.cpp: what the players tell each other when their room opens
  static std::string setUp(std::string_view roomData, std::string_view peer = {});
  void receiveSetUp(const GameManager::Message& message);
  virtual void setUpReceived(player& side) = 0;  // names, castles and decks can be shown

  bool comesBack() const override { return GameManager::isReturning; }
  bool fights() const { return stagetype == stage_type::normal || stagetype == stage_type::bosstime; }
  bool isReady() const override { return stagetype != stage_type::none && stagetype != stage_type::reconnect; }
  void begin() override;  // the curtain is up: the server may start, or let the others go on
  bool live() const override { return true; }
  bool diceStop() const override { return decided(); }
  bool fieldStops() const override { return decided(); }
  bool isPossiblePowerUp(bool isme, int slot) const override;
  void update() override;
  void onAway(bool away) override;

 protected:
  using Report = wire::Totalpacket_type_battle;

  void open(Node screen, BattleManager::battletype type, int monsterMode);  // both boards, without names and decks yet
  bool decided() const;
  void reportKill(const Monster& monster, int lives);

  // Where the two modes differ
  virtual bool accepts(stage_type) const { return true; }
  virtual void enter(stage_type type) = 0;  // what a stage begins with, but for its end
  virtual Node openResult(bool gaveUp, std::string_view quitter) = 0;
  virtual void advance() = 0;                // each tick of a running battle
  virtual bool fieldCleared() const = 0;     // nobody is left on either board, and nobody comes
  virtual Report startReport() const = 0;    // this machine is ready
  virtual void sendStageReport() const = 0;  // what the server waits for before monsters or bosses come
  virtual void payForSummon(player&) {}      // when it is asked for; else the server sets SP and price

  bool allows(bool isme, Button button) const override;
  bool summon(player& owner) override;
  bool powerUp(player& owner, int slot) override;
  bool fireSkill(player& owner, int slot) override;
  void leave() override;

 private:
  void keepStep();                 // with the other machine
  void SendSyncMonsterHPPacket();  // monster_sync.cpp
  void watchConnection();
  void reportDamageMeter();
  Routine showComing(int tile);
  void end(std::string_view quitter);
  float pingTime_ = 0;
};
