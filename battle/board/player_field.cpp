// How the field affects a player: hits are counted and paid, and bosses attack the dice. Both machines of a live battle draw
// the attacked dice in the same order.
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/weapons/collision_object.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/tween.h"

namespace {

using Dice = std::vector<Ref<Character>>;

int draw(bool isme, int from, int to) {
  return BattleManager::instance->getrandomnumber(isme ? eRandomSeed::bossSelect : eRandomSeed::bossSelectEnemy, from, to);
}

// Picks at most that many random dice.
Dice pick(Dice dice, size_t maxCount, bool isme) {
  for (size_t i = 0; i < dice.size(); ++i) std::swap(dice[0], dice[size_t(draw(isme, 0, int(dice.size())))]);
  dice.resize(std::min(dice.size(), maxCount));
  return dice;
}

// Returns the dice that aren't stunned or petrified.
Dice freeDice(const player& side) {
  Dice dice = side.dice();
  std::erase_if(dice, [](const auto& die) { return die->CCState.OnceCheck; });
  return dice;
}

}  // namespace

void player::recordHit(const Hit& hit, Vec2 place, bool killed) {
  AddDamageMeterInfo(hit);
  if (hit.tileindex >= 0 && hit.tileindex < board::tiles) dpsData[size_t(hit.tileindex)].HitCount(hit.damage);
  if (!killed) return;
  using namespace GameDataManager;
  if (isRune(hit.rune_SpriteName) && number(systemDataTemplateID_::FieldRuneSpawnNextExp, 1) == 1)
    GainTileRuneExp(hit.tileindex, 1);
  const int sp = MasteryData_Special[size_t(MasterySpecialType_::AddSP_KillWithCri)][0];
  if (!hit.isCri || sp < 1) return;
  earnSP(sp);
  BattleManager::instance->addLabelprefabs(place, "+sp " + std::to_string(sp), {255, 235, 4});
}

// Leaves a gas cloud where a monster with spores has died.
void player::layGas(Vec2 place, const Hit& hit, int tick, int milliseconds) {
  constexpr const char* name = "Poison_GasFloor_lv01";
  const Node cloud = ObjectPoolManager::instance->GetPrefab(name, place, 0, true);
  const auto ground = cloud.get<CollisionObject>();
  if (!ground) return;
  ground->registerAs(name);
  if (const auto fades = cloud.get<TweenAlpha>()) fades->duration = float(milliseconds) / 1000;
  ground->init(hit);
  ground->iTickTime = tick;
  ground->fDuration = float(milliseconds) / 1000;
}

bool player::petrify(int milliseconds) {
  const Dice dice = pick(freeDice(*this), 2, isme);
  for (const auto& die : dice) {
    SoundManager::PlaySoundStartPoint(SoundType::MedusaStoneWall, 0.9f);
    die->stone(milliseconds);
  }
  return !dice.empty();
}

bool player::stunDice() {
  const Dice chosen = pick(dice(), 5, isme);
  for (const auto& die : chosen) die->Stun(2000);
  return !chosen.empty();
}

void player::changeDice() {
  for (const auto& die : dice()) {
    const auto model = deck_character[size_t(draw(isme, 0, 5))];
    if (!die || !model) continue;
    die->CharacterChange(model->id, -1);
    ObjectPoolManager::instance->GetPrefab("Pub_Transformer_lv01", die->node(), 1);
  }
}

void player::removeStar(int tile, std::string_view fx) {
  const auto die = tile_character.at(size_t(tile));
  if (!die) return;
  const auto battle = BattleManager::instance;
  if (!fx.empty()) battle->addfx_notgrid(die.node(), fx, 15);
  battle->addfx_notgrid(die.node(), "Pub_Dicedie_lv01", 5);
  die->AddStargrade(-1, -1);
}

Node player::pickFreeDie() {
  const Dice dice = pick(freeDice(*this), 1, isme);
  return dice.empty() ? Node() : dice[0].node();
}

void player::killDie(Node die) {
  if (const auto chosen = die.get<Character>()) chosen->DieCharacter(true);
}

void player::clearPath() { CollisionObject::purify(isme); }
