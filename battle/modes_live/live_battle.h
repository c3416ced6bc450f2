// A battle with another player. Both machines simulate both boards: what a player does is a request to the battle server, and
// the boards change when it tells both at the same battle time. The server also leads from stage to stage.
#pragma once
#include "battle/frame/battle_frame.h"
#include "net/messages.h"

class LiveBattle : public BattleFrame {
 public:
  enum class stage_type {
    none, normal, finish, bosstime, tolobby, startwave, bossspawn_prevReaction, bossspawn, cancel, giveUp, readyToStart, pause, reconnect,
  };
  stage_type stagetype = stage_type::none;
  std::string roomID;
  int roomType = 0;
  bool StartPowUpNoUse = true;                   // the player has not summoned yet
  bool isTCPReceivePowerUpDataWaiting = false;   // a power-up or a special skill is on its way
  bool sendWaitingPartner = false;               // the own field is reported clear; the other player's may not be

  static LiveBattle* running();                  // none in other modes
  static LiveBattle* running(int mode) { return running() && running()->mode() == mode ? running() : nullptr; }
  virtual int mode() const = 0;                  // as messages count them: 1 a duel, 2 co-op
  Ref<player> GetPlayer(std::string_view id) const;   // whoever is not the own user is the other one

  virtual void changestage(stage_type type, std::string_view userid = {}) = 0;   // of who gives up
  virtual void sendPendingReport() = 0;          // once more: what the server waits for in this stage

  // live_battle_setup.cpp: what the players tell each other when their room opens
  static std::string setUp(std::string_view roomData);
  void receiveSetUp(const GameManager::Message& message);
  virtual void setUpReceived(player& side) = 0;  // names, castles and decks can be shown

  bool live() const override { return true; }
};
