// The snapshot of both boards: dice, runes, gauges. The records below define its fields.
#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "battle/board/special_skill.h"
#include "battle/modes_live/snapshot.h"
#include "battle/weapons/collision_object.h"
#include "core/signed_in.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "net/messages.h"
#include "wire/record.h"

using bufftype = BattleManager::bufftype;

namespace {

struct Owner {
  int price = 0, sp = 0, lives = 0;
  std::string id, name, trophy;
  std::array<int, 6> skins{};
  int serverSP = 0, freeSkills = 0;
  std::array<float, 5> skillSecondsLeft{};
  int summons = 0, merges = 0, powerUps = 0;
  auto fields() {
    return std::tie(price, sp, lives, id, name, trophy, skins, serverSP, freeSkills, skillSecondsLeft, summons, merges,
                    powerUps);
  }
};

struct DeckDie {
  int kind = 0, diceClass = 1, level = 1;
  DiceSkin skin;
  std::array<int64_t, Character::damageSources> damage{};
  auto fields() { return std::tie(kind, diceClass, level, skin.index, skin.attack, skin.attackPer, skin.speedPer, damage); }
};

// Times are in milliseconds, relative to the moment of writing.
struct TileDie {
  int kind = 0, diceClass = 1, level = 1, tile = 0, stars = 1;
  int64_t nextShot = 0, nextSubShot = 0;
  int form = 1, hitsOnTarget = 0, shots = 0;
  DiceSkin skin;
  int target = -1;
  auto fields() {
    return std::tie(kind, diceClass, level, tile, stars, nextShot, nextSubShot, form, hitsOnTarget, shots, skin, target);
  }
};

struct Control {
  int64_t left = 0;
  bool isAttack = true, isControl = true;
  std::string fx;
  auto fields() { return std::tie(left, isAttack, isControl, fx); }
};

struct DieBuff {
  bufftype type{};
  int value = 0, tick = 0, duration = 0, level = 0, stacks = 0;
  snapshot::FloatColor tint;
  int64_t last = 0;
  auto fields() { return std::tie(type, value, tick, duration, level, stacks, tint, last); }
};

struct Chain {
  int index = 0;
  float x = 0, y = 0, z = 0, w = 1;  // its rotation, as a quaternion
  std::string writer;
  auto fields() { return std::tie(index, x, y, z, w, writer); }
  float angle() const { return std::atan2(z, w) * float(360 / M_PI); }
};

struct Rune {
  bool isField = false;
  int type = 0, level = 0, exp = 0;
  auto fields() { return std::tie(isField, type, level, exp); }
};

struct TileState {
  TileDie die;
  Control control;
  std::vector<DieBuff> buffs;
  std::vector<Chain> chains;
};

struct Board {
  Owner owner;
  std::array<DeckDie, 5> deck;
  std::vector<TileState> dice;
  std::array<int, 5> charges{};
  int kenji = 0, siro = 0;
  std::vector<Rune> runes;
};

const std::vector<Node>& chainsOf(const Character& die) {
  return isChain(die.kind()) ? die.ChainObjlist : die.HigherChainObjlist;
}

TileState readTile(std::string_view text) {
  const auto parts = split(text, '~');
  if (parts.size() < 3) return {};
  TileState tile{.die = record::read<TileDie>(parts[0], '&'), .control = record::read<Control>(parts[1], '&')};
  for (const auto buff : record::list(parts[2], '&')) tile.buffs.push_back(record::read<DieBuff>(buff, '`'));
  if (parts.size() > 3)
    for (const auto chain : record::list(parts[3], '&')) tile.chains.push_back(record::read<Chain>(chain, '`'));
  return tile;
}

Board readBoard(std::string_view text) {
  const auto parts = split(text, '^');
  if (parts.size() < 7) throw std::runtime_error("a board lacks parts");
  Board board{.owner = record::read<Owner>(parts[0], '&')};
  const auto deck = split(parts[1], '|');
  for (size_t i = 0; i < board.deck.size(); ++i) {
    board.deck[i] = record::read<DeckDie>(deck.at(i), '&');
    requireDie(board.deck[i].kind, board.deck[i].diceClass, 1);
  }
  for (const auto entry : split(parts[2], '|')) {
    TileState tile = readTile(entry);
    if (tile.die.kind == 0) continue;
    requireDie(tile.die.kind, tile.die.diceClass, tile.die.stars);
    if (tile.die.tile < 0 || tile.die.tile >= board::tiles)
      throw std::runtime_error("a board has no tile " + std::to_string(tile.die.tile));
    board.dice.push_back(std::move(tile));
  }
  const auto charges = split(parts[3], '|');
  for (size_t i = 0; i < board.charges.size() && i < charges.size(); ++i) board.charges[i] = readInt(charges[i]).value_or(0);
  board.kenji = readInt(parts[4]).value_or(0);
  board.siro = readInt(parts[5]).value_or(0);
  const size_t runes = std::min(size_t(std::max(parseInt(parts[6]), 0)), std::min<size_t>(parts.size() - 7, board::tiles));
  for (size_t i = 0; i < runes; ++i) board.runes.push_back(record::read<Rune>(parts[7 + i], '_'));
  return board;
}

// Converts a chain's angle from the writer's screen to this one.
float toOwnView(float angle, bool own) {
  return own ? angle : BattleMode::current->isOtherBoardRotated() ? angle + 180 : -angle;
}

void restartRotation(Node chain, float angle) {
  const auto turn = chain.get<TweenRotation>();
  if (!turn) return;
  const float round = turn->to - turn->from;
  turn->from = angle;
  turn->to = angle + round;
  turn->restart();
}

// Restores a die's timers and effects. All dice must be on the board by then, since they strengthen each other.
void resumeDie(Character& die, const TileState& state, bool own) {
  const int64_t now = BattleManager::now();
  die.missiletiime = now + state.die.nextShot;
  die.missiletiime_sub = now + state.die.nextSubShot;
  die.lastattackcount = state.die.hitsOnTarget;
  die.TotalAttackCount = state.die.shots;
  die.LastTartgetIndexID = state.die.target;
  die.buff_list.clear();
  for (const DieBuff& buff : state.buffs) {
    if (buff.type == bufftype::superArchon) continue;
    die.buff_list.push_back({.id = buff.type,
                             .damagecolor = buff.tint.color(),
                             .level = buff.level,
                             .value1 = buff.value,
                             .tick = buff.tick,
                             .lasttick = now + buff.last,
                             .stackCount = buff.stacks,
                             .duration = buff.duration,
                             .isme = die.isme});
  }
  const auto& chains = chainsOf(die);
  for (size_t i = 0; i < chains.size() && i < state.chains.size(); ++i)
    restartRotation(chains[i], toOwnView(state.chains[i].angle(), own));
  constexpr int maxStun = 60'000;
  const int stunTime = int(std::min<int64_t>(state.control.left, maxStun));
  if (stunTime > 0) state.control.fx.starts_with("Medusa") ? die.stone(stunTime) : die.Stun(stunTime);
}

void restore(player& side, const Owner& owner) {
  constexpr int firstPrice = 10;
  side.sp_button = owner.price;
  side.sp_mysp = owner.sp;
  side.serverSP = owner.serverSP;
  side.hp = owner.lives;
  side.userid = owner.id;
  side.nickname = owner.name;
  side.trophy = owner.trophy;
  side.isFirstSummon = owner.price <= firstPrice;
  side.SkinStatValue = {};
  std::ranges::copy(owner.skins, side.SkinStatValue.begin());
  side.spawnCount = owner.summons;
  side.CombineCount = owner.merges;
  side.PowerUpCount = owner.powerUps;
}

void restore(player& side, const Board& board, bool own) {
  restore(side, board.owner);
  side.Kenji_ComboCount = board.kenji;
  side.Siro_ComboCount = board.siro;

  side.resetTileCharacter();
  for (size_t tile = 0; tile < board.runes.size(); ++tile) {
    const Rune& rune = board.runes[tile];
    side.TileRuneInfoArray[tile] = {rune.isField, rune.type, rune.level, rune.exp};
    side.layRune(int(tile));
  }
  for (size_t slot = 0; slot < board.deck.size(); ++slot) {
    const DeckDie& die = board.deck[slot];
    if (const auto& old = side.deck_character[slot]; !old || old->id != die.kind)
      side.setDeck(int(slot), die.kind, die.diceClass, die.skin);
    side.deck_character[slot]->diceClass = die.diceClass;
    side.deck_character[slot]->powUplevel = die.level;
    side.deck_character[slot]->totalDamage = die.damage;
    SpecialSkillManager::instance->setCharge(side.isme, int(slot), board.charges[slot]);
  }
  side.setFreeSkills(board.owner.freeSkills);
  side.DeckCharacterRefresh();

  for (const auto& [die, control, buffs, chains] : board.dice) {
    const auto placed = side.place(die.tile, {die.kind, die.diceClass, die.level, die.stars, die.skin}, false, true);
    placed->transformState = die.form;
    placed->transformState_Update();
  }
  for (const auto& die : side.dice()) die->begin();
  for (int slot = 0; slot < 5; ++slot)
    SpecialSkillManager::instance->setTimedSkill(side.isme, slot, board.owner.skillSecondsLeft[size_t(slot)]);
  for (const TileState& state : board.dice) resumeDie(*side.tile_character[size_t(state.die.tile)], state, own);
}

// The kind and stars on each tile, as far as this machine has seen them itself.
using Unverified = Character::Unverified;
using Seen = std::array<std::pair<int, int>, board::tiles>;
Seen seenOn(const player& side) {
  Seen seen{};
  for (const auto& die : side.dice())
    seen[size_t(die->tileindex)] = {die->unverified == Unverified::nothing ? die->id : 0,
                                    die->unverified == Unverified::stars ? 0 : die->stargrade};
  return seen;
}
void markUnverified(const player& side, const Seen& seen) {
  for (const auto& die : side.dice()) {
    const auto [kind, stars] = seen[size_t(die->tileindex)];
    die->unverified = die->stargrade > stars ? Unverified::stars : die->id != kind ? Unverified::kind : Unverified::nothing;
  }
}

void streamdataUser(const GameManager::Message& message) {
  const auto battle = BattleManager::instance;
  const bool own = message.isOwn();
  const auto texts = split(message.data, '#');
  std::array<std::optional<Board>, 2> boards;  // reads everything before replacing anything
  for (size_t i = 0; i < boards.size() && i < texts.size(); ++i)
    if (!texts[i].empty()) boards[i] = readBoard(texts[i]);
  // Dice can differ after a boss attack. Only a machine that has kept playing can tell which ones it hasn't seen itself.
  const bool hasKeptPlaying = own || !boards[1];
  for (size_t i = 0; i < boards.size(); ++i) {
    const auto side = GetPlayerbyBattle((i == 0) == own);
    if (!side || !boards[i]) continue;
    const Seen seen = seenOn(*side);
    restore(*side, *boards[i], own);
    if (hasKeptPlaying) markUnverified(*side, seen);
  }
  battle->isRuneSpawnComplete = true;
  for (const bool isme : {true, false}) battle->streamHeart(isme);
  BattleMode::current->UpdateDeckDicePowerUpState();
  BattleMode::current->updateDeckDiceinfo();
}

const GameManager::MessagesOnlyAtOnce messages{{wire::BT_battle::streamdataUser, streamdataUser}};

}  // namespace

std::string Character::getdeckstream() const {
  return record::write(DeckDie{id, diceClass, powUplevel, skin, totalDamage}, '&');
}

std::string Character::gettilestream() const {
  const int64_t now = BattleManager::now();
  const TileDie die{id,
                    diceClass,
                    powUplevel,
                    tileindex,
                    stargrade,
                    missiletiime - now,
                    missiletiime_sub - now,
                    transformState,
                    lastattackcount,
                    TotalAttackCount,
                    skin,
                    LastTartgetIndexID};
  const Control control{CCState.OnceCheck ? CCState.EndTime - now : 0, CCState.isAttack, CCState.isControl, CCState.fx};
  std::string text = record::write(die, '&') + "~" + record::write(control, '&') + "~";
  for (const auto& buff : buff_list)
    text += record::write(DieBuff{buff.id, buff.value1, buff.tick, buff.duration, buff.level, buff.stackCount,
                                  buff.damagecolor, buff.lasttick - now},
                          '`') +
            "&";
  text += '~';
  for (const Node chain : chainsOf(*this)) {
    if (!chain.shown()) continue;
    const float half = std::remainder(chain.rotation(), 360.f) * float(M_PI / 360);
    text += record::write(Chain{chain.get<CollisionObject>()->index, 0, 0, std::sin(half), std::cos(half), FileManager::id},
                          '`') +
            "&";
  }
  return text;
}

std::string player::stream() const {
  Owner owner{sp_button, sp_mysp, hp, userid, nickname, trophy};
  std::copy_n(SkinStatValue.begin(), owner.skins.size(), owner.skins.begin());
  owner.serverSP = serverSP;
  owner.freeSkills = freeSkills();
  owner.skillSecondsLeft = skillSecondsLeft;
  owner.summons = spawnCount;
  owner.merges = CombineCount;
  owner.powerUps = PowerUpCount;
  const std::string deck = join(deck_character, '|', [](const auto& die) { return die->getdeckstream(); });
  const std::string tiles = join(tile_character, '|', [](const auto& die) { return die ? die->gettilestream() : ""; });
  std::string charges, runes;
  for (const int count : specialSkill_StackCount) charges += std::to_string(count) + "|";
  for (const auto& [isField, type, level, exp] : TileRuneInfoArray)
    runes += "^" + record::write(Rune{isField, type, level, exp}, '_');
  return record::write(owner, '&') + "^" + deck + "^" + tiles + "^" + charges +
         formatText("^{0}^{1}^{2}", Kenji_ComboCount, Siro_ComboCount, TileRuneInfoArray.size()) + runes;
}

std::string snapshot::boards() { return GetPlayerbyBattle(true)->stream() + "#" + GetPlayerbyBattle(false)->stream(); }
