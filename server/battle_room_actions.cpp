// What players do on their boards.
#include "battle_room.h"
#include "coop.h"
#include "engine/format.h"
#include "message.h"
#include "wave_limits.h"
#include "wire/laid_object.h"
#include "wire/set_up.h"

namespace server {
namespace {

// Returns the most SP that a monster of this wave pays.
int64_t maxMonsterSP(const Content& content, int mode, int wave) {
  int64_t limit = 0;
  for (int row = 1; row <= content.rows(Table::MonsterTemplate); ++row) {
    if (content.number(monsterTemplate_::MonsterGroup, row) != (mode == Fight::duel ? 1 : 2)) continue;
    const int64_t every = std::max<int64_t>(content.number(monsterTemplate_::SP_Interval_Wave, row), 1);
    limit = std::max(limit, content.number(monsterTemplate_::Default_DropSP, row) +
                                (wave - 1) / every * content.number(monsterTemplate_::Wave_Increase_SP, row));
  }
  return limit;
}

}  // namespace

using enum Totalpacket_type_battle;

const Commands BattleRoom::actionCommands{{ActionButton, inRoom<&BattleRoom::summon>},
                                          {combinemonster, inRoom<&BattleRoom::combine>},
                                          {PowerUp, inRoom<&BattleRoom::powerUp>},
                                          {FireSpecialSkill, inRoom<&BattleRoom::fireSkill>},
                                          {BuffUp_SP, inRoom<&BattleRoom::gainSP>},
                                          {killmonster, inRoom<&BattleRoom::onMonsterGone>},
                                          {killmonsterMulti, inRoom<&BattleRoom::onMonsterGone>},
                                          {pt_MonsterTeleport, inRoom<&BattleRoom::teleport>},
                                          {pt_CopySpawnRune, inRoom<&BattleRoom::copyRune>},
                                          {pt_installSubMissile, inRoom<&BattleRoom::install>},
                                          {pt_removeSubMissile, inRoom<&BattleRoom::removeInstalled>},
                                          {pt_SendEmoticon, inRoom<&BattleRoom::emoticon>},
                                          {pt_battleChat, inRoom<&BattleRoom::chat>}};

Batch& BattleRoom::addSP(Batch& batch, const Seat& seat) const {
  return batch.add(BT_battle::updateCharacter, seat.player, formatText("2|{0}|{1}", seat.board.sp, mode))
      .add(BT_battle::UIUpdatesp, seat.player, std::to_string(mode));
}

void BattleRoom::summon(Seat& seat, const Message& message) {
  const int tile = message.number(0, 0, lastTile);
  Batch batch = timedBatch();
  const bool allowed = canAct(seat) && seat.board.summon();
  if (allowed) batch.add(BT_battle::updateCharacter, seat.player, formatText("1|{0}|{1}", seat.board.price, mode));
  const int slot = allowed ? world.randomBelow(lastSlot + 1) : -1;
  sendToBoth(addSP(batch, seat)
                 .add(BT_battle::newCharacter, seat.player,
                      formatText("{0}|{1}|{2}|{3}", tile, slot, mode, world.randomBelow(1'000'000))));
}

bool BattleRoom::hasInDeck(const Seat& seat, int kind) {
  return std::ranges::count(seat.setUp->dice, kind, &wire::SetUp::Die::kind) > 0;
}

// The values are target, new kind, its star and dragged tile. A dragged tile of -1 means that the die changes by itself; -2
// means that two dice swap, and the kind is a tile.
void BattleRoom::combine(Seat& seat, const Message& message) {
  constexpr int swap = -2;
  const int target = message.number(0, 0, lastTile), dragged = message.number(3, swap, lastTile);
  const int kind =
      dragged == swap ? message.number(1, 0, lastTile) : message.number(1, 1, world.content.rows(Table::DiceTemplate));
  const int star = message.number(2, 0, maxStars);
  if (!canAct(seat) || target == dragged || (dragged != swap && !hasInDeck(seat, kind))) return;
  sendToBoth(timedBatch().add(
      BT_battle::combinemonster, seat.player,
      formatText("{0}|{1}|{2}|{3}|{4}|{5}", target, kind, star, dragged, mode, world.randomBelow(1'000'000))));
}

// The game has already paid and levelled up. If that wasn't allowed, the answer corrects it.
void BattleRoom::powerUp(Seat& seat, const Message& message) {
  const int slot = message.number(0, 0, lastSlot), wanted = message.number(1, 1, maxPowerLevel);
  if (canAct(seat)) seat.board.levelUp(slot, wanted);
  Batch batch = timedBatch();
  sendToBoth(addSP(batch, seat)
                 .add(BT_battle::powerup, seat.player,
                      formatText("{0}|{1}|{2}", slot, seat.board.powerLevels[size_t(slot)], mode)));
}

void BattleRoom::fireSkill(Seat& seat, const Message& message) {
  const int slot = message.number(0, 0, lastSlot);
  if (!canAct(seat) || !seat.skillLimit.allows(world.steady())) return;
  sendToBoth(timedBatch().add(BT_battle::fireSpcialSkill, seat.player, formatText("{0}|{1}", slot, mode)));
}

// A second value after the amount gives the SP to the player who has left.
void BattleRoom::gainSP(Seat& seat, const Message& message) {
  const int amount = message.number(0, 0, 10'000);
  const bool forAbsent = message.values.size() > 1;
  if (!canAct(seat) || (forAbsent && !soloPlayer)) return;
  Seat& side = forAbsent ? other(seat) : seat;
  side.board.earn(amount, (world.steady() - startTime) / 1000);
  Batch batch = timedBatch();
  sendToBoth(addSP(batch, side));
}

// Both games report each monster. What counts is the report from the player on whose board it walked.
void BattleRoom::onMonsterGone(Seat& seat, const Message& message) {
  const int serial = parseInt(message.values.at(0));
  const BoardAccount::MonsterResult result{message.number(1, 0, int(maxMonsterSP(world.content, mode, wave))),
                                           message.number(2, 0, 10)};
  const bool own = message.number(4, 0, 1) == 1;
  Seat& side = own ? seat : other(seat);
  if (!canAct(seat)) return;
  if (own || soloPlayer) {
    constexpr int seriousWave = 10;  // beginners reach about wave 15
    countMonster(side, serial, result);
    const bool hasLostEarly = own && !isRunning() && mode == Fight::coop && wave < seriousWave;
    if (hasLostEarly && !areFriends) world.match.countNoShow(seat.player, mode, world.steady());
    return;
  }
  const bool isCounted = side.board.countedMonsters.contains(serial);
  if (!isCounted && side.board.unconfirmed.size() < maxListSize) side.board.unconfirmed.emplace(serial, result);
  if (isCounted && mode == Fight::coop && result.livesLost > 0)
    send(seat, Batch().add(BT_battle::releaseWillDie));  // it cost no life on its own board
}

void BattleRoom::countMonster(Seat& side, int serial, BoardAccount::MonsterResult result) {
  const auto [reward, livesLost] = result;
  const int64_t limit = maxMonsters(world.content, Fight(mode), wave, world.steady() - waveStart);
  if (int64_t(side.board.countedMonsters.size()) >= limit || !side.board.countedMonsters.insert(serial).second) return;
  const auto unconfirmed = side.board.unconfirmed.extract(serial);
  Batch batch = timedBatch();
  batch.add(BT_battle::monsterkill, side.player, std::to_string(serial), {"True", std::to_string(livesLost)});
  side.board.sp += reward;
  addSP(batch, side);
  if (mode == Fight::coop) {
    other(side).board.sp += reward;
    addSP(batch, other(side));
    if (livesLost > 0) return end(batch.add(BT_battle::ChangeState, "", formatText("{0}|{1}", Stage::finish, mode)));
    if (unconfirmed && unconfirmed.mapped().livesLost > 0) batch.add(BT_battle::releaseWillDie);
    return sendToBoth(batch);
  }
  if (!soloPlayer) batch.add(BT_battle::spawnmonster, other(side).player);
  if (livesLost > 0) {
    side.board.lives -= livesLost;
    batch.add(BT_battle::HeartBreak, side.player, formatText("{0}|{1}", livesLost, mode));
    if (side.board.lives <= 0)
      return end(batch.add(BT_battle::ChangeState, "", formatText("{0}|{1}", Stage::finish, mode)), &side);
  }
  sendToBoth(batch);
}

// Counts monsters that only the other player's game has reported. This side's game won't report them any more, because it
// takes over the other one's view. A player who is present loses no lives this way.
void BattleRoom::countUnconfirmed(Seat& side) {
  for (const auto& [serial, result] : std::exchange(side.board.unconfirmed, {})) {
    if (!isRunning()) return;
    const bool isSpared = side.presence == Presence::playing && result.livesLost > 0;
    countMonster(side, serial, isSpared ? BoardAccount::MonsterResult{result.reward} : result);
    if (isSpared && mode == Fight::coop) send(other(side), Batch().add(BT_battle::releaseWillDie));
  }
}

void BattleRoom::teleport(Seat& seat, const Message& message) {
  const int serial = parseInt(message.values.at(0));
  const bool own = parseBool(message.values.at(1));
  if (canAct(seat))
    sendToBoth(timedBatch().add(BT_battle::MonsterTeleport, seat.player, formatText("{0}|{1}|{2}", serial, own, mode)));
}

void BattleRoom::copyRune(Seat& seat, const Message& message) {
  const int tile = message.number(0, 0, lastTile);
  const bool forAbsent = message.values.size() > 1;
  if (canAct(seat) && (!forAbsent || soloPlayer))
    sendToBoth(
        timedBatch().add(BT_battle::CopySpawnRune, (forAbsent ? other(seat) : seat).player, formatText("{0}|0", tile)));
}

// Numbers the things that dice lay on the field, so that both games mean the same one. The rate limit also protects the
// other player: their game reports each removal, too, and would exceed its own limit.
void BattleRoom::install(Seat& seat, const Message& message) {
  const int kind = wire::LaidObject::read(message.text).die;  // throws if the text is invalid
  if (!canAct(seat) || !hasInDeck(seat, kind) || !seat.installLimit.allows(world.steady())) return;
  onField.emplace(++installCount, &seat);
  if (onField.size() > maxListSize) onField.erase(onField.begin());
  sendToBoth(timedBatch().add(BT_battle::installsubmissile, seat.player, message.text, {std::to_string(installCount)}));
}

// Both games report the removal. What counts is the report from the player who laid the thing.
void BattleRoom::removeInstalled(Seat& seat, const Message& message) {
  const auto thing = onField.find(parseInt(message.values.at(0)));
  if (thing == onField.end() || thing->second != &seat) return;
  onField.erase(thing);
  sendToBoth(timedBatch().add(BT_battle::removesubmissile, seat.player, message.values[0], {message.values.at(1)}));
}

void BattleRoom::emoticon(Seat& seat, const Message& message) {
  if (!seat.chatLimit.allows(world.steady())) return;
  sendToBoth(Batch().add(BT_battle::sendEmoticon, seat.player, std::to_string(message.number(0, 0, 10'000))));
}

void BattleRoom::chat(Seat& seat, const Message& message) {
  constexpr size_t maxSize = 300;  // bytes; games send up to 25 letters
  if (message.text.size() <= maxSize && !world.content.forbids(message.text) && seat.chatLimit.allows(world.steady()))
    send(other(seat), Batch().add(BT_battle::sendBattleChat, seat.player, message.text));
}

}  // namespace server
