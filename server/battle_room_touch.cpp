// Keeps the two games of a battle in sync, and brings back players who lose touch.
//
// Only the games know how a battle stands, not the server. So there are two ways back into it:
//
//   the quick way   The player's game still shows the battle, and the other player hasn't played on alone. The game receives
//                   the messages it has missed, and continues (goOnWith).
//   by snapshot     Otherwise, the other player's game describes the battle in a text: a snapshot, `picture` in the code.
//
// Seat::presence says where a player is, and changes like this:
//
//   playing   -> away        pt_MakeBackGround: the game goes to the background (toBackground)
//   playing   -> gone        the connection ends, or the server ends it after a long silence (leave)
//   away      -> playing     pt_ReturnBackground, the quick way (fromBackground)
//   away      -> returning   pt_ReturnBackground, by snapshot
//   away      -> gone        the connection ends (leave), or a new one replaces it (reconnect)
//   gone      -> playing     pt_ReconnectPVPRoom on a new connection, the quick way (comeBack). Just before, the game says
//                            with pt_ReturnBackground that it still shows the battle.
//   gone      -> returning   pt_ReconnectPVPRoom on a new connection, by snapshot
//   returning -> playing     pt_gameRestart: the game has loaded the snapshot (resume)
//   returning -> gone        as from playing, but the other player continues alone at once
//
// While a player is missing, the battle pauses (waitFor). After a few seconds, the other one plays on alone (playAlone).
//
// The way back by snapshot has four steps. Steps 1 and 2 run at the same time:
//
//   1. The returning game builds new, empty boards (bringBack) and says so with pt_pause (askForPicture).
//   2. The battle pauses (requestPicture), and the other game sends the snapshot with pt_streamdata (handOver). If that
//      player is missing, too, this step waits for them.
//   3. Both games load the snapshot (show).
//   4. The battle continues (resume).
//
// A connected game that is out of sync takes the same way, but plays on until the snapshot arrives (catchUp, renewBoards).
// So does a game that has come back the quick way on a new connection, because the old one may have lost messages.
//
// If neither game has a current copy of the battle, it breaks off (breakOff). patience.h limits how long a battle waits.
#include "battle_room.h"
#include "engine/format.h"
#include "message.h"
#include "wire/set_up.h"

namespace server {
namespace {

constexpr int mostAbsences = 3;  // after these, the other player plays on alone at once

// All in milliseconds. The server disconnects a player who is silent for too long. Games send something every half second
// while monsters walk, and at least every three seconds otherwise.
constexpr int64_t silence = 7000;                                        // while the battle runs
constexpr int64_t silenceToReturn = 15'000, longSilence = 60'000;        // while a game loads; while the battle is paused
constexpr int64_t patienceToOpen = 20'000, patienceWithSleepers = 5000;  // for both to arrive; if a phone sleeps
constexpr int64_t patienceWithAbsent = 8000, leastPatience = 4000;       // at most and at least, before playing on alone
constexpr int64_t toLoad = 30'000;                                       // longer than the other one's game
constexpr int64_t toReport = 20'000;      // to report the end of a stage, once the other player has
constexpr int64_t toWait = 15'000;        // most that one game waits for a slower one in a stage
constexpr int64_t shortestReturn = 1000;  // a return costs at least this much of the player's patience (patience.h)
constexpr int64_t toDescribe = 3000;      // time to send a snapshot that costs no patience, for slow connections

// Returns the battle time in a snapshot, or none if the text isn't a valid snapshot.
std::optional<float> timeIn(std::string_view picture, bool duel) {
  constexpr float longest = 1e5;
  const auto pieces = split(picture, '@');
  if (pieces.size() < 5 || picture.find_first_of(",$*") != picture.npos) return {};
  const auto time = readFloat(item(item(pieces[3], 4, '^'), duel ? 18 : 19));
  return time && std::abs(*time) < longest ? time : std::nullopt;
}

}  // namespace

using enum Totalpacket_type_battle;

const Commands BattleRoom::touch{{settingtime, inRoom<&BattleRoom::signOfLife>},  // needs no answer
                                 {healthCheck, [](Message& message) { message.reply(BT_battle::healthCheckAck); }},
                                 {pt_SetDelayTime, inRoom<&BattleRoom::hearLate>},
                                 {pt_MonsterHPCheckSum, inRoom<&BattleRoom::compareDice>},
                                 {pt_sync, inRoom<&BattleRoom::syncTime>},
                                 {pt_StreamMonstersHPData, inRoom<&BattleRoom::syncMonsters>},
                                 {pt_PingCheck, inRoom<&BattleRoom::ping>},
                                 {pt_Pong, inRoom<&BattleRoom::pong>},
                                 {pt_MakeBackGround, inRoom<&BattleRoom::toBackground>},
                                 {pt_ReturnBackground, findBattle<&BattleRoom::fromBackground>},
                                 {pt_BackGroundCountOver, inRoom<&BattleRoom::goOnAlone>},
                                 {pt_ReconnectPVPRoom, findBattle<&BattleRoom::comeBack>},
                                 {pt_pause, inRoom<&BattleRoom::askForPicture>},
                                 {pt_streamdata, inRoom<&BattleRoom::handOver>},
                                 {pt_gameRestart, inRoom<&BattleRoom::resume>}};

// The text is "wave counter*seconds in the stage*1 in boss time".
void BattleRoom::syncTime(Seat& seat, const Message& message) {
  const auto parts = split(message.text, '*');
  if (parts.size() != 3) throw std::runtime_error("no time of a wave");
  if (seat.presence != Presence::playing || stage != (parts[2] == "1" ? Stage::bosstime : Stage::normal)) return;
  const bool leadsClock = stage == Stage::normal;  // the server doesn't know exactly when boss time began
  const double wait = tempo.report(placeOf(seat), parseFloat(parts[1]), alone, leadsClock);
  if (wait > 0) tell(seat, Batch().add(BT_battle::streamdataTotalTime, "", toText(wait, "0.###")));
}

// Corrects monsters' health that has drifted apart. Both games report it at the same battle times.
void BattleRoom::syncMonsters(Seat& seat, const Message& message) {
  seat.health = FieldHealth::read(message.values[0]);
  if (alone || !running() || std::abs(other(seat).health.time - seat.health.time) > 0.01f) return;
  for (Seat& owner : seats) {
    const std::string drifted = owner.health.drifted(other(owner).health);
    if (!drifted.empty())
      tell(other(owner), Batch().add(BT_battle::streamMonstersHPData, owner.player,
                                     formatText("0%0%{0}%{1}", owner.health.time, drifted)));
  }
}

// Answers with the seconds since each player was last heard. Games show a red lamp from four seconds on.
void BattleRoom::ping(Seat& seat, const Message&) {
  // The player is on a new connection, but hasn't asked to come back. Hanging up makes the game ask.
  if (running() && seat.presence == Presence::gone) return world.connections.hangUp(Channel::battle, seat.player);
  tempo.ask(placeOf(seat));
  const auto silent = [&](const Seat& player) { return (world.steady() - player.heard) / 1000; };
  tell(seat, Batch()
                 .add(BT_battle::pong)
                 .add(BT_battle::ping, seat.player, formatText("{0}#{1}", silent(seat), silent(other(seat)))));
}

// Compares the dice that both games show. Each reports a checksum of its own board and one of the other player's. When a
// boss falls a moment earlier in one game, it may leave different dice there, and only a resync can repair that.
void BattleRoom::compareDice(Seat& seat, const Message& message) {
  constexpr int64_t longest = 5000;  // ms; by then, every message on its way has reached both games
  constexpr int most = std::numeric_limits<int>::max();
  seat.dice = message.number(0, 0, most);
  const int64_t now = world.steady();
  const bool isAlike = !clock.runs() || alone || message.number(1, 0, most) == other(seat).dice;
  if (isAlike) seat.partedSince = 0;
  else if (seat.partedSince == 0) seat.partedSince = now;
  else if (now > seat.partedSince + longest && seat.parting.allows(now)) catchUp(seat, true);
}

// Resyncs a game whose boards have drifted apart, for instance after a network outage. It gets a snapshot as if it had been
// away, but plays on until then.
void BattleRoom::catchUp(Seat& seat, bool diceAlone) {
  const bool isFight = acts(seat) && acts(other(seat)) && clock.runs() && stage != Stage::readyToStart;
  const bool hasTime = seat.patience.left() > longSilence / 2;  // the rest is kept for real disconnects
  if (!isFight || !hasTime || !seat.lagging.allows(world.steady())) return;
  renewBoards(seat, diceAlone);
  // The answer to this second request is ignored: it only makes the outdated game apply its pending messages and pause, too.
  if (diceAlone) describe(seat, true);
}

// Requests a snapshot for a player who plays on meanwhile.
void BattleRoom::renewBoards(Seat& seat, bool diceAlone) {
  requestPicture(other(seat), diceAlone);
  wayBack = {.whose = &seat, .lags = true, .diceAlone = diceAlone, .lives = other(seat).board.lives};
  seat.partedSince = 0;
}

// Cancels a resync. The player keeps the old boards and needs no missed messages, because they were sent at once.
void BattleRoom::keepBoards() {
  if (!wayBack.lags) return;
  Seat& seat = *std::exchange(wayBack, {}).whose;
  seat.missed.clear();
  other(seat).patience.stop(world.steady(), toDescribe);
}

void BattleRoom::toBackground(Seat& seat, const Message&) {
  if (seat.presence == Presence::playing) miss(seat, Presence::away);
}

void BattleRoom::fromBackground(Seat& seat, const Message&) {
  if (seat.presence != Presence::away) return;  // on a new connection; the game asks to come back next
  if (seat.knows) goOnWith(seat);
  else if (running()) bringBack(seat);
  else tellEnd(seat);
}

// The player's game has counted down from five for an absent player.
void BattleRoom::goOnAlone(Seat& seat, const Message&) {
  if (running() && !alone && isMissing(other(seat)) && world.steady() >= changed + leastPatience) playAlone(seat);
}

// Lets a player continue for both sides. From now on, the absent player's game is out of date.
void BattleRoom::playAlone(Seat& seat) {
  countDoubted(other(seat));
  if (!running()) return;
  alone = &seat;
  other(seat).knows = false;
  clock.run();
  seat.heard = world.steady();
  seat.patience.stop(world.steady());
  for (Seat& each : seats) each.reported = false, each.due = 0;  // makeSolo makes the game report again
  tell(seat, Batch().add(BT_battle::restart, seat.player).add(BT_battle::makeSolo));
}

// Milliseconds within which even the slowest honest game reports the end of the stage. A player who reports early can't
// shorten the other one's time. A duel's waves have a fixed length, and its first boss only walks.
int64_t BattleRoom::longestStage() const {
  const bool duel = mode == Fight::duel;
  switch (stage) {
    case Stage::startwave: return toWait + toReport;
    case Stage::normal:
      return duel ? world.content.number(monsterGeneratorTemplate_::DefaultWaveTime, mode) + 2 * toWait + toReport : 120'000;
    case Stage::bossspawn: return duel ? 0 : 300'000;
    case Stage::bosstime: return duel && wave == 1 ? 90'000 : 300'000;
    default: return 0;
  }
}

// Sets the deadline for a player's report. Without it, an idle player would beat one who gives up. It runs on the battle's
// clock, so putting the game in the background doesn't extend it.
void BattleRoom::expectReport(Seat& seat) {
  if (seat.presence != Presence::playing) return;
  const int64_t least = clock.ran() + (stage == Stage::readyToStart ? toLoad : toReport);
  if (seat.due == 0) seat.due = std::max(least, stageBegan + longestStage());
  seat.patience.expectReport(world.steady() + seat.due - clock.ran());
}

// Pauses the battle for a player who is missing. The other game shows a countdown.
void BattleRoom::waitFor(Seat& absent) {
  clock.stop();
  changed = world.steady();
  tell(other(absent), Batch().add(BT_battle::EnemyBackground, "1", std::to_string(absent.absences)));
}

// Handles a player who has gone to the background or lost the connection. The other player waits for a moment, then plays on
// alone. If both are missing, the battle pauses.
void BattleRoom::miss(Seat& seat, Presence how) {
  const bool wasReturning = seat.presence == Presence::returning;
  keepBoards();
  seat.patience.stop(world.steady());
  if (wasReturning) wayBack = {};
  seat.presence = how;
  seat.kept = false;
  ++seat.absences;
  if (!running()) return;
  Seat& left = other(seat);
  if (left.presence != Presence::playing) {
    clock.stop();
    changed = world.steady();
  } else if (wasReturning || (!alone && seat.absences > mostAbsences)) {
    playAlone(left);
  } else if (!alone) {
    waitFor(seat);
  }
}

void BattleRoom::leave(const std::string& player) {
  Seat& seat = seats[seats[0].player != player];
  if (seat.presence == Presence::gone) return;
  miss(seat, Presence::gone);
  if (awaitsPlayers()) return cancel();
  if (stage == Stage::finish && other(seat).presence == Presence::gone) stage = Stage::tolobby;
}

// The game was in the background on an older connection, and the server hadn't noticed that this one had died.
void BattleRoom::reconnect(const std::string& player) {
  Seat& seat = seats[seats[0].player != player];
  if (seat.presence == Presence::away) seat.presence = Presence::gone;
}

// Lets a player continue whose game still shows the battle as it was when they left. It only needs the missed messages.
void BattleRoom::goOnWith(Seat& seat) {
  Seat& peer = other(seat);
  const bool wasAway = std::exchange(seat.presence, Presence::playing) == Presence::away;
  if (!wasAway) seat.patience.shorten(shortestReturn);
  if (peer.presence == Presence::playing) tell(peer, Batch().add(BT_battle::EnemyBackground, "0"));
  tellMissed(seat);
  goOn();
  if (!running()) return;
  if (!wasAway) {  // the lost connection may have swallowed the last messages, such as the one that spawns bosses
    const Stage reached = stage == Stage::bosstime ? Stage::bossspawn : stage;
    seat.reported = false;
    tell(seat, Batch()
                   .add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode))
                   .add(BT_battle::ChangeState, "", formatText("{0}|{1}", reached, mode))
                   .add(BT_battle::restart, seat.player));
  }
  if (peer.presence == Presence::playing) {
    if (!wasAway) renewBoards(seat);
  } else if (peer.presence == Presence::returning) {
    requestPicture(seat);
  } else if (!alone) {
    waitFor(peer);
  }
}

// Ends a battle of which no game has a current copy. Both players keep the waves they had reached. A player who was left
// alone has won, unless the other one was coming back.
void BattleRoom::breakOff() {
  const bool isOpen = !alone || other(*alone).presence == Presence::returning;
  stage = Stage::tolobby;
  for (Seat& seat : seats) {
    keepOutcome(seat, isOpen ? Ending::open : &seat == alone ? Ending::won : Ending::lost);
    tell(seat, refusal(world, seat.player));
  }
}

// Ends a battle that never began. Players who are still there get a computer opponent; those who expected a friend learn
// that nobody came. A sleeping phone receives this when it wakes.
void BattleRoom::cancel() {
  const Batch nobody = Batch().add(BT_battle::Logout).explain("GM_TEXT_REJECT");
  stage = Stage::tolobby;
  for (const Seat& seat : seats) {
    if (seat.presence == Presence::gone) world.match.stayAway(seat.player, mode, world.steady());
    else if (friends) world.connections.tell(Channel::match, seat.player, nobody);
    else playWithComputer(world, seat.player, mode);
  }
}

void BattleRoom::tick() {
  const int64_t now = world.steady();
  const auto sleeps = [&](const Seat& seat) {
    return seat.presence == Presence::expected && !world.connections.isAwake(seat.player);
  };
  const bool anySleeps = std::ranges::any_of(seats, sleeps);
  if (awaitsPlayers() && now > changed + (anySleeps ? patienceWithSleepers : patienceToOpen)) {
    // If one player's phone sleeps, only that player is blamed: the other one may have been on the way.
    for (const Seat& seat : seats)
      if (anySleeps ? sleeps(seat) : seat.presence == Presence::expected || (other(seat).setUp && !seat.setUp))
        world.match.stayAway(seat.player, mode, now);
    return cancel();
  }
  const auto absent = std::ranges::count_if(seats, [](const Seat& seat) { return seat.presence != Presence::playing; });
  if (absent == 2 && now > changed + longSilence) running() ? breakOff() : void(stage = Stage::tolobby);
  if (!running()) return;
  for (Seat& seat : seats) {
    const Seat& peer = other(seat);
    if (seat.patience.isOver(now)) {
      seat.due = 0;                                                                    // a new deadline after the return
      if (stage == Stage::readyToStart) world.match.stayAway(seat.player, mode, now);  // counts as a no-show
      world.connections.hangUp(Channel::battle, seat.player);
    } else if (seat.presence == Presence::playing) {
      const bool isActive = (clock.runs() && stage != Stage::readyToStart) || seat.patience.standsStill();
      if (now > seat.heard + (isActive ? silence : longSilence)) world.connections.hangUp(Channel::battle, seat.player);
      else if (!alone && isMissing(peer) && now > changed + patienceWithAbsent) playAlone(seat);
    } else if (seat.presence == Presence::returning && peer.presence == Presence::playing &&
               now > seat.heard + silenceToReturn) {
      world.connections.hangUp(Channel::battle, seat.player);  // the other player doesn't wait for a dead game
    }
  }
}

// Lets a player with a new connection back into the battle. If their game still shows it, they continue at once, even if the
// other player never sends a snapshot. Otherwise, a player could leave a duel undecided by not sending any.
void BattleRoom::comeBack(Seat& seat, const Message& message) {
  const auto asked = record::read<wire::SetUp>(message.values);
  if (!running() || parseInt(asked.room) != number || !seat.setUp) return refuse(seat);
  tempo.reconnect(placeOf(seat));
  seat.pictures = 0;
  keepBoards();
  seat.patience.stop(world.steady());  // the server may not have noticed the end of the old connection
  if (seat.patience.left() == 0) {
    if (!isMissing(seat)) miss(seat, Presence::gone);
    return other(seat).presence == Presence::returning ? breakOff() : refuse(seat);
  }
  const bool loads = stage == Stage::readyToStart && other(seat).presence == Presence::playing;
  if (seat.knows && seat.kept && !loads) return goOnWith(seat);
  bringBack(seat);
}

// Starts the way back by snapshot. `picture` is the snapshot if the server already has it.
void BattleRoom::bringBack(Seat& seat, std::string_view picture) {
  seat.patience.shorten(shortestReturn);
  seat.knows = false;
  const Seat& peer = other(seat);
  if (!peer.knows || (peer.patience.left() == 0 && isMissing(peer))) return breakOff();  // no game can send a snapshot
  seat.presence = Presence::returning;
  wayBack = {.whose = &seat, .picture = std::string(picture)};
  tell(seat, opening(Stage::reconnect));
  if (picture.empty() && peer.presence == Presence::playing) requestPicture(other(seat));
}

// Sends a player back to the lobby. If the battle pays something, the lobby shows how it ended.
Batch BattleRoom::refusal(World& world, const std::string& player) {
  constexpr const char* lobby = "3";
  Batch text = Batch().add(BT_battle::changeUI, "", lobby);
  if (!world.isOwed(player)) text.explain("SVR_TEXT_BATTLEOVER");
  return text;
}

void BattleRoom::refuse(Seat& seat) {
  seat.presence = Presence::gone;
  tell(seat, refusal(world, seat.player));
}

// The returning game has built its boards and waits for the snapshot.
void BattleRoom::askForPicture(Seat& seat, const Message& message) {
  if (seat.presence != Presence::returning || message.text != "0") return;
  wayBack.asks = true;
  if (!wayBack.picture.empty()) show(seat);
}

// Pauses the battle until this player's game has sent a snapshot.
void BattleRoom::requestPicture(Seat& from, bool diceAlone) {
  clock.stop();
  other(from).heard = world.steady();
  other(from).missed.clear();
  // There may be an earlier request, if the other player has reconnected again before the snapshot came.
  from.patience.stop(world.steady(), toDescribe);
  from.patience.standStill(world.steady());
  describe(from, diceAlone);
}

// Asks a game for a snapshot. The game first applies every message it has received.
void BattleRoom::describe(Seat& seat, bool diceAlone) {
  constexpr const char* boards = "1";
  ++seat.pictures;
  tell(seat, Batch().add(BT_battle::streamdatareq, "", diceAlone ? boards : "").add(BT_battle::pause));
}

bool BattleRoom::awaitsPicture(const std::string& player) const { return seats[seats[0].player != player].pictures > 0; }

// Receives a snapshot, perhaps before the returning game has built its boards. Only the answer to the latest request counts.
void BattleRoom::handOver(Seat& seat, const Message& message) {
  Seat& back = other(seat);
  const bool isLast = seat.pictures > 0 && --seat.pictures == 0;
  if (!isLast || !running() || wayBack.whose != &back) return;
  seat.patience.stop(world.steady(), toDescribe);
  if (!timeIn(message.text, mode == Fight::duel)) {
    if (!wayBack.lags) return breakOff();
    keepBoards();
    return goOn();
  }
  if (wayBack.diceAlone) {
    if (const auto board = boardOf(seat, message.text))
      tell(back, Batch().add(BT_battle::streamdataUser, seat.player, *board + "#"));
    keepBoards();
    return goOn();
  }
  countDoubted(back);
  if (!running()) return;
  if (wayBack.lags) bringBack(back, message.text);
  else wayBack.picture = message.text;
  back.patience.standStill(world.steady());
  if (wayBack.asks) show(back);
}

// Returns a player's board from their own game's snapshot. The server corrects what it knows better: name, trophies and
// lives. None if there are dice that the player didn't bring.
std::optional<std::string> BattleRoom::boardOf(const Seat& seat, std::string_view picture) const {
  constexpr size_t known = 2;  // price and SP come first
  const std::array facts{std::to_string(wayBack.lives), seat.player, seat.setUp->nickname, seat.setUp->trophy};
  auto board = split(split(split(picture, '@')[0], '#')[0], '^');  // owner, deck, dice on the tiles
  auto owner = split(board[0], '&');
  if (board.size() < 3 || owner.size() < known + facts.size()) return {};
  const auto isBrought = [&](std::string_view die) { return brings(seat, readInt(split(die, '&')[0]).value_or(0)); };
  for (const size_t part : {1, 2})
    if (!std::ranges::all_of(record::list(board[part], '|'), isBrought)) return {};
  std::ranges::copy(facts, owner.begin() + known);
  const std::string corrected = join(owner, '&');
  board[0] = corrected;
  return join(board, '^');
}

// Sends the snapshot to both games. Its parts are boards, monsters, projectiles, stage (with the battle time) and things on
// the field.
void BattleRoom::show(Seat& back) {
  const std::string text = std::exchange(wayBack.picture, ""), &painter = other(back).player;
  const auto pieces = split(std::string_view(text), '@');
  wayBack.asks = false;
  wayBack.shown = true;
  std::string state(pieces[3]);
  std::ranges::replace(state, '^', '|');
  const double time = timeIn(text, mode == Fight::duel).value();
  clock.set(time);
  lastAction = 0;
  seeds = newSeeds();  // both games continue with the same random numbers
  const auto paint = [&](Batch& text) -> Batch& {
    constexpr const char* projectiles = "1";
    return text
        .add(timeMessage(), "1", toText(time, "0.#########"))  // all later times count from here
        .add(BT_battle::clearPoolData, "", projectiles)
        .add(BT_battle::streamdataUser, painter, pieces[0])
        .add(BT_battle::streamdataMonster, painter, pieces[1], {"1"})
        .add(BT_battle::streamdataMissile, painter, pieces[2])
        .add(BT_battle::streamdataSubMissileCombine, painter, pieces[4])
        .add(BT_battle::streamdataSubMissile, painter);
  };
  // The game that wrote the snapshot loads it, too, so that both are equal. The returning game gets everything in one batch,
  // because the last message pauses it: nothing may shoot before that.
  Batch again, whole;
  tell(other(back), paint(again));
  tell(back, paint(whole.add(BT_battle::settingseedForSync, "", seeds)).add(BT_battle::updateBossTime, painter, state));
}

// The returning game has loaded the snapshot, so the battle continues.
void BattleRoom::resume(Seat& seat, const Message&) {
  if (seat.presence != Presence::returning || !wayBack.shown) return;
  wayBack = {};
  seat.presence = Presence::playing;
  alone = nullptr;
  seat.knows = true;
  tell(other(seat), Batch().add(BT_battle::settingseedForSync, "", seeds));
  tellBoth(Batch().add(timeMessage(), "1", toText(clock.seconds(), "0.#########")));
  tellMissed(seat);
  seat.reported = false;
  goOn();
  // Behind a message that waits for its battle time, `restart` also makes the game repeat its pending report.
  tell(seat,
       Batch().add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode)).add(BT_battle::restart, seat.player));
  if (isMissing(other(seat))) waitFor(other(seat));  // the other player has left since sending the snapshot
}

void BattleRoom::tellMissed(Seat& seat) {
  for (const Batch& text : std::exchange(seat.missed, {})) tell(seat, text);
}

// Continues the battle after a pause.
void BattleRoom::goOn() {
  clock.run();
  tempo.goOn();
  for (Seat& seat : seats) {
    seat.heard = world.steady();  // games are silent while the battle is paused
    seat.partedSince = 0;
    seat.patience.stop(world.steady());
    if (other(seat).reported && !seat.reported) expectReport(seat);
    if (seat.presence == Presence::playing) tell(seat, Batch().add(BT_battle::restart, seat.player));
  }
}

}  // namespace server
