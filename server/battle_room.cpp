#include "battle_room.h"

#include "engine/format.h"
#include "message.h"
#include "set_up.h"
#include "wave_limits.h"

namespace server {

using enum Totalpacket_type_battle;

constexpr double actionDelay = 0.15;  // seconds; enough for an action to reach both players

BattleRoom::BattleRoom(World& world, int number, int mode, const std::string& first, const std::string& second,
                       bool areFriends)
    : date(world.now()),
      number(number),
      world(world),
      mode(mode),
      areFriends(areFriends),
      seats{Seat{first}, Seat{second}},
      startTime(world.steady()),
      lastChange(startTime),
      clock(world.steady),
      tempo(world.steady, clock) {}

void BattleRoom::dispatch(Message& message, Action action, bool answersWithoutRoom) {
  const auto room = message.world.roomOf(message.player);
  if (!room) {  // games report from battles against the computer, too
    if (answersWithoutRoom) message.reply(battleOverBatch(message.world, message.player));
    return;
  }
  Seat& seat = room->seats[room->seats[0].player != message.player];
  seat.lastHeard = message.world.steady();
  (room.get()->*action)(seat, message);
  seat.stillShowsBattle = message.type == pt_ReturnBackground;
}

const Commands BattleRoom::stageCommands{{pt_MakeRoomBattleServer, inRoom<&BattleRoom::arrive>},
                                         {EnterPVPRoom, inRoom<&BattleRoom::setUp>},
                                         {EnterMultiRoom, inRoom<&BattleRoom::setUp>},
                                         {pt_waitForStart, inRoom<&BattleRoom::report>},
                                         {pt_waitForStart_coop, inRoom<&BattleRoom::report>},
                                         {pt_PrepareWaveStart, inRoom<&BattleRoom::report>},
                                         {pt_PrepareBossSpawn, inRoom<&BattleRoom::report>},
                                         {pt_settingSeed, inRoom<&BattleRoom::report>},
                                         {pt_checkPartnerAllKill, inRoom<&BattleRoom::report>},
                                         {pt_giveUpPvp, inRoom<&BattleRoom::giveUp>},
                                         {pt_changeRoomState, inRoom<&BattleRoom::keepAlive>},
                                         {pt_DamageMeterInfo_Req, inRoom<&BattleRoom::showDamage>},
                                         {pt_Logout, logout}};

Batch BattleRoom::timedBatch() {
  if (stage == Stage::readyToStart) return Batch();  // the battle's clock doesn't run yet
  lastAction = std::max(lastAction, clock.seconds() + actionDelay);
  return Batch(lastAction);
}

// Sends nothing to a player who has already joined another battle.
void BattleRoom::send(Seat& seat, const Batch& batch) {
  const auto latest = world.roomOf(seat.player);
  if (!latest || latest.get() == this) world.connections.send(Channel::battle, seat.player, batch);
}

void BattleRoom::sendToBoth(const Batch& batch) {
  for (Seat& seat : seats) {
    const bool plays = seat.presence == Presence::playing;
    if (plays) send(seat, batch);
    const bool isKept = plays ? playsOutdated(seat) : seat.isUpToDate || seat.presence == Presence::returning;
    if (isKept && seat.missedMessages.size() < maxListSize) seat.missedMessages.push_back(batch);
  }
}

bool BattleRoom::awaits(const std::string& player) const {
  const Seat& seat = seats[seats[0].player != player];
  return awaitsPlayers() && (seat.presence == Presence::expected || (seat.presence == Presence::playing && !seat.setUp));
}

// Games need this before the battle opens, and again after a restart.
Batch BattleRoom::friendMatchNotice() const {
  return areFriends && mode == Fight::duel ? Batch().add(BT_battle::setFriendMatch) : Batch();
}

Batch BattleRoom::joinBatch() const {
  return friendMatchNotice().add(BT_battle::goBattleServer, std::to_string(number),
                                 formatText("1|{0}|{1}|{2}", seats[0].player, mode, seats[1].player));
}

void BattleRoom::arrive(Seat& seat, const Message& message) {
  if (!awaitsPlayers() || message.number(0, Fight::duel, Fight::coop) != mode || parseInt(message.values.at(1)) != number)
    return;
  // True if the phone has reconnected, for instance over another network.
  const bool isBack = std::exchange(seat.presence, Presence::playing) == Presence::playing;
  if (other(seat).presence != Presence::playing) return;
  // Asks for their dice, runes and skills.
  const Batch question = Batch().add(BT_battle::roomUID, "", formatText("{0}|{1}", number, mode));
  if (isBack) return send(seat, question);
  lastChange = world.steady();
  sendToBoth(question);
}

void BattleRoom::setUp(Seat& seat, const Message& message) {
  if (!awaitsPlayers() || seat.presence != Presence::playing) return;
  const auto account = world.accounts.load(seat.player);
  if (!account) return;
  wire::SetUp chosen;
  if (!record::readWhole(message.values, chosen)) throw std::runtime_error("an invalid set-up");
  seat.setUp = std::make_shared<wire::SetUp>(setUpOf(*account, world.content, chosen));
  seat.board = BoardAccount(world.content, *seat.setUp);
  if (!other(seat).setUp) return;
  stage = Stage::readyToStart;
  lastChange = world.steady();
  sendToBoth(openingBatch(stage));
}

// Creates the boards, then tells each side who plays there.
Batch BattleRoom::openingBatch(Stage first) {
  Batch batch = friendMatchNotice();
  batch.add(mode == Fight::duel ? BT_battle::startpvp : BT_battle::startMulti, "", "0");
  for (const Seat& seat : seats) {
    wire::SetUp setUp = *seat.setUp;
    batch.add(mode == Fight::duel ? BT_battle::settingdiceinfoPVP : BT_battle::settingdiceinfoMulti, seat.player,
              setUp.nickname, {setUp.trophy, setUp.castle, record::write(setUp.peerFields(), '|')});
  }
  batch.add(mode == Fight::duel ? BT_battle::setRoomInfoPvP : BT_battle::setRoomInfoMulti, "",
            formatText("{0}#{0}#{1}", number, mode));
  if (first != Stage::reconnect) batch.add(BT_battle::settingseed, "", newSeeds());
  return batch.add(BT_battle::ChangeState, "", formatText("{0}|{1}", first, mode));
}

std::string BattleRoom::newSeeds() {
  std::string seeds;
  for (int i = 0; i < 74; ++i) addItem(seeds, '#', world.randomBelow(10000));
  return formatText("{0}|{1}|1|{2}|2|0", seeds, seats[0].player, seats[1].player);
}

// Each stage ends when both players have reported what it waits for. If one is alone, their report is enough.
void BattleRoom::report(Seat& seat, const Message& message) {
  const auto type = message.type;
  const bool duel = mode == Fight::duel;
  const bool isLate = stage == Stage::bosstime && type == pt_settingSeed;  // the message that spawns the bosses got lost
  const bool awaited = stage == Stage::readyToStart ? type == pt_waitForStart || type == pt_waitForStart_coop
                       : stage == Stage::startwave  ? type == pt_PrepareWaveStart || (!duel && type == pt_PrepareBossSpawn)
                       : stage == Stage::normal     ? type == (duel ? pt_PrepareBossSpawn : pt_checkPartnerAllKill)
                       : stage == Stage::bossspawn  ? type == (duel ? pt_settingSeed : pt_checkPartnerAllKill)
                       : stage == Stage::bosstime   ? type == pt_checkPartnerAllKill || isLate
                                                    : false;
  if (!awaited || seat.presence != Presence::playing) return;
  if (type == pt_settingSeed) {
    seat.bossHealth = std::max<int64_t>(parseLong(message.values.at(0)), 0);
    if (soloPlayer) other(seat).bossHealth = std::max<int64_t>(parseLong(message.values.at(1)), 0);
  }
  if (isLate) return send(seat, bossBatch());
  seat.hasReported = true;
  if (other(seat).hasReported || soloPlayer) proceed(type);
  else setReportDeadline(other(seat));
}

void BattleRoom::proceed(Totalpacket_type_battle reported) {
  switch (reported) {
    case pt_waitForStart:
    case pt_waitForStart_coop: clock.set(0); return changeStage(Stage::startwave, Batch().add(timeMessage(), "1", "0"));
    case pt_PrepareWaveStart: return changeStage(Stage::normal, timedBatch());
    case pt_PrepareBossSpawn: return changeStage(Stage::bossspawn, timedBatch());
    case pt_checkPartnerAllKill: ++wave; return changeStage(Stage::startwave, timedBatch());
    default: sendToBoth(bossBatch()); return enterStage(Stage::bosstime);
  }
}

// The message that spawns the bosses, with the health that each gains. If one player is alone, the absent one comes first,
// as the game expects it.
Batch BattleRoom::bossBatch() {
  const Seat& first = seats[soloPlayer && seats[0].presence == Presence::playing];
  return timedBatch().add(BT_battle::settingBossHP, first.player, std::to_string(first.bossHealth),
                          {std::to_string(other(first).bossHealth)});
}

// The wave number comes first. It waits for its battle time, and so does the stage behind it.
void BattleRoom::changeStage(Stage next, Batch batch) {
  batch.add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode));
  sendToBoth(batch.add(BT_battle::ChangeState, "", formatText("{0}|{1}", next, mode)));
  enterStage(next);
}

void BattleRoom::enterStage(Stage next) {
  stage = next;
  lastChange = world.steady();
  tempo.enterStage(lastAction);
  if (next == Stage::startwave) waveStart = lastChange;
  stageStart = clock.elapsed();
  for (Seat& seat : seats) {
    seat.hasReported = false;
    seat.reportDeadline = 0;
    seat.waitBudget.clearReportDeadline();
    seat.health = {};
    seat.diceDifferSince = 0;
    seat.board.unconfirmed.clear();
    if (next != Stage::startwave) continue;
    seat.board.countedMonsters.clear();
    saveOutcome(seat, Ending::open);  // in case the server stops during the wave
  }
}

void BattleRoom::end(const Batch& batch, const Seat* whoLost) {
  loser = whoLost;
  sendToBoth(batch);
  enterStage(Stage::finish);
  for (Seat& seat : seats) {
    saveOutcome(seat, &seat == loser ? Ending::lost : Ending::won);
    if (seat.presence == Presence::returning) sendToLobby(seat);  // no snapshot will come any more
  }
  if (!clock.isRunning()) resume();  // the end is a timed message, which a paused battle never reaches
}

// Tells the result to a game that still shows the battle as it was before the end.
void BattleRoom::sendResult(Seat& seat) {
  Batch batch;
  batch.add(BT_battle::restart, seat.player).add(BT_battle::setWaveCount, "", formatText("{0}|{1}", wave, mode));
  if (loser) batch.add(BT_battle::giveUp, loser->player);
  else batch.add(BT_battle::ChangeState, "", formatText("{0}|{1}", Stage::finish, mode));
  send(seat, batch);
}

void BattleRoom::saveOutcome(const Seat& seat, Ending ending) {
  // A co-op player is paid for at most this many waves per purchase. Active players of any level buy more than twice as
  // much. A player who fills the board and then idles hardly helps the partner.
  constexpr int wavesPerPurchase = 3;
  if (mode == Fight::duel && areFriends) return;  // duels between friends pay nothing
  if (mode == Fight::duel && ending == Ending::won && world.match.countVictory(seat.player, other(seat).player, world.now()))
    sendToBoth(Batch().addMessageBox("SVR_TEXT_DUELLEDENOUGH"));
  int reached = possibleWaves(world.content, Fight(mode), wave, world.steady() - startTime);
  if (mode == Fight::coop) reached = std::min(reached, wavesPerPurchase * seat.board.purchases);
  world.saveOutcome(seat.player, {mode, ending, reached, other(seat).player, date});
}

void BattleRoom::surrender(const std::string& player) {
  if (isRunning() && mode == Fight::duel)
    end(timedBatch().add(BT_battle::giveUp, player), &seats[seats[0].player != player]);
}

std::string BattleRoom::reconnectData(const std::string& player) const {
  const bool second = seats[0].player != player;
  if (awaitsPlayers()) return "0";
  if (!isRunning() || seats[second].waitBudget.remaining() == 0) return "";
  return formatText("{0}#{1}#1#{2}#{3}", player, seats[!second].player, number, mode);
}

// Shows both players the same damage figures: those of the first complete report.
void BattleRoom::showDamage(Seat& seat, const Message& message) {
  constexpr size_t figures = 50;
  if (stage != Stage::finish || damageShown) return;
  for (size_t i = 0; i < figures; ++i) parseLong(message.values.at(i));
  damageShown = true;
  sendToBoth(Batch().add(BT_battle::CreateDamageMeterInfoPopUp, seat.player, message.text));
}

void BattleRoom::logout(Message& message) {
  if (const auto room = message.world.roomOf(message.player)) room->leave(message.player);
  message.reply(BT_battle::Logout);
}

}  // namespace server
