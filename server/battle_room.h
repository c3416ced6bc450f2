// A battle between two players. Both machines play it for themselves; the room tells both what each player does and at
// which instant of the battle it counts, decides what only one may decide, and leads them from stage to stage.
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
  static constexpr size_t mostKept = 10'000;  // of each: no honest battle has so much to remember
  const int64_t date;                         // on which it began
  const int number;

  BattleRoom(World& world, int number, int mode, const std::string& first, const std::string& second, bool friends);

  bool isFirst(const std::string& player) const { return seats[0].player == player; }
  void leave(const std::string& player);      // without a word, or with the connection; they may come back
  void reconnect(const std::string& player);  // it asks for the way back next
  void surrender(const std::string& player);
  void tick();
  std::string record(const std::string& player) const;  // with which they can come back; "0": not yet, empty: it is over
  bool awaitsPicture(const std::string& player) const;  // their game was asked to describe the battle
  bool awaitsPlayers() const { return stage == Stage::none; }
  bool awaits(const std::string& player) const;
  Batch call() const;  // to come here
  bool running() const { return stage != Stage::none && stage != Stage::finish && stage != Stage::tolobby; }
  bool closed() const { return stage == Stage::tolobby; }

 private:
  using Stage = wire::stage_type;  // none: players are on their way; tolobby: nobody comes back any more
  enum class Presence {
    expected,  // hasn't come yet
    playing,
    away,       // the game is in the background
    gone,       // without a connection
    returning,  // is being told how the battle stands
  };
  struct Seat {
    std::string player;
    Presence presence = Presence::expected;
    int64_t heard = 0;  // the last sign of life
    int absences = 0;
    Patience patience;  // with this player
    wire::Pace lagging{.atOnce = 3, .pause = 20'000};
    bool knows = true;                           // its machine shows the battle as it stands
    bool kept = false;                           // so it has just said, before it asks for the way back
    int pictures = 0;                            // of the battle, that its game still has to send
    std::vector<Batch> missed{};                 // what it wasn't told, and will have to know when it is back
    std::shared_ptr<const wire::SetUp> setUp{};  // the dice, runes and skills of this battle
    BoardAccount board{};
    bool reported = false;                          // what the stage waits for
    int64_t due = 0;                                // when it must be, as the battle has run; 0: it isn't awaited yet
    wire::Pace laying{.atOnce = 500, .pause = 20};  // mines and the like
    wire::Pace talking{};                           // also with faces
    wire::Pace firing{.atOnce = 10};                // special skills: each shakes the other one's screen as well
    FieldHealth health{};
    int dice = 0;             // on its board, as its machine shows them: a checksum
    int64_t partedSince = 0;  // when it began to show other dice on the other board than that one does
    wire::Pace parting{.atOnce = 1, .pause = 60'000};
    int64_t bossHealth = 0;  // what the field's monsters leave to the boss
  };
  // Back into the battle. Who has looked away or lost the connection goes on at once when their game still shows the battle
  // and the other one hasn't played on alone (goOnWith). Otherwise two things must come, in either order: new boards in
  // their game (bringBack, until askForPicture), and a picture: the text in which the other one's game describes the battle
  // (requestPicture, until handOver). Then they take it over (show), and play (resume). Who merely lags plays on until the
  // picture is there (renewBoards). When both need one, the battle breaks off: only one can be on this way at a time.
  struct WayBack {
    Seat* whose = nullptr;   // none: nobody is on it
    bool lags = false;       // plays on meanwhile, with old boards
    bool diceAlone = false;  // and shows other dice of the other player: it is told those
    int lives = 0;           // of the other player, when that was asked for
    bool asks = false;       // its new boards stand, and nothing is on them yet
    std::string picture{};
    bool shown = false;  // it was told how the battle stands
  };

  using Action = void (BattleRoom::*)(Seat&, const Message&);
  // A command of a player who sits here.
  template <Action action>
  static void inRoom(Message& message) {
    hear(message, action, false);
  }
  template <Action action>
  static void findBattle(Message& message) {  // the same; without a room the game learns that the battle is over
    hear(message, action, true);
  }
  static void hear(Message& message, Action action, bool answers);
  static const Commands stages, actions, touch;  // each in the .cpp that answers them

  int placeOf(const Seat& seat) const { return &seat == &seats[1]; }
  Seat& other(const Seat& seat) { return &seat == &seats[0] ? seats[1] : seats[0]; }
  static bool brings(const Seat& seat, int kind);  // among its dice
  bool acts(const Seat& seat) const { return running() && seat.presence == Presence::playing; }
  static bool isMissing(const Seat& seat) {
    return seat.presence != Presence::playing && seat.presence != Presence::returning;
  }
  bool lags(const Seat& seat) const { return wayBack.lags && wayBack.whose == &seat; }
  BT_battle timeMessage() const { return mode == Fight::duel ? BT_battle::settingtimePVP : BT_battle::settingtimeMulti; }
  Batch soon();  // what it holds counts at the same instant for both
  void tell(Seat& seat, const Batch& text);
  void tellBoth(const Batch& text);  // or keeps it for who is away

  // battle_room.cpp: from the first to the last stage
  void arrive(Seat& seat, const Message& message);
  void setUp(Seat& seat, const Message& message);
  Batch whetherItPays() const;  // a duel of friends doesn't
  Batch opening(Stage first);
  std::string newSeeds();
  void report(Seat& seat, const Message& message);
  void proceed(Totalpacket_type_battle reported);
  Batch bosses();  // they come
  void change(Stage next, Batch text);
  void enter(Stage next);
  void end(const Batch& text, const Seat* loser = nullptr);
  void tellEnd(Seat& seat);
  void keepOutcome(const Seat& seat, Ending ending);
  void giveUp(Seat& seat, const Message&) { surrender(seat.player); }
  void showDamage(Seat& seat, const Message& message);
  static void logout(Message& message);

  // battle_room_actions.cpp: what happens on the boards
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

  // battle_room_touch.cpp: keeping step, losing touch, and coming back
  void signOfLife(Seat&, const Message&) {}
  void hearLate(Seat& seat, const Message&) { catchUp(seat); }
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
  static Batch refusal(World& world, const std::string& player);  // there is no battle to come back to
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
  int64_t waveBegan = 0;        // on the steady clock
  int64_t stageBegan = 0;       // as the battle has run
  const Seat* alone = nullptr;  // who plays on without the other one
  const Seat* loser = nullptr;  // of a duel that is over
  const int64_t began;
  int64_t changed;  // on the steady clock, when the stage or who is there last changed
  BattleClock clock;
  Tempo tempo;
  double lastAction = 0;             // of the battle's clock
  std::string seeds;                 // of all chance, since the last return
  int installed = 0;                 // things laid on the field so far
  std::map<int, const Seat*> lying;  // those still there, and whose they are
  bool damageShown = false;
};

}  // namespace server
