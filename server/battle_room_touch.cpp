// Two machines keep step; one loses touch, and comes back.
#include "battle_room.h"
#include "engine/format.h"
#include "message.h"
#include "wire/set_up.h"

namespace server {
namespace {

constexpr int mostAbsences = 3;  // for which the other one waits

// In milliseconds. After a silence the player is hung up: games say something every half second while monsters walk, and
// every three seconds at least.
constexpr int64_t silence = 7000;                                        // whoever isn't heard can't defend themselves
constexpr int64_t silenceToReturn = 15'000, longSilence = 60'000;        // while a game loads or stands still
constexpr int64_t patienceToOpen = 20'000, patienceWithSleepers = 5000;  // whose phone slept when the battle was found
constexpr int64_t patienceWithAbsent = 8000, leastPatience = 4000;       // the players' games count to five
constexpr int64_t toLoad = 30'000;                                       // longer than the other one's game
constexpr int64_t toReport = 20'000;                                     // far more than a machine is behind the other one
constexpr int64_t toWait = 15'000;        // for a slower machine, in a stage; the next one may begin so late
constexpr int64_t shortestReturn = 1000;  // so much of a player's time is gone with each
constexpr int64_t toDescribe = 3000;      // over a bad line: it costs whoever describes the battle none of their time

// The battle's clock, as a game has described it. None: that is no description.
std::optional<float> timeIn(std::string_view picture, bool duel) {
  constexpr float longest = 1e5;
  const auto pieces = split(picture, '@');
  if (pieces.size() < 5 || picture.find_first_of(",$*") != picture.npos) return {};
  const auto time = readFloat(item(item(pieces[3], 4, '^'), duel ? 18 : 19));
  return time && std::abs(*time) < longest ? time : std::nullopt;
}

}  // namespace

using enum Totalpacket_type_battle;

const Commands BattleRoom::touch{{settingtime, inRoom<&BattleRoom::signOfLife>},  // the clock came with the first wave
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

// "wave counter*seconds in the stage*1 in boss time"
void BattleRoom::syncTime(Seat& seat, const Message& message) {
  const auto parts = split(message.text, '*');
  if (parts.size() != 3) throw std::runtime_error("no time of a wave");
  if (seat.presence != Presence::playing || stage != (parts[2] == "1" ? Stage::bosstime : Stage::normal)) return;
  const bool leadsClock = stage == Stage::normal;  // nobody knows when exactly boss time began
  const double wait = tempo.report(placeOf(seat), parseFloat(parts[1]), alone, leadsClock);
  if (wait > 0) tell(seat, Batch().add(BT_battle::streamdataTotalTime, "", toText(wait, "0.###")));
}

// Both tell it at the same instants.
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

// Tells for how many seconds each of them has been silent: games show a red lamp from four on.
void BattleRoom::ping(Seat& seat, const Message&) {
  if (running() && seat.presence == Presence::gone)  // its connection was another one: it must ask for the way back
    return world.connections.hangUp(Channel::battle, seat.player);
  tempo.ask(placeOf(seat));
  const auto silent = [&](const Seat& player) { return (world.steady() - player.heard) / 1000; };
  tell(seat, Batch()
                 .add(BT_battle::pong)
                 .add(BT_battle::ping, seat.player, formatText("{0}#{1}", silent(seat), silent(other(seat)))));
}

// Each machine tells which dice it shows, its own and the other player's. What a boss does to them may differ when it fell a
// moment earlier here than there, and nothing else would bring them together again.
void BattleRoom::compareDice(Seat& seat, const Message& message) {
  constexpr int64_t longest = 5000;  // ms in which all that is under way has reached both
  constexpr int most = std::numeric_limits<int>::max();
  seat.dice = message.number(0, 0, most);
  const int64_t now = world.steady();
  const bool isAlike = !clock.runs() || alone || message.number(1, 0, most) == other(seat).dice;
  if (isAlike) seat.partedSince = 0;
  else if (seat.partedSince == 0) seat.partedSince = now;
  else if (now > seat.partedSince + longest && seat.parting.allows(now)) catchUp(seat, true);
}

// A machine whose boards have parted, as behind a silence of the network, takes over how the battle stands on the other one,
// as if it had been away, and plays on until that is described.
void BattleRoom::catchUp(Seat& seat, bool diceAlone) {
  const bool isFight = acts(seat) && acts(other(seat)) && clock.runs() && stage != Stage::readyToStart;
  const bool hasTime = seat.patience.left() > longSilence / 2;  // the rest is for when it must come back
  if (!isFight || !hasTime || !seat.lagging.allows(world.steady())) return;
  renewBoards(seat, diceAlone);
  if (diceAlone) describe(seat, true);  // whose answer nobody needs: it stands still with the other one, and has done all
}

void BattleRoom::renewBoards(Seat& seat, bool diceAlone) {
  requestPicture(other(seat), diceAlone);
  wayBack = {.whose = &seat, .lags = true, .diceAlone = diceAlone, .lives = other(seat).board.lives};
  seat.partedSince = 0;
}

// Who lags goes on as it is: it has been told all.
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
  if (seat.presence != Presence::away) return;  // on a new connection: it asks for the way back next
  if (seat.knows) goOnWith(seat);
  else if (running()) bringBack(seat);
  else tellEnd(seat);
}

void BattleRoom::goOnAlone(Seat& seat, const Message&) {
  if (running() && !alone && isMissing(other(seat)) && world.steady() >= changed + leastPatience) playAlone(seat);
}

void BattleRoom::playAlone(Seat& seat) {
  countDoubted(other(seat));
  if (!running()) return;
  alone = &seat;
  other(seat).knows = false;
  clock.run();
  seat.heard = world.steady();
  seat.patience.stop(world.steady());
  for (Seat& each : seats) each.reported = false, each.due = 0;  // it is said again
  tell(seat, Batch().add(BT_battle::restart, seat.player).add(BT_battle::makeSolo));
}

// In which the slowest honest game has reported that the stage is over, however its monsters were held up: nobody makes the
// other one late by saying so at once. A duel's waves have their time, and its first boss does nothing but walk.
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

// Who is here and does nothing would else win against who gives up. The time runs with the battle: nobody prolongs it by
// looking away.
void BattleRoom::expectReport(Seat& seat) {
  if (seat.presence != Presence::playing) return;
  const int64_t least = clock.ran() + (stage == Stage::readyToStart ? toLoad : toReport);
  if (seat.due == 0) seat.due = std::max(least, stageBegan + longestStage());
  seat.patience.expectReport(world.steady() + seat.due - clock.ran());
}

void BattleRoom::waitFor(Seat& absent) {
  clock.stop();
  changed = world.steady();
  tell(other(absent), Batch().add(BT_battle::EnemyBackground, "1", std::to_string(absent.absences)));
}

// Who is left waits for a moment and then plays on alone. With nobody left the battle stands still.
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

// A game in the background was on another connection, whose end nobody has heard.
void BattleRoom::reconnect(const std::string& player) {
  Seat& seat = seats[seats[0].player != player];
  if (seat.presence == Presence::away) seat.presence = Presence::gone;
}

// Its machine shows the battle as it stood when it left.
void BattleRoom::goOnWith(Seat& seat) {
  Seat& peer = other(seat);
  const bool wasAway = std::exchange(seat.presence, Presence::playing) == Presence::away;
  if (!wasAway) seat.patience.shorten(shortestReturn);
  if (peer.presence == Presence::playing) tell(peer, Batch().add(BT_battle::EnemyBackground, "0"));
  tellMissed(seat);
  goOn();
  if (!running()) return;
  if (!wasAway) {  // what was said last may have been lost with the connection, also that bosses come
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

// Nobody can say any more how the battle stood. Both keep what they had reached, and who was left alone has won, unless the
// other one wanted to come back.
void BattleRoom::breakOff() {
  const bool isOpen = !alone || other(*alone).presence == Presence::returning;
  stage = Stage::tolobby;
  for (Seat& seat : seats) {
    keepOutcome(seat, isOpen ? Ending::open : &seat == alone ? Ending::won : Ending::lost);
    tell(seat, refusal(world, seat.player));
  }
}

// The battle never began: who still wants one gets the computer, and who wanted a friend is told that there is none. A phone
// that sleeps hears it when it wakes.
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
    for (const Seat& seat : seats)  // the other one may have been on the way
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
      seat.due = 0;                                                                    // once more
      if (stage == Stage::readyToStart) world.match.stayAway(seat.player, mode, now);  // like who doesn't come
      world.connections.hangUp(Channel::battle, seat.player);
    } else if (seat.presence == Presence::playing) {
      const bool isActive = (clock.runs() && stage != Stage::readyToStart) || seat.patience.standsStill();
      if (now > seat.heard + (isActive ? silence : longSilence)) world.connections.hangUp(Channel::battle, seat.player);
      else if (!alone && isMissing(peer) && now > changed + patienceWithAbsent) playAlone(seat);
    } else if (seat.presence == Presence::returning && peer.presence == Presence::playing &&
               now > seat.heard + silenceToReturn) {
      world.connections.hangUp(Channel::battle, seat.player);  // nobody stands still for a game that is dead
    }
  }
}

// Whose game still shows the battle goes on with it, until a picture is there or for good: nobody leaves a duel undecided by
// telling nothing.
void BattleRoom::comeBack(Seat& seat, const Message& message) {
  const auto asked = record::read<wire::SetUp>(message.values);
  if (!running() || parseInt(asked.room) != number || !seat.setUp) return refuse(seat);
  tempo.reconnect(placeOf(seat));
  seat.pictures = 0;
  keepBoards();
  seat.patience.stop(world.steady());  // the last connection may have ended without a word
  if (seat.patience.left() == 0) {
    if (!isMissing(seat)) miss(seat, Presence::gone);
    return other(seat).presence == Presence::returning ? breakOff() : refuse(seat);
  }
  const bool loads = stage == Stage::readyToStart && other(seat).presence == Presence::playing;
  if (seat.knows && seat.kept && !loads) return goOnWith(seat);
  bringBack(seat);
}

void BattleRoom::bringBack(Seat& seat, std::string_view picture) {
  seat.patience.shorten(shortestReturn);
  seat.knows = false;
  const Seat& peer = other(seat);
  if (!peer.knows || (peer.patience.left() == 0 && isMissing(peer))) return breakOff();  // nobody will describe the battle
  seat.presence = Presence::returning;
  wayBack = {.whose = &seat, .picture = std::string(picture)};
  tell(seat, opening(Stage::reconnect));
  if (picture.empty() && peer.presence == Presence::playing) requestPicture(other(seat));
}

// How it ended the lobby says, if it pays.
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

void BattleRoom::askForPicture(Seat& seat, const Message& message) {
  if (seat.presence != Presence::returning || message.text != "0") return;
  wayBack.asks = true;
  if (!wayBack.picture.empty()) show(seat);
}

void BattleRoom::requestPicture(Seat& from, bool diceAlone) {
  clock.stop();
  other(from).heard = world.steady();
  other(from).missed.clear();
  from.patience.stop(world.steady(), toDescribe);  // the other one has asked again before it could answer
  from.patience.standStill(world.steady());
  describe(from, diceAlone);
}

// Its machine first does all that it was told until now.
void BattleRoom::describe(Seat& seat, bool diceAlone) {
  constexpr const char* boards = "1";
  ++seat.pictures;
  tell(seat, Batch().add(BT_battle::streamdatareq, "", diceAlone ? boards : "").add(BT_battle::pause));
}

bool BattleRoom::awaitsPicture(const std::string& player) const { return seats[seats[0].player != player].pictures > 0; }

// It may come before the boards stand that it is for. Only the last one counts that was asked for.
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

// As their own game describes it, but for what the server knows better: who they are and which lives they had. None: there
// are dice that they didn't bring.
std::optional<std::string> BattleRoom::boardOf(const Seat& seat, std::string_view picture) const {
  constexpr size_t known = 2;  // the place behind price and SP
  const std::array facts{std::to_string(wayBack.lives), seat.player, seat.setUp->nickname, seat.setUp->trophy};
  auto board = split(split(split(picture, '@')[0], '#')[0], '^');  // who owns it, their deck, what stands on the tiles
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

// Six pieces: boards, monsters, shots, stage, things on the field, time. The stage holds the battle's clock.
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
  seeds = newSeeds();  // chance goes on alike for both
  const auto paint = [&](Batch& text) -> Batch& {
    constexpr const char* projectiles = "1";
    return text
        .add(timeMessage(), "1", toText(time, "0.#########"))  // all that follows counts from it
        .add(BT_battle::clearPoolData, "", projectiles)
        .add(BT_battle::streamdataUser, painter, pieces[0])
        .add(BT_battle::streamdataMonster, painter, pieces[1], {"1"})
        .add(BT_battle::streamdataMissile, painter, pieces[2])
        .add(BT_battle::streamdataSubMissileCombine, painter, pieces[4])
        .add(BT_battle::streamdataSubMissile, painter);
  };
  // Who wrote it takes it over as well: now both are equal. The one who is back gets all in one text, since the last message
  // lets the battle stand: nobody shoots before.
  Batch again, whole;
  tell(other(back), paint(again));
  tell(back, paint(whole.add(BT_battle::settingseedForSync, "", seeds)).add(BT_battle::updateBossTime, painter, state));
}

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
  // Behind a message that waits for its time, this makes the game report what its stage waits for.
  tell(seat,
       Batch().add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode)).add(BT_battle::restart, seat.player));
  if (isMissing(other(seat))) waitFor(other(seat));  // who has described the battle, and left
}

void BattleRoom::tellMissed(Seat& seat) {
  for (const Batch& text : std::exchange(seat.missed, {})) tell(seat, text);
}

void BattleRoom::goOn() {
  clock.run();
  tempo.goOn();
  for (Seat& seat : seats) {
    seat.heard = world.steady();  // a battle that stands still has nothing to say
    seat.partedSince = 0;
    seat.patience.stop(world.steady());
    if (other(seat).reported && !seat.reported) expectReport(seat);
    if (seat.presence == Presence::playing) tell(seat, Batch().add(BT_battle::restart, seat.player));
  }
}

}  // namespace server
