// Carries out the actions of both players. The battle server sends them to both machines, for the same battle time.
#include "battle/board/character.h"
#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/modes_live/live_battle.h"
#include "net/message_values.h"

using GameManager::BT_battle, GameManager::Message;

namespace {

constexpr int lastTile = board::tiles - 1, lastSlot = 4;

struct Action {
  LiveBattle& battle;
  player& side;  // who acts
  MessageValues values;
};

// Handles messages that have the battle's mode as value number modeAt. Ignores them when that battle is over.
template <size_t modeAt, void (*apply)(const Action&)>
void onAction(const Message& message) {
  const MessageValues values(message.data);
  const auto battle = LiveBattle::running(values.number(modeAt));
  if (const auto side = battle ? battle->GetPlayer(message.user) : Ref<player>()) apply({*battle, *side, values});
}

// Returns the wanted tile, or the first free one if another die has taken it meanwhile. Both machines choose the same.
int freeTile(const player& side, int wanted) {
  const auto& dice = side.tile_character;
  if (!dice[size_t(wanted)]) return wanted;
  const auto free = std::ranges::find_if(dice, [](const auto& die) { return !die; });
  if (free == dice.end()) throw std::runtime_error("there is no free tile for a summoned die");
  return int(free - dice.begin());
}

void summon(const Action& action) {
  const int tile = action.values.within(0, 0, lastTile), slot = action.values.within(1, -1, lastSlot);
  const int seed = action.values.number(3);
  player& side = action.side;
  side.TileIndexSendTCP[size_t(tile)] = false;
  if (slot < 0) GameManager::dropRest();  // the server has refused the summon
  const int place = freeTile(side, tile);
  BattleManager::instance->reseed(BattleManager::streamOf(side.isme, place), seed);
  side.summonOnto(place, slot);
}

void setSpOrPrice(const Action& action) {
  constexpr int price = 1, sp = 2;
  const int kind = action.values.within(0, price, sp), value = action.values.within(1, 0, std::numeric_limits<int>::max());
  if (kind == price) action.side.sp_button = value;
  else action.side.GainSP((action.side.serverSP = value) - action.side.sp_mysp, false);
}

// Changes a die into another one, swaps two dice, or merges two.
void merge(const Action& action) {
  constexpr int alone = Character::alone, swaps = Character::swaps;
  const auto& values = action.values;
  const int tile = values.within(0, 0, lastTile), from = values.within(3, swaps, lastTile), seed = values.number(5);
  const auto dieOn = [&](int place) { return action.side.tile_character[size_t(place)]; };
  const auto die = dieOn(tile);
  if (from == tile) throw std::runtime_error("a die can't merge with itself");
  if (from >= 0 && !dieOn(from)) GameManager::dropRest();
  ++action.side.CombineCount;
  if (!die) return;
  if (from == swaps) {
    const auto other = dieOn(values.within(1, 0, lastTile));
    if (other && other != die) die->SwitchCharacter(*other);
    GameManager::dropRest();
  }

  const int kind = values.number(1), stars = values.number(2);
  requireDie(kind, die->diceClass, stars);
  const int gained = stars - die->stargrade;  // must be 1; a boss may have taken a star since the request
  const bool growsAlone = isSpaceMatter(die->kind());
  const bool isAllowed = from == alone
                             ? (growsAlone ? gained == 1 && die->isDueToGrow() : die->kind() == dicekind::yamamoto)
                             : gained == 1 && dieOn(from)->stargrade == die->stargrade && dieOn(from)->mergesWith(*die);
  if (!isAllowed) return;
  const int stream = BattleManager::streamOf(action.side.isme, tile);
  BattleManager::instance->reseed(stream, seed);
  if (from == alone) {
    die->CharacterChange(kind, die->stargrade + growsAlone);
    return die->reportStars();
  }
  Character& dragged = *dieOn(from);
  SpecialSkillManager::instance->SpecialSkillStackCountUpCoroutine(action.side.isme, die->id,
                                                                   dragged.node().displayPosition(), dragged.stargrade);
  die->completeMerge(kind, stars, dragged, stream, seed);
}

void loseLives(const Action& action) {
  BattleManager::instance->HeartBreak(action.values.within(0, 0, 10), parseInt(action.side.castle), action.side.isme);
}

void powerUp(const Action& action) {
  action.battle.applyPowerUp(action.side, action.values.within(0, 0, lastSlot), action.values.within(1, 1, 5));
  if (action.side.isme) action.battle.isTCPReceivePowerUpDataWaiting = false;
}

void fireSkill(const Action& action) {
  SpecialSkillManager::instance->FireSpecialSkillCoroutine(action.side.isme, action.values.within(0, 0, lastSlot));
  if (action.side.isme) action.battle.isTCPReceivePowerUpDataWaiting = false;
}

void teleport(const Action& action) {
  const bool onOwnSide = action.values.boolean(1);
  const auto monster = monstergenerate::instance->FindMonsterByID(onOwnSide == action.side.isme, action.values.number(0));
  if (monster) monster->Teleport();  // it may be dead already
}

void updateSp(const Action& action) {
  if (action.side.isme) action.battle.updateDeckDiceinfo();
}

// The message names the monster's side as the sender sees it. In duels, a boss stays until this machine has killed it, too.
void removeMonster(const Message& message) {
  if (!LiveBattle::running()) return;
  const bool isme = (message.extra.empty() || parseBool(message.extra)) == message.isOwn();
  const int lives = message.extra2.empty() ? 0 : parseInt(message.extra2);
  monstergenerate::instance->remove(isme, parseInt(message.data), lives <= 0,
                                    message.isOwn() || !LiveBattle::running(Fight::duel));
}

void addPendingMonster(const Message& message) {
  if (!LiveBattle::running(Fight::duel)) return;
  const auto monsters = monstergenerate::instance;
  ++(message.isOwn() ? monsters->iSpawnStackCount_me : monsters->iSpawnStackCount_you);
}

// Takes over one player's damage figures for both decks. They may differ from this machine's own figures, since shots can
// hit other targets here. Sums below half or above twice the own ones are ignored.
void copyDamageMeter(const Message& message) {
  if (!LiveBattle::running()) return;
  const MessageValues values(message.data);
  std::array<std::array<int64_t, Character::damageSources>, 10> reported;
  size_t place = 0;
  for (auto& die : reported)
    for (int64_t& damage : die) damage = std::max<int64_t>(values.longNumber(place++), 0);
  for (size_t die = 0; die < reported.size(); ++die) {
    const bool sender = die % 2 == 0;
    auto& counted = GetPlayerbyBattle(sender == message.isOwn())->deck_character[die / 2]->totalDamage;
    const int64_t reportedSum = saturatedSum(reported[die]), ownSum = saturatedSum(counted);
    if (reportedSum >= ownSum / 2 && reportedSum / 2 <= ownSum) counted = reported[die];
  }
}

void copyRune(const Message& message) {
  const int tile = MessageValues(message.data).within(0, 0, lastTile);
  const auto battle = LiveBattle::running();
  if (const auto side = battle ? battle->GetPlayer(message.user) : Ref<player>()) side->start(side->CopySpawnRune(tile));
}

const GameManager::BoardMessages boardMessages{
    {BT_battle::newCharacter, onAction<2, summon>},      {BT_battle::updateCharacter, onAction<2, setSpOrPrice>},
    {BT_battle::UIUpdatesp, onAction<0, updateSp>},      {BT_battle::combinemonster, onAction<4, merge>},
    {BT_battle::powerup, onAction<2, powerUp>},          {BT_battle::fireSpcialSkill, onAction<1, fireSkill>},
    {BT_battle::spawnmonster, addPendingMonster},        {BT_battle::monsterkill, removeMonster},
    {BT_battle::MonsterTeleport, onAction<2, teleport>}, {BT_battle::HeartBreak, onAction<1, loseLives>}};
const GameManager::Messages messages{{BT_battle::CreateDamageMeterInfoPopUp, copyDamageMeter},
                                     {BT_battle::CopySpawnRune, copyRune}};

}  // namespace
