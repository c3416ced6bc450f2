// Keeps the two games of a battle in sync, and brings back players who lose touch.
//
// Only the games know the state of a battle, not the server. So there are two ways back into it:
//
//   the quick way   The player's game still shows the battle, and the other player hasn't played on alone. The game receives
//                   the messages that it has missed, and continues (returnQuickly).
//   by snapshot     Otherwise, the other player's game describes the battle in a text, the snapshot (returnBySnapshot).
//
// Seat::presence says where a player is, and changes like this:
//
//   expected     -> playing       pt_MakeRoomBattleServer (arrive)
//   playing      -> inBackground  pt_MakeBackGround (enterBackground)
//   playing      -> disconnected  the connection ends (leave). The server also ends it after a long silence or a missed
//                                 deadline (tick).
//   inBackground -> playing       pt_ReturnBackground, the quick way (leaveBackground)
//   inBackground -> returning     pt_ReturnBackground, by snapshot
//   inBackground -> disconnected  the connection ends (leave), or a new one replaces it (reconnect)
//   disconnected -> playing       pt_ReconnectPVPRoom on a new connection, the quick way (rejoin). Just before, the game
//                                 says with pt_ReturnBackground that it still shows the battle.
//   disconnected -> returning     pt_ReconnectPVPRoom on a new connection, by snapshot
//   returning    -> playing       pt_gameRestart: the game has loaded the snapshot (snapshotLoaded)
//   returning    -> disconnected  as from playing, but the other player continues alone at once
//
// pt_ReconnectPVPRoom can also come from a player who still counts as playing or returning, if the server hasn't noticed the
// end of the old connection.
//
// While a player is missing, the battle pauses (pauseFor). After a few seconds, the other one plays on alone
// (continueAlone).
//
// The way back by snapshot has four steps. Steps 1 and 2 run at the same time:
//
//   1. The returning game builds new, empty boards (returnBySnapshot) and says so with pt_pause (boardsReady).
//   2. The battle pauses (requestSnapshot), and the other game sends the snapshot with pt_streamdata (receiveSnapshot). If
//      that player is missing, too, this step waits for them.
//   3. Both games load the snapshot (sendSnapshot).
//   4. The battle continues (snapshotLoaded).
//
// A connected game that is out of sync takes the same way, but plays on until the snapshot arrives (startResync). So does a
// game that has come back the quick way on a new connection, because the old one may have lost messages. If only the other
// player's dice differ, the game receives just those and keeps the rest of its boards.
//
// If neither game has a current copy of the battle, it is aborted (abort). wait_budget.h limits how long a battle waits.
#include "battle_room.h"
#include "engine/format.h"
#include "message.h"
#include "wire/set_up.h"

namespace server {
namespace {

constexpr int maxAbsences = 3;  // after these, the other player plays on alone at once

// All in milliseconds. The server disconnects a player who is silent for too long. Games send something every half second
// while monsters walk, and at least every three seconds otherwise.
constexpr int64_t silenceTimeout = 7000;                            // while the battle runs
constexpr int64_t returnTimeout = 15'000, pausedTimeout = 60'000;   // while a game loads; while the battle is paused
constexpr int64_t joinTimeout = 20'000, sleeperJoinTimeout = 5000;  // for both to arrive; if a phone sleeps
constexpr int64_t maxAbsentWait = 8000, minAbsentWait = 4000;       // at most and at least, before playing on alone
constexpr int64_t loadTimeout = 30'000;                             // to load the battle, once the other player's game has
constexpr int64_t reportTimeout = 20'000;   // to report the end of a stage, once the other player has
constexpr int64_t maxTempoWait = 15'000;    // for which one game waits for a slower one in a stage, at most
constexpr int64_t returnCost = 1000;        // taken from the WaitBudget for a return by snapshot or on a new connection
constexpr int64_t freeSnapshotTime = 3000;  // to send a snapshot; not taken from the WaitBudget

// Returns the battle time in a snapshot, or none if the text isn't a valid snapshot.
std::optional<float> timeIn(std::string_view snapshot, bool duel) {
  constexpr float maxTime = 1e5;
  const auto pieces = split(snapshot, '@');
  if (pieces.size() < 5 || snapshot.find_first_of(",$*") != snapshot.npos) return {};
  const auto time = readFloat(item(item(pieces[3], 4, '^'), duel ? 18 : 19));
  return time && std::abs(*time) < maxTime ? time : std::nullopt;
}

}  // namespace

using enum Totalpacket_type_battle;

const Commands BattleRoom::syncCommands{{settingtime, inRoom<&BattleRoom::keepAlive>},  // needs no answer
                                        {healthCheck, [](Message& message) { message.reply(BT_battle::healthCheckAck); }},
                                        {pt_SetDelayTime, inRoom<&BattleRoom::reportLag>},
                                        {pt_MonsterHPCheckSum, inRoom<&BattleRoom::compareDice>},
                                        {pt_sync, inRoom<&BattleRoom::syncTime>},
                                        {pt_StreamMonstersHPData, inRoom<&BattleRoom::syncMonsters>},
                                        {pt_PingCheck, inRoom<&BattleRoom::ping>},
                                        {pt_Pong, inRoom<&BattleRoom::pong>},
                                        {pt_MakeBackGround, inRoom<&BattleRoom::enterBackground>},
                                        {pt_ReturnBackground, inRoomOrOver<&BattleRoom::leaveBackground>},
                                        {pt_BackGroundCountOver, inRoom<&BattleRoom::countdownEnded>},
                                        {pt_ReconnectPVPRoom, inRoomOrOver<&BattleRoom::rejoin>},
                                        {pt_pause, inRoom<&BattleRoom::boardsReady>},
                                        {pt_streamdata, inRoom<&BattleRoom::receiveSnapshot>},
                                        {pt_gameRestart, inRoom<&BattleRoom::snapshotLoaded>}};

// The text is "wave counter*seconds in the stage*1 in boss time".
void BattleRoom::syncTime(Seat& seat, const Message& message) {
  const auto parts = split(message.text, '*');
  if (parts.size() != 3) throw std::runtime_error("an invalid wave time");
  if (seat.presence != Presence::playing || stage != (parts[2] == "1" ? Stage::bosstime : Stage::normal)) return;
  const bool leadsClock = stage == Stage::normal;  // the server doesn't know exactly when boss time began
  const double wait = tempo.report(indexOf(seat), parseFloat(parts[1]), soloPlayer, leadsClock);
  if (wait > 0) send(seat, Batch().add(BT_battle::streamdataTotalTime, "", toText(wait, "0.###")));
}

// Corrects monsters' health that has drifted apart. Both games report it at the same battle times.
void BattleRoom::syncMonsters(Seat& seat, const Message& message) {
  seat.health = FieldHealth::read(message.values[0]);
  if (soloPlayer || !isRunning() || std::abs(other(seat).health.time - seat.health.time) > 0.01f) return;
  for (Seat& owner : seats) {
    const std::string corrections = owner.health.corrections(other(owner).health);
    if (!corrections.empty())
      send(other(owner), Batch().add(BT_battle::streamMonstersHPData, owner.player,
                                     formatText("0%0%{0}%{1}", owner.health.time, corrections)));
  }
}

// Answers with the seconds since each player was last heard. Games show a red lamp from four seconds on.
void BattleRoom::ping(Seat& seat, const Message&) {
  // The player is on a new connection, but hasn't asked to come back. Hanging up makes the game ask.
  if (isRunning() && seat.presence == Presence::disconnected)
    return world.connections.disconnect(Channel::battle, seat.player);
  tempo.pingSent(indexOf(seat));
  const auto silent = [&](const Seat& player) { return (world.steady() - player.lastHeard) / 1000; };
  send(seat, Batch()
                 .add(BT_battle::pong)
                 .add(BT_battle::ping, seat.player, formatText("{0}#{1}", silent(seat), silent(other(seat)))));
}

// Compares the dice that both games show. Each reports a checksum of its own board and one of the other player's. When a
// boss falls a moment earlier in one game, it may leave different dice there, and only a resync can repair that.
void BattleRoom::compareDice(Seat& seat, const Message& message) {
  constexpr int64_t maxTransit = 5000;  // ms; by then, every message on its way has reached both games
  constexpr int maxInt = std::numeric_limits<int>::max();
  seat.diceChecksum = message.number(0, 0, maxInt);
  const int64_t now = world.steady();
  const bool isSame = !clock.isRunning() || soloPlayer || message.number(1, 0, maxInt) == other(seat).diceChecksum;
  if (isSame) seat.diceDifferSince = 0;
  else if (seat.diceDifferSince == 0) seat.diceDifferSince = now;
  else if (now > seat.diceDifferSince + maxTransit && seat.diceResyncLimit.allows(now)) resyncIfAllowed(seat, true);
}

// Resyncs a game whose boards differ from the other player's, for instance after a network outage.
void BattleRoom::resyncIfAllowed(Seat& seat, bool diceOnly) {
  const bool canResync = canAct(seat) && canAct(other(seat)) && clock.isRunning() && stage != Stage::readyToStart;
  const bool hasTime = seat.waitBudget.remaining() > pausedTimeout / 2;  // the rest is kept for real disconnects
  if (!canResync || !hasTime || !seat.resyncLimit.allows(world.steady())) return;
  startResync(seat, diceOnly);
  // The answer to this second request is ignored: it only makes the outdated game apply its pending messages and pause, too.
  if (diceOnly) sendSnapshotRequest(seat, true);
}

// Requests a snapshot for a player who plays on until it arrives.
void BattleRoom::startResync(Seat& seat, bool diceOnly) {
  requestSnapshot(other(seat), diceOnly);
  resync = {.target = &seat, .whilePlaying = true, .diceOnly = diceOnly, .peerLives = other(seat).board.lives};
  seat.diceDifferSince = 0;
}

// Ends the resync of a player who has played on. Their game keeps its boards. It needs none of the missed messages, because
// it also received them at once.
void BattleRoom::endResync() {
  if (!resync.whilePlaying) return;
  Seat& seat = *std::exchange(resync, {}).target;
  seat.missedMessages.clear();
  other(seat).waitBudget.endWait(world.steady(), freeSnapshotTime);
}

void BattleRoom::enterBackground(Seat& seat, const Message&) {
  if (seat.presence == Presence::playing) markAbsent(seat, Presence::inBackground);
}

void BattleRoom::leaveBackground(Seat& seat, const Message&) {
  if (seat.presence != Presence::inBackground) return;  // on a new connection, pt_ReconnectPVPRoom follows
  if (seat.isUpToDate) returnQuickly(seat);
  else if (isRunning()) returnBySnapshot(seat);
  else sendResult(seat);
}

// The player's game has counted down from five for an absent player.
void BattleRoom::countdownEnded(Seat& seat, const Message&) {
  if (isRunning() && !soloPlayer && isMissing(other(seat)) && world.steady() >= lastChange + minAbsentWait)
    continueAlone(seat);
}

// Lets a player continue for both sides. From now on, the absent player's game is out of date.
void BattleRoom::continueAlone(Seat& seat) {
  countUnconfirmed(other(seat));
  if (!isRunning()) return;
  soloPlayer = &seat;
  other(seat).isUpToDate = false;
  clock.resume();
  seat.lastHeard = world.steady();
  seat.waitBudget.endWait(world.steady());
  for (Seat& each : seats) each.hasReported = false, each.reportDeadline = 0;  // makeSolo makes the game report again
  send(seat, Batch().add(BT_battle::restart, seat.player).add(BT_battle::makeSolo));
}

// Returns the milliseconds within which even the slowest honest game reports the end of the stage. So a player who reports
// too early can't make the other one late. A duel's waves have a fixed length, and its first boss only walks.
int64_t BattleRoom::maxStageTime() const {
  const bool duel = mode == Fight::duel;
  switch (stage) {
    case Stage::startwave: return maxTempoWait + reportTimeout;
    case Stage::normal:
      return duel ? world.content.number(monsterGeneratorTemplate_::DefaultWaveTime, mode) + 2 * maxTempoWait + reportTimeout
                  : 120'000;
    case Stage::bossspawn: return duel ? 0 : 300'000;
    case Stage::bosstime: return duel && wave == 1 ? 90'000 : 300'000;
    default: return 0;
  }
}

// Sets the deadline for a player's report. Without it, an idle player would beat one who gives up. The deadline counts the
// time that the battle runs, so putting the game in the background doesn't give a player more of it.
void BattleRoom::setReportDeadline(Seat& seat) {
  if (seat.presence != Presence::playing) return;
  const int64_t earliest = clock.elapsed() + (stage == Stage::readyToStart ? loadTimeout : reportTimeout);
  if (seat.reportDeadline == 0) seat.reportDeadline = std::max(earliest, stageStart + maxStageTime());
  seat.waitBudget.setReportDeadline(world.steady() + seat.reportDeadline - clock.elapsed());
}

// Pauses the battle for a player who is missing. The other game shows a countdown.
void BattleRoom::pauseFor(Seat& absent) {
  clock.pause();
  lastChange = world.steady();
  send(other(absent), Batch().add(BT_battle::EnemyBackground, "1", std::to_string(absent.absences)));
}

// Handles a player who has gone to the background or lost the connection. The other player waits for a moment, then plays on
// alone. If that player isn't there either, the battle pauses.
void BattleRoom::markAbsent(Seat& seat, Presence how) {
  const bool wasReturning = seat.presence == Presence::returning;
  endResync();
  seat.waitBudget.endWait(world.steady());
  if (wasReturning) resync = {};
  seat.presence = how;
  seat.stillShowsBattle = false;
  ++seat.absences;
  if (!isRunning()) return;
  Seat& peer = other(seat);
  if (peer.presence != Presence::playing) {
    clock.pause();
    lastChange = world.steady();
  } else if (wasReturning || (!soloPlayer && seat.absences > maxAbsences)) {
    continueAlone(peer);
  } else if (!soloPlayer) {
    pauseFor(seat);
  }
}

void BattleRoom::leave(const std::string& player) {
  Seat& seat = seats[seats[0].player != player];
  if (seat.presence == Presence::disconnected) return;
  markAbsent(seat, Presence::disconnected);
  if (awaitsPlayers()) return cancel();
  if (stage == Stage::finish && other(seat).presence == Presence::disconnected) stage = Stage::tolobby;
}

// If the game was in the background, its old connection has ended without the server noticing.
void BattleRoom::reconnect(const std::string& player) {
  Seat& seat = seats[seats[0].player != player];
  if (seat.presence == Presence::inBackground) seat.presence = Presence::disconnected;
}

// Lets a player continue if their game still shows the battle as it was when they left. The game only needs the messages
// that it has missed.
void BattleRoom::returnQuickly(Seat& seat) {
  Seat& peer = other(seat);
  const bool wasAway = std::exchange(seat.presence, Presence::playing) == Presence::inBackground;
  if (!wasAway) seat.waitBudget.reduce(returnCost);
  if (peer.presence == Presence::playing) send(peer, Batch().add(BT_battle::EnemyBackground, "0"));
  sendMissed(seat);
  resume();
  if (!isRunning()) return;
  if (!wasAway) {  // the lost connection may have swallowed the last messages, such as the one that spawns bosses
    const Stage reached = stage == Stage::bosstime ? Stage::bossspawn : stage;
    seat.hasReported = false;
    send(seat, Batch()
                   .add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode))
                   .add(BT_battle::ChangeState, "", formatText("{0}|{1}", reached, mode))
                   .add(BT_battle::restart, seat.player));
  }
  if (peer.presence == Presence::playing) {
    if (!wasAway) startResync(seat);
  } else if (peer.presence == Presence::returning) {
    requestSnapshot(seat);
  } else if (!soloPlayer) {
    pauseFor(peer);
  }
}

// Ends a battle of which no game has a current copy. Both players keep the waves they had reached. A player who was left
// alone has won, unless the other one was coming back.
void BattleRoom::abort() {
  const bool isOpen = !soloPlayer || other(*soloPlayer).presence == Presence::returning;
  stage = Stage::tolobby;
  for (Seat& seat : seats) {
    saveOutcome(seat, isOpen ? Ending::open : &seat == soloPlayer ? Ending::won : Ending::lost);
    send(seat, battleOverBatch(world, seat.player));
  }
}

// Ends a battle that never began. Players who are still there get a computer opponent; those who expected a friend learn
// that nobody came. A sleeping phone receives this when it wakes.
void BattleRoom::cancel() {
  const Batch nobody = Batch().add(BT_battle::Logout).addMessageBox("GM_TEXT_REJECT");
  stage = Stage::tolobby;
  for (const Seat& seat : seats) {
    if (seat.presence == Presence::disconnected) world.match.countNoShow(seat.player, mode, world.steady());
    else if (areFriends) world.connections.send(Channel::match, seat.player, nobody);
    else playWithComputer(world, seat.player, mode);
  }
}

void BattleRoom::tick() {
  const int64_t now = world.steady();
  const auto sleeps = [&](const Seat& seat) {
    return seat.presence == Presence::expected && !world.connections.isInForeground(seat.player);
  };
  const bool anySleeps = std::ranges::any_of(seats, sleeps);
  if (awaitsPlayers() && now > lastChange + (anySleeps ? sleeperJoinTimeout : joinTimeout)) {
    // If one player's phone sleeps, only that player is blamed: the other one may have been on the way.
    for (const Seat& seat : seats)
      if (anySleeps ? sleeps(seat) : seat.presence == Presence::expected || (other(seat).setUp && !seat.setUp))
        world.match.countNoShow(seat.player, mode, now);
    return cancel();
  }
  const auto absent = std::ranges::count_if(seats, [](const Seat& seat) { return seat.presence != Presence::playing; });
  if (absent == 2 && now > lastChange + pausedTimeout) isRunning() ? abort() : void(stage = Stage::tolobby);
  if (!isRunning()) return;
  for (Seat& seat : seats) {
    const Seat& peer = other(seat);
    if (seat.waitBudget.hasRunOut(now)) {
      seat.reportDeadline = 0;  // a new deadline after the return
      if (stage == Stage::readyToStart) world.match.countNoShow(seat.player, mode, now);
      world.connections.disconnect(Channel::battle, seat.player);
    } else if (seat.presence == Presence::playing) {
      const bool isActive = (clock.isRunning() && stage != Stage::readyToStart) || seat.waitBudget.isPausing();
      if (now > seat.lastHeard + (isActive ? silenceTimeout : pausedTimeout))
        world.connections.disconnect(Channel::battle, seat.player);
      else if (!soloPlayer && isMissing(peer) && now > lastChange + maxAbsentWait) continueAlone(seat);
    } else if (seat.presence == Presence::returning && peer.presence == Presence::playing &&
               now > seat.lastHeard + returnTimeout) {
      world.connections.disconnect(Channel::battle, seat.player);  // the other player doesn't wait for a dead game
    }
  }
}

// Lets a player with a new connection back into the battle. If their game still shows the battle and is up to date, they
// continue without waiting for a snapshot. If they had to wait for one, the other player could leave a duel undecided by
// never sending it.
void BattleRoom::rejoin(Seat& seat, const Message& message) {
  const auto asked = record::read<wire::SetUp>(message.values);
  if (!isRunning() || parseInt(asked.room) != number || !seat.setUp) return sendToLobby(seat);
  tempo.reconnect(indexOf(seat));
  seat.pendingSnapshots = 0;
  endResync();
  seat.waitBudget.endWait(world.steady());  // the server may not have noticed the end of the old connection
  if (seat.waitBudget.remaining() == 0) {
    if (!isMissing(seat)) markAbsent(seat, Presence::disconnected);
    return other(seat).presence == Presence::returning ? abort() : sendToLobby(seat);
  }
  const bool loads = stage == Stage::readyToStart && other(seat).presence == Presence::playing;
  if (seat.isUpToDate && seat.stillShowsBattle && !loads) return returnQuickly(seat);
  returnBySnapshot(seat);
}

// Starts the way back by snapshot. `snapshot` is empty if the server must still request it.
void BattleRoom::returnBySnapshot(Seat& seat, std::string_view snapshot) {
  seat.waitBudget.reduce(returnCost);
  seat.isUpToDate = false;
  const Seat& peer = other(seat);
  if (!peer.isUpToDate || (peer.waitBudget.remaining() == 0 && isMissing(peer)))
    return abort();  // no game can send a snapshot
  seat.presence = Presence::returning;
  resync = {.target = &seat, .snapshot = std::string(snapshot)};
  send(seat, openingBatch(Stage::reconnect));
  if (snapshot.empty() && peer.presence == Presence::playing) requestSnapshot(other(seat));
}

// The lobby shows how the battle ended if it pays something. Otherwise, a message box says that it is over.
Batch BattleRoom::battleOverBatch(World& world, const std::string& player) {
  constexpr const char* lobby = "3";
  Batch batch = Batch().add(BT_battle::changeUI, "", lobby);
  if (!world.hasUnpaidOutcome(player)) batch.addMessageBox("SVR_TEXT_BATTLEOVER");
  return batch;
}

void BattleRoom::sendToLobby(Seat& seat) {
  seat.presence = Presence::disconnected;
  send(seat, battleOverBatch(world, seat.player));
}

// The returning game has built its boards and waits for the snapshot.
void BattleRoom::boardsReady(Seat& seat, const Message& message) {
  if (seat.presence != Presence::returning || message.text != "0") return;
  resync.isReady = true;
  if (!resync.snapshot.empty()) sendSnapshot(seat);
}

// Pauses the battle until this player's game has sent a snapshot.
void BattleRoom::requestSnapshot(Seat& from, bool diceOnly) {
  clock.pause();
  other(from).lastHeard = world.steady();
  other(from).missedMessages.clear();
  // An earlier request may be pending, if the other player has reconnected again before the snapshot came.
  from.waitBudget.endWait(world.steady(), freeSnapshotTime);
  from.waitBudget.startWait(world.steady());
  sendSnapshotRequest(from, diceOnly);
}

// Asks a game for a snapshot. The game first applies every message it has received.
void BattleRoom::sendSnapshotRequest(Seat& seat, bool diceOnly) {
  constexpr const char* boards = "1";
  ++seat.pendingSnapshots;
  send(seat, Batch().add(BT_battle::streamdatareq, "", diceOnly ? boards : "").add(BT_battle::pause));
}

bool BattleRoom::awaitsSnapshot(const std::string& player) const {
  return seats[seats[0].player != player].pendingSnapshots > 0;
}

// Receives a snapshot, perhaps before the returning game has built its boards. Only the answer to the latest request counts.
void BattleRoom::receiveSnapshot(Seat& seat, const Message& message) {
  Seat& back = other(seat);
  const bool isLatestAnswer = seat.pendingSnapshots > 0 && --seat.pendingSnapshots == 0;
  if (!isLatestAnswer || !isRunning() || resync.target != &back) return;
  seat.waitBudget.endWait(world.steady(), freeSnapshotTime);
  if (!timeIn(message.text, mode == Fight::duel)) {
    if (!resync.whilePlaying) return abort();
    endResync();
    return resume();
  }
  if (resync.diceOnly) {
    if (const auto board = boardOf(seat, message.text))
      send(back, Batch().add(BT_battle::streamdataUser, seat.player, *board + "#"));
    endResync();
    return resume();
  }
  countUnconfirmed(back);
  if (!isRunning()) return;
  if (resync.whilePlaying) returnBySnapshot(back, message.text);
  else resync.snapshot = message.text;
  back.waitBudget.startWait(world.steady());
  if (resync.isReady) sendSnapshot(back);
}

// Returns a player's board from their own game's snapshot. The server corrects what it knows better: name, trophies and
// lives. None if there are dice that the player didn't bring.
std::optional<std::string> BattleRoom::boardOf(const Seat& seat, std::string_view snapshot) const {
  constexpr size_t known = 2;  // price and SP come first
  const std::array facts{std::to_string(resync.peerLives), seat.player, seat.setUp->nickname, seat.setUp->trophy};
  auto board = split(split(split(snapshot, '@')[0], '#')[0], '^');  // owner, deck, dice on the tiles
  auto owner = split(board[0], '&');
  if (board.size() < 3 || owner.size() < known + facts.size()) return {};
  const auto isBrought = [&](std::string_view die) { return hasInDeck(seat, readInt(split(die, '&')[0]).value_or(0)); };
  for (const size_t part : {1, 2})
    if (!std::ranges::all_of(record::list(board[part], '|'), isBrought)) return {};
  std::ranges::copy(facts, owner.begin() + known);
  const std::string corrected = join(owner, '&');
  board[0] = corrected;
  return join(board, '^');
}

// Sends the snapshot to both games. Its parts are boards, monsters, projectiles, stage (with the battle time) and things on
// the field.
void BattleRoom::sendSnapshot(Seat& back) {
  const std::string text = std::exchange(resync.snapshot, ""), &sender = other(back).player;
  const auto pieces = split(std::string_view(text), '@');
  resync.isReady = false;
  resync.isSent = true;
  std::string state(pieces[3]);
  std::ranges::replace(state, '^', '|');
  const double time = timeIn(text, mode == Fight::duel).value();
  clock.set(time);
  lastAction = 0;
  seeds = newSeeds();  // both games continue with the same random numbers
  const auto addSnapshot = [&](Batch& batch) -> Batch& {
    constexpr const char* projectiles = "1";
    return batch
        .add(timeMessage(), "1", toText(time, "0.#########"))  // all later times count from here
        .add(BT_battle::clearPoolData, "", projectiles)
        .add(BT_battle::streamdataUser, sender, pieces[0])
        .add(BT_battle::streamdataMonster, sender, pieces[1], {"1"})
        .add(BT_battle::streamdataMissile, sender, pieces[2])
        .add(BT_battle::streamdataSubMissileCombine, sender, pieces[4])
        .add(BT_battle::streamdataSubMissile, sender);
  };
  // The game that wrote the snapshot loads it, too, so that both are equal. The returning game gets everything in one batch,
  // because the last message pauses it: nothing may shoot before that.
  Batch again, whole;
  send(other(back), addSnapshot(again));
  send(back, addSnapshot(whole.add(BT_battle::settingseedForSync, "", seeds)).add(BT_battle::updateBossTime, sender, state));
}

// The returning game has loaded the snapshot, so the battle continues.
void BattleRoom::snapshotLoaded(Seat& seat, const Message&) {
  if (seat.presence != Presence::returning || !resync.isSent) return;
  resync = {};
  seat.presence = Presence::playing;
  soloPlayer = nullptr;
  seat.isUpToDate = true;
  send(other(seat), Batch().add(BT_battle::settingseedForSync, "", seeds));
  sendToBoth(Batch().add(timeMessage(), "1", toText(clock.seconds(), "0.#########")));
  sendMissed(seat);
  seat.hasReported = false;
  resume();
  // Behind a message that waits for its battle time, `restart` also makes the game repeat its pending report.
  send(seat,
       Batch().add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode)).add(BT_battle::restart, seat.player));
  if (isMissing(other(seat))) pauseFor(other(seat));  // the other player has left since sending the snapshot
}

void BattleRoom::sendMissed(Seat& seat) {
  for (const Batch& batch : std::exchange(seat.missedMessages, {})) send(seat, batch);
}

// Continues the battle after a pause.
void BattleRoom::resume() {
  clock.resume();
  tempo.resume();
  for (Seat& seat : seats) {
    seat.lastHeard = world.steady();  // a game may have been silent during the pause
    seat.diceDifferSince = 0;
    seat.waitBudget.endWait(world.steady());
    if (other(seat).hasReported && !seat.hasReported) setReportDeadline(seat);
    if (seat.presence == Presence::playing) send(seat, Batch().add(BT_battle::restart, seat.player));
  }
}

}  // namespace server
