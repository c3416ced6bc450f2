// A live battle between two players. Both games simulate the whole battle. The room relays each player's actions with the
// battle time at which they take effect, makes the decisions that need a referee, and moves both games from stage to stage.
#pragma once

#include "board_account.h"
#include "connections.h"
#include "patience.h"
#include "tempo.h"
#include "wire/fight.h"
#include "wire/pace.h"

namespace server {

using wire::Fight, wire::Totalpacket_type_battle;

class Message;
struct Commands;
struct World;
enum class Ending;

class BattleRoom {
 public:
  static constexpr size_t mostKept = 10'000;  // limit for every list that players can fill; honest battles stay far below
  const int64_t date;                         // when it began; identifies the battle in an Outcome
  const int number;

  BattleRoom(World& world, int number, int mode, const std::string& first, const std::string& second, bool friends);

  bool isFirst(const std::string& player) const { return seats[0].player == player; }
  void leave(const std::string& player);      // the player left or lost the connection; they may come back
  void reconnect(const std::string& player);  // on a new connection; the game asks to come back next
  void surrender(const std::string& player);
  void tick();
  // What the player's game needs to come back. "0": the battle hasn't begun yet; empty: it is over for this player.
  std::string record(const std::string& player) const;
  bool awaitsPicture(const std::string& player) const;  // true while their game owes a snapshot
  bool awaitsPlayers() const { return stage == Stage::none; }
  bool awaits(const std::string& player) const;
  Batch call() const;  // the message that sends a player into this room
  bool running() const { return stage != Stage::none && stage != Stage::finish && stage != Stage::tolobby; }
  bool closed() const { return stage == Stage::tolobby; }

 private:
  using Stage = wire::stage_type;  // none: waiting for the players; tolobby: closed for good
  enum class Presence {
    expected,  // hasn't arrived yet
    playing,
    away,       // the game is in the background, still connected
    gone,       // has no connection
    returning,  // is loading a snapshot of the battle
  };
  struct Seat {
    std::string player;
    Presence presence = Presence::expected;
    int64_t heard = 0;  // when the player's last message arrived
    int absences = 0;
    Patience patience;
    wire::Pace lagging{.atOnce = 3, .pause = 20'000};  // rate limit for resyncs
    bool knows = true;                                 // the player's game is up to date, except for `missed`
    bool kept = false;                                 // the last message said that the player's game still shows the battle
    int pictures = 0;                                  // snapshots that the player's game still has to send
    std::vector<Batch> missed{};                       // messages to send when the player is back
    std::shared_ptr<const wire::SetUp> setUp{};        // dice, runes and skills for this battle
    BoardAccount board{};
    bool reported = false;                          // the player's game has reported what the stage waits for
    int64_t due = 0;                                // deadline for that report, as clock.ran(); 0: none yet
    wire::Pace laying{.atOnce = 500, .pause = 20};  // rate limit for mines and the like
    wire::Pace talking{};                           // for chat messages and emoticons
    wire::Pace firing{.atOnce = 10};                // for special skills: each also shakes the other player's screen
    FieldHealth health{};
    int dice = 0;                                      // checksum of the player's dice, as their own game shows them
    int64_t partedSince = 0;                           // since when the other board shows wrong dice in this game; 0: none
    wire::Pace parting{.atOnce = 1, .pause = 60'000};  // rate limit for resyncs of dice
    int64_t bossHealth = 0;                            // health of the monsters on the player's field, for the boss
  };
  // The player who needs a snapshot of the battle. There is only one at a time: if both need one, the battle breaks off. The
  // head of battle_room_touch.cpp explains the steps.
  struct WayBack {
    Seat* whose = nullptr;   // none: nobody needs a snapshot
    bool lags = false;       // plays on with outdated boards until the snapshot arrives
    bool diceAlone = false;  // needs only the dice on the other player's board
    int lives = 0;           // of the other player, when the snapshot was requested
    bool asks = false;       // the player's game has built empty boards and waits for the snapshot
    std::string picture{};
    bool shown = false;  // the player's game has received the snapshot
  };

  using Action = void (BattleRoom::*)(Seat&, const Message&);
  // Handles a message from a player in a live battle.
  template <Action action>
  static void inRoom(Message& message) {
    hear(message, action, false);
  }
  // Does the same, but also answers players without a room: their battle is over.
  template <Action action>
  static void findBattle(Message& message) {
    hear(message, action, true);
  }
  static void hear(Message& message, Action action, bool answers);
  static const Commands stages, actions, touch;  // message handlers, each list in the .cpp file that implements them

  int placeOf(const Seat& seat) const { return &seat == &seats[1]; }
  Seat& other(const Seat& seat) { return &seat == &seats[0] ? seats[1] : seats[0]; }
  static bool brings(const Seat& seat, int kind);  // true if this kind of die is in the player's deck
  bool acts(const Seat& seat) const { return running() && seat.presence == Presence::playing; }
  static bool isMissing(const Seat& seat) {
    return seat.presence != Presence::playing && seat.presence != Presence::returning;
  }
  bool lags(const Seat& seat) const { return wayBack.lags && wayBack.whose == &seat; }
  BT_battle timeMessage() const { return mode == Fight::duel ? BT_battle::settingtimePVP : BT_battle::settingtimeMulti; }
  Batch soon();  // an empty batch that takes effect at the same battle time in both games
  void tell(Seat& seat, const Batch& text);
  void tellBoth(const Batch& text);  // stores the text in `missed` for a player who is away

  // battle_room.cpp: from the first stage to the last
  void arrive(Seat& seat, const Message& message);
  void setUp(Seat& seat, const Message& message);
  Batch whetherItPays() const;  // tells games about a duel between friends, which pays nothing
  Batch opening(Stage first);
  std::string newSeeds();
  void report(Seat& seat, const Message& message);
  void proceed(Totalpacket_type_battle reported);
  Batch bosses();  // the message that spawns them
  void change(Stage next, Batch text);
  void enter(Stage next);
  void end(const Batch& text, const Seat* loser = nullptr);
  void tellEnd(Seat& seat);
  void keepOutcome(const Seat& seat, Ending ending);
  void giveUp(Seat& seat, const Message&) { surrender(seat.player); }
  void showDamage(Seat& seat, const Message& message);
  static void logout(Message& message);

  // battle_room_actions.cpp: what players do on their boards
  void summon(Seat& seat, const Message& message);
  void combine(Seat& seat, const Message& message);
  void powerUp(Seat& seat, const Message& message);
  void fireSkill(Seat& seat, const Message& message);
  void gainSP(Seat& seat, const Message& message);
  void monsterGone(Seat& seat, const Message& message);
  void count(Seat& side, int serial, BoardAccount::Fall fall);
  void countDoubted(Seat& side);
  void teleport(Seat& seat, const Message& message);
  void copyRune(Seat& seat, const Message& message);
  void install(Seat& seat, const Message& message);
  void removeInstalled(Seat& seat, const Message& message);
  void emoticon(Seat& seat, const Message& message);
  void chat(Seat& seat, const Message& message);
  Batch& addSP(Batch& text, const Seat& seat) const;

  // battle_room_touch.cpp: staying in sync, losing touch and coming back
  void signOfLife(Seat&, const Message&) {}                     // hear() has noted the time
  void hearLate(Seat& seat, const Message&) { catchUp(seat); }  // messages have reached the game far too late
  void compareDice(Seat& seat, const Message& message);
  void catchUp(Seat& seat, bool diceAlone = false);
  void renewBoards(Seat& seat, bool diceAlone = false);
  void keepBoards();
  void syncTime(Seat& seat, const Message& message);
  void syncMonsters(Seat& seat, const Message& message);
  void ping(Seat& seat, const Message& message);
  void pong(Seat& seat, const Message&) { tempo.answer(placeOf(seat)); }
  void toBackground(Seat& seat, const Message& message);
  void fromBackground(Seat& seat, const Message& message);
  void goOnAlone(Seat& seat, const Message& message);
  void miss(Seat& seat, Presence how);
  void waitFor(Seat& absent);
  void playAlone(Seat& seat);
  int64_t longestStage() const;
  void expectReport(Seat& seat);
  void goOnWith(Seat& seat);
  void breakOff();
  void comeBack(Seat& seat, const Message& message);
  void bringBack(Seat& seat, std::string_view picture = "");
  static Batch refusal(World& world, const std::string& player);  // says that there is no battle to come back to
  void refuse(Seat& seat);
  void askForPicture(Seat& seat, const Message& message);
  void requestPicture(Seat& from, bool diceAlone = false);
  void describe(Seat& seat, bool diceAlone);
  std::optional<std::string> boardOf(const Seat& seat, std::string_view picture) const;
  void handOver(Seat& seat, const Message& message);
  void show(Seat& back);
  void resume(Seat& seat, const Message& message);
  void tellMissed(Seat& seat);
  void goOn();
  void cancel();

  World& world;
  const int mode;
  const bool friends;
  std::array<Seat, 2> seats;
  WayBack wayBack;
  Stage stage = Stage::none;
  int wave = 1;
  int64_t waveBegan = 0;        // steady clock
  int64_t stageBegan = 0;       // as clock.ran()
  const Seat* alone = nullptr;  // the player who plays on without the other one
  const Seat* loser = nullptr;  // of a finished duel
  const int64_t began;
  int64_t changed;  // steady clock; when the stage changed or a player left
  BattleClock clock;
  Tempo tempo;
  double lastAction = 0;             // battle time of the latest action
  std::string seeds;                 // of all random streams, since the last snapshot
  int installed = 0;                 // number of things laid on the field so far
  std::map<int, const Seat*> lying;  // things still on the field, by number, and who laid them
  bool damageShown = false;
};

}  // namespace server
