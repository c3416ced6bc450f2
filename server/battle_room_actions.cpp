// What players do on their boards.
#include "battle_room.h"
#include "coop.h"
#include "engine/format.h"
#include "message.h"
#include "pace.h"
#include "wire/laid.h"
#include "wire/set_up.h"

namespace server {
namespace {

// Returns the most SP that a monster of this wave pays.
int64_t richest(const Content& content, int mode, int wave) {
  int64_t most = 0;
  for (int row = 1; row <= content.rows(Table::MonsterTemplate); ++row) {
    if (content.number(monsterTemplate_::MonsterGroup, row) != (mode == Fight::duel ? 1 : 2)) continue;
    const int64_t every = std::max<int64_t>(content.number(monsterTemplate_::SP_Interval_Wave, row), 1);
    most = std::max(most, content.number(monsterTemplate_::Default_DropSP, row) +
                              (wave - 1) / every * content.number(monsterTemplate_::Wave_Increase_SP, row));
  }
  return most;
}

}  // namespace

using enum Totalpacket_type_battle;

const Commands BattleRoom::actions{{ActionButton, inRoom<&BattleRoom::summon>},
                                   {combinemonster, inRoom<&BattleRoom::combine>},
                                   {PowerUp, inRoom<&BattleRoom::powerUp>},
                                   {FireSpecialSkill, inRoom<&BattleRoom::fireSkill>},
                                   {BuffUp_SP, inRoom<&BattleRoom::gainSP>},
                                   {killmonster, inRoom<&BattleRoom::monsterGone>},
                                   {killmonsterMulti, inRoom<&BattleRoom::monsterGone>},
                                   {pt_MonsterTeleport, inRoom<&BattleRoom::teleport>},
                                   {pt_CopySpawnRune, inRoom<&BattleRoom::copyRune>},
                                   {pt_installSubMissile, inRoom<&BattleRoom::install>},
                                   {pt_removeSubMissile, inRoom<&BattleRoom::removeInstalled>},
                                   {pt_SendEmoticon, inRoom<&BattleRoom::emoticon>},
                                   {pt_battleChat, inRoom<&BattleRoom::chat>}};

Batch& BattleRoom::addSP(Batch& text, const Seat& seat) const {
  return text.add(BT_battle::updateCharacter, seat.player, formatText("2|{0}|{1}", seat.board.sp, mode))
      .add(BT_battle::UIUpdatesp, seat.player, std::to_string(mode));
}

void BattleRoom::summon(Seat& seat, const Message& message) {
  const int tile = message.number(0, 0, lastTile);
  Batch text = soon();
  const bool allowed = acts(seat) && seat.board.summon();
  if (allowed) text.add(BT_battle::updateCharacter, seat.player, formatText("1|{0}|{1}", seat.board.price, mode));
  const int slot = allowed ? world.draw(lastSlot + 1) : -1;
  tellBoth(addSP(text, seat)
               .add(BT_battle::newCharacter, seat.player,
                    formatText("{0}|{1}|{2}|{3}", tile, slot, mode, world.draw(1'000'000))));
}

bool BattleRoom::brings(const Seat& seat, int kind) {
  return std::ranges::count(seat.setUp->dice, kind, &wire::SetUp::Die::kind) > 0;
}

// The values are target, new kind, its star and dragged tile. A dragged tile of -1 means that the die changes by itself; -2
// means that two dice swap, and the kind is a tile.
void BattleRoom::combine(Seat& seat, const Message& message) {
  constexpr int swap = -2;
  const int target = message.number(0, 0, lastTile), dragged = message.number(3, swap, lastTile);
  const int kind =
      dragged == swap ? message.number(1, 0, lastTile) : message.number(1, 1, world.content.rows(Table::DiceTemplate));
  const int star = message.number(2, 0, highestStar);
  if (!acts(seat) || target == dragged || (dragged != swap && !brings(seat, kind))) return;
  tellBoth(soon().add(BT_battle::combinemonster, seat.player,
                      formatText("{0}|{1}|{2}|{3}|{4}|{5}", target, kind, star, dragged, mode, world.draw(1'000'000))));
}

// The game has already paid and levelled up. If that wasn't allowed, the answer corrects it.
void BattleRoom::powerUp(Seat& seat, const Message& message) {
  const int slot = message.number(0, 0, lastSlot), wanted = message.number(1, 1, highestPower);
  if (acts(seat)) seat.board.rise(slot, wanted);
  Batch text = soon();
  tellBoth(addSP(text, seat)
               .add(BT_battle::powerup, seat.player,
                    formatText("{0}|{1}|{2}", slot, seat.board.powerLevels[size_t(slot)], mode)));
}

void BattleRoom::fireSkill(Seat& seat, const Message& message) {
  const int slot = message.number(0, 0, lastSlot);
  if (!acts(seat) || !seat.firing.allows(world.steady())) return;
  tellBoth(soon().add(BT_battle::fireSpcialSkill, seat.player, formatText("{0}|{1}", slot, mode)));
}

// A second value after the amount gives the SP to the player who has left.
void BattleRoom::gainSP(Seat& seat, const Message& message) {
  const int amount = message.number(0, 0, 10'000);
  const bool forAbsent = message.values.size() > 1;
  if (!acts(seat) || (forAbsent && !alone)) return;
  Seat& side = forAbsent ? other(seat) : seat;
  side.board.earn(amount, (world.steady() - began) / 1000);
  Batch text = soon();
  tellBoth(addSP(text, side));
}

// Both games report each monster. What counts is the report from the player on whose board it walked.
void BattleRoom::monsterGone(Seat& seat, const Message& message) {
  const int serial = parseInt(message.values.at(0));
  const BoardAccount::Fall fall{message.number(1, 0, int(richest(world.content, mode, wave))), message.number(2, 0, 10)};
  const bool own = message.number(4, 0, 1) == 1;
  Seat& side = own ? seat : other(seat);
  if (!acts(seat)) return;
  if (own || alone) {
    constexpr int fewStages = 10;  // newcomers reach about fifteen
    count(side, serial, fall);
    const bool gaveWay = own && !running() && mode == Fight::coop && wave < fewStages;
    if (gaveWay && !friends) world.match.stayAway(seat.player, mode, world.steady());  // counts as a no-show
    return;
  }
  const bool isCounted = side.board.fallen.contains(serial);
  if (!isCounted && side.board.doubted.size() < mostKept) side.board.doubted.emplace(serial, fall);
  if (isCounted && mode == Fight::coop && fall.lives > 0)
    tell(seat, Batch().add(BT_battle::releaseWillDie));  // it cost no life on its own board
}

void BattleRoom::count(Seat& side, int serial, BoardAccount::Fall fall) {
  const auto [reward, lives] = fall;
  const int64_t most = mostMonsters(world.content, Fight(mode), wave, world.steady() - waveBegan);
  if (int64_t(side.board.fallen.size()) >= most || !side.board.fallen.insert(serial).second) return;
  const auto doubted = side.board.doubted.extract(serial);
  Batch text = soon();
  text.add(BT_battle::monsterkill, side.player, std::to_string(serial), {"True", std::to_string(lives)});
  side.board.sp += reward;
  addSP(text, side);
  if (mode == Fight::coop) {
    other(side).board.sp += reward;
    addSP(text, other(side));
    if (lives > 0) return end(text.add(BT_battle::ChangeState, "", formatText("{0}|{1}", Stage::finish, mode)));
    if (doubted && doubted.mapped().lives > 0) text.add(BT_battle::releaseWillDie);
    return tellBoth(text);
  }
  if (!alone) text.add(BT_battle::spawnmonster, other(side).player);
  if (lives > 0) {
    side.board.lives -= lives;
    text.add(BT_battle::HeartBreak, side.player, formatText("{0}|{1}", lives, mode));
    if (side.board.lives <= 0)
      return end(text.add(BT_battle::ChangeState, "", formatText("{0}|{1}", Stage::finish, mode)), &side);
  }
  tellBoth(text);
}

// Counts monsters that only the other player's game has reported. This side's game won't report them any more, because it
// takes over the other one's view. A player who is present loses no lives this way.
void BattleRoom::countDoubted(Seat& side) {
  for (const auto& [serial, fall] : std::exchange(side.board.doubted, {})) {
    if (!running()) return;
    const bool isSpared = side.presence == Presence::playing && fall.lives > 0;
    count(side, serial, isSpared ? BoardAccount::Fall{fall.reward} : fall);
    if (isSpared && mode == Fight::coop) tell(other(side), Batch().add(BT_battle::releaseWillDie));
  }
}

void BattleRoom::teleport(Seat& seat, const Message& message) {
  const int serial = parseInt(message.values.at(0));
  const bool own = parseBool(message.values.at(1));
  if (acts(seat))
    tellBoth(soon().add(BT_battle::MonsterTeleport, seat.player, formatText("{0}|{1}|{2}", serial, own, mode)));
}

void BattleRoom::copyRune(Seat& seat, const Message& message) {
  const int tile = message.number(0, 0, lastTile);
  const bool forAbsent = message.values.size() > 1;
  if (acts(seat) && (!forAbsent || alone))
    tellBoth(soon().add(BT_battle::CopySpawnRune, (forAbsent ? other(seat) : seat).player, formatText("{0}|0", tile)));
}

// Numbers the things that dice lay on the field, so that both games mean the same one. Both games report each removal. So
// the rate limit also keeps a cheat from making the other game send too much.
void BattleRoom::install(Seat& seat, const Message& message) {
  const int kind = wire::Laid::read(message.text).die;  // throws if the text is invalid
  if (!acts(seat) || !brings(seat, kind) || !seat.laying.allows(world.steady())) return;
  lying.emplace(++installed, &seat);
  if (lying.size() > mostKept) lying.erase(lying.begin());
  tellBoth(soon().add(BT_battle::installsubmissile, seat.player, message.text, {std::to_string(installed)}));
}

// Both games report the removal. What counts is the report from the player who laid the thing.
void BattleRoom::removeInstalled(Seat& seat, const Message& message) {
  const auto thing = lying.find(parseInt(message.values.at(0)));
  if (thing == lying.end() || thing->second != &seat) return;
  lying.erase(thing);
  tellBoth(soon().add(BT_battle::removesubmissile, seat.player, message.values[0], {message.values.at(1)}));
}

void BattleRoom::emoticon(Seat& seat, const Message& message) {
  if (!seat.talking.allows(world.steady())) return;
  tellBoth(Batch().add(BT_battle::sendEmoticon, seat.player, std::to_string(message.number(0, 0, 10'000))));
}

void BattleRoom::chat(Seat& seat, const Message& message) {
  constexpr size_t longest = 300;  // bytes; games send up to 25 letters
  if (message.text.size() <= longest && !world.content.forbids(message.text) && seat.talking.allows(world.steady()))
    tell(other(seat), Batch().add(BT_battle::sendBattleChat, seat.player, message.text));
}

}  // namespace server
