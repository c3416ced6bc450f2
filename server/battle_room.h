// A live battle between two players. Both games simulate the whole battle. The room relays each player's actions with the
// battle time at which they take effect, makes the decisions that need a referee, and moves both games from stage to stage.
#pragma once

#include "board_account.h"
#include "connections.h"
#include "tempo.h"
#include "wait_budget.h"
#include "wire/fight.h"
#include "wire/rate_limit.h"

namespace server {

using wire::Fight, wire::Totalpacket_type_battle;

class Message;
struct Commands;
struct World;
enum class Ending;

class BattleRoom {
 public:
  static constexpr size_t maxListSize = 10'000;  // limit for every list that players can fill; honest battles stay far below
  const int64_t date;                            // when it began; identifies the battle in an Outcome
  const int number;

  BattleRoom(World& world, int number, int mode, const std::string& first, const std::string& second, bool areFriends);

  bool isFirst(const std::string& player) const { return seats[0].player == player; }
  void leave(const std::string& player);      // the player has left or lost the connection, and may come back
  void reconnect(const std::string& player);  // on a new connection; the game asks to come back next
  void surrender(const std::string& player);
  void tick();
  // What the player's game needs to come back. "0": the battle hasn't begun yet; empty: it is over for this player.
  std::string reconnectData(const std::string& player) const;
  bool awaitsSnapshot(const std::string& player) const;  // true while their game owes a snapshot
  bool awaitsPlayers() const { return stage == Stage::none; }
  bool awaits(const std::string& player) const;
  Batch joinBatch() const;  // sends a player into this room
  bool isRunning() const { return stage != Stage::none && stage != Stage::finish && stage != Stage::tolobby; }
  bool isClosed() const { return stage == Stage::tolobby; }

 private:
  using Stage = wire::stage_type;  // none: waiting for the players; tolobby: closed for good
  enum class Presence {
    expected,  // hasn't arrived yet
    playing,
    inBackground,  // the game is in the background, still connected
    disconnected,
    returning,  // is loading a snapshot of the battle
  };
  struct Seat {
    std::string player;
    Presence presence = Presence::expected;
    int64_t lastHeard = 0;  // when the player's last message arrived
    int absences = 0;
    WaitBudget waitBudget;
    wire::RateLimit resyncLimit{.burst = 3, .interval = 20'000};
    bool isUpToDate = true;                      // the player's game knows the whole battle, except for missedMessages
    bool stillShowsBattle = false;               // the last message said that the player's game still shows the battle
    int pendingSnapshots = 0;                    // snapshots that the player's game still has to send
    std::vector<Batch> missedMessages{};         // messages to send when the player is back
    std::shared_ptr<const wire::SetUp> setUp{};  // dice, runes and skills for this battle
    BoardAccount board{};
    bool hasReported = false;                                    // the player's game has reported what the stage waits for
    int64_t reportDeadline = 0;                                  // for that report, as clock.elapsed(); 0: none yet
    wire::RateLimit installLimit{.burst = 500, .interval = 20};  // rate limit for mines and the like
    wire::RateLimit chatLimit{};                                 // for chat messages and emoticons
    wire::RateLimit skillLimit{.burst = 10};  // for special skills: each also shakes the other player's screen
    FieldHealth health{};
    int diceChecksum = 0;         // of the player's dice, as their own game shows them
    int64_t diceDifferSince = 0;  // since when the other board shows wrong dice in this game; 0: none
    wire::RateLimit diceResyncLimit{.burst = 1, .interval = 60'000};
    int64_t bossHealth = 0;  // what the boss on the player's field gains from the monsters left there
  };
  // The player who needs a snapshot of the battle. There is only one at a time: if both need one, the battle is aborted. The
  // head of battle_room_sync.cpp explains the steps.
  struct Resync {
    Seat* target = nullptr;     // none: nobody needs a snapshot
    bool whilePlaying = false;  // plays on with outdated boards until the snapshot arrives
    bool diceOnly = false;      // needs only the dice on the other player's board
    int peerLives = 0;          // of the other player, when the snapshot was requested
    bool isReady = false;       // the player's game has built empty boards and waits for the snapshot
    std::string snapshot{};     // empty: not received yet, or already sent on
    bool isSent = false;        // the snapshot was sent to the player's game
  };

  using Action = void (BattleRoom::*)(Seat&, const Message&);
  // Handles a message from a player in a live battle.
  template <Action action>
  static void inRoom(Message& message) {
    dispatch(message, action, false);
  }
  // Does the same, but also answers players without a room: their battle is over.
  template <Action action>
  static void inRoomOrOver(Message& message) {
    dispatch(message, action, true);
  }
  static void dispatch(Message& message, Action action, bool answersWithoutRoom);
  // Message handlers, each list in the .cpp file that implements them.
  static const Commands stageCommands, actionCommands, syncCommands;

  int indexOf(const Seat& seat) const { return &seat == &seats[1]; }
  Seat& other(const Seat& seat) { return &seat == &seats[0] ? seats[1] : seats[0]; }
  static bool hasInDeck(const Seat& seat, int kind);  // true if this kind of die is in the player's deck
  bool canAct(const Seat& seat) const { return isRunning() && seat.presence == Presence::playing; }
  static bool isMissing(const Seat& seat) {
    return seat.presence != Presence::playing && seat.presence != Presence::returning;
  }
  bool playsOutdated(const Seat& seat) const { return resync.whilePlaying && resync.target == &seat; }
  BT_battle timeMessage() const { return mode == Fight::duel ? BT_battle::settingtimePVP : BT_battle::settingtimeMulti; }
  Batch timedBatch();  // an empty batch that takes effect at the same battle time in both games
  void send(Seat& seat, const Batch& batch);
  void sendToBoth(const Batch& batch);  // stores the batch in `missedMessages` for a player who is away

  // battle_room.cpp: from the first stage to the last
  void arrive(Seat& seat, const Message& message);
  void setUp(Seat& seat, const Message& message);
  Batch friendMatchNotice() const;  // tells games about a duel between friends, which pays nothing
  Batch openingBatch(Stage first);
  std::string newSeeds();
  void report(Seat& seat, const Message& message);
  void proceed(Totalpacket_type_battle reported);
  Batch bossBatch();  // spawns the bosses
  void changeStage(Stage next, Batch batch);
  void enterStage(Stage next);
  void end(const Batch& batch, const Seat* loser = nullptr);
  void sendResult(Seat& seat);
  void saveOutcome(const Seat& seat, Ending ending);
  void giveUp(Seat& seat, const Message&) { surrender(seat.player); }
  void showDamage(Seat& seat, const Message& message);
  static void logout(Message& message);

  // battle_room_actions.cpp: what players do on their boards
  void summon(Seat& seat, const Message& message);
  void combine(Seat& seat, const Message& message);
  void powerUp(Seat& seat, const Message& message);
  void fireSkill(Seat& seat, const Message& message);
  void gainSP(Seat& seat, const Message& message);
  void onMonsterGone(Seat& seat, const Message& message);
  void countMonster(Seat& side, int serial, BoardAccount::MonsterResult result);
  void countUnconfirmed(Seat& side);
  void teleport(Seat& seat, const Message& message);
  void copyRune(Seat& seat, const Message& message);
  void install(Seat& seat, const Message& message);
  void removeInstalled(Seat& seat, const Message& message);
  void emoticon(Seat& seat, const Message& message);
  void chat(Seat& seat, const Message& message);
  Batch& addSP(Batch& batch, const Seat& seat) const;

  // battle_room_sync.cpp: staying in sync, losing touch and coming back
  void keepAlive(Seat&, const Message&) {}                               // dispatch() has noted the time
  void reportLag(Seat& seat, const Message&) { resyncIfAllowed(seat); }  // messages have reached the game far too late
  void compareDice(Seat& seat, const Message& message);
  void resyncIfAllowed(Seat& seat, bool diceOnly = false);
  void startResync(Seat& seat, bool diceOnly = false);
  void endResync();
  void syncTime(Seat& seat, const Message& message);
  void syncMonsters(Seat& seat, const Message& message);
  void ping(Seat& seat, const Message& message);
  void pong(Seat& seat, const Message&) { tempo.pongReceived(indexOf(seat)); }
  void enterBackground(Seat& seat, const Message& message);
  void leaveBackground(Seat& seat, const Message& message);
  void countdownEnded(Seat& seat, const Message& message);
  void markAbsent(Seat& seat, Presence how);
  void pauseFor(Seat& absent);
  void continueAlone(Seat& seat);
  int64_t maxStageTime() const;
  void setReportDeadline(Seat& seat);
  void returnQuickly(Seat& seat);
  void abort();
  void rejoin(Seat& seat, const Message& message);
  void returnBySnapshot(Seat& seat, std::string_view snapshot = "");
  static Batch battleOverBatch(World& world, const std::string& player);  // says that there is no battle to come back to
  void sendToLobby(Seat& seat);
  void boardsReady(Seat& seat, const Message& message);
  void requestSnapshot(Seat& from, bool diceOnly = false);
  void sendSnapshotRequest(Seat& seat, bool diceOnly);
  std::optional<std::string> boardOf(const Seat& seat, std::string_view snapshot) const;
  void receiveSnapshot(Seat& seat, const Message& message);
  void sendSnapshot(Seat& back);
  void snapshotLoaded(Seat& seat, const Message& message);
  void sendMissed(Seat& seat);
  void resume();
  void cancel();

  World& world;
  const int mode;
  const bool areFriends;  // they didn't search for an opponent
  std::array<Seat, 2> seats;
  Resync resync;
  Stage stage = Stage::none;
  int wave = 1;
  int64_t waveStart = 0;             // steady clock
  int64_t stageStart = 0;            // as clock.elapsed()
  const Seat* soloPlayer = nullptr;  // the player who plays on without the other one
  const Seat* loser = nullptr;       // of a finished duel
  const int64_t startTime;
  int64_t lastChange;  // steady clock; when the stage last changed or a player left
  BattleClock clock;
  Tempo tempo;
  double lastAction = 0;               // battle time of the latest action
  std::string seeds;                   // of all random streams; sent with the latest snapshot
  int installCount = 0;                // number of things laid on the field so far
  std::map<int, const Seat*> onField;  // things still on the field, by number, and who laid them
  bool damageShown = false;
};

}  // namespace server
