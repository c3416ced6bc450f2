// Merging. While the player drags a die, the nearest one that it can merge with lights up. Once released, the die flies
// there, and they merge.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/battle_dice_card.h"
#include "battle/board/character.h"
#include "battle/board/merge_abilities.h"
#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/weapons/missile.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/tween.h"
#include "ui/layers.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;

namespace {

constexpr float heldSize = 25, freeSize = 79;  // size of a die's touch area: while another die is held, and otherwise

bool isTotalWar() { return BattleManager::instance->battle_type == battletype::randomtotalwar; }

}  // namespace

bool Character::isPossibleCombineCharacter(const Character& target) const {
  if (isme != target.isme || stargrade != target.stargrade || !CCState.isControl || !target.CCState.isControl) return false;
  if (this == &target || (BattleMode::current && !BattleMode::current->canMerge(*this, target))) return false;
  if (stargrade >= 7) return (kind() == dicekind::yamamoto || isJoker(kind())) && id != target.id;
  return mergesWith(target);
}

bool Character::mergesWith(const Character& target) const {
  return isWildcard(kind()) || kind() == dicekind::doppelganger || target.kind() == dicekind::doppelganger ||
         id == target.id || kind() == dicekind::yamamoto;
}

void Character::openCard(float delay) {
  tooltip = GameManager::OpenDiceInfoPopup("Combat/DiceBigStat", *this, delay);
  hasCard_ = true;
}

void Character::closeCard() {
  if (!std::exchange(hasCard_, false)) return;
  tooltip.stop();
  tooltip = {};
  GameManager::closeDiceInfo();
}

// While a die is held, darkens all dice that it can't merge with, and makes all touch areas smaller.
void Character::shadeOthers(bool on) {
  for (const bool mine : {true, false}) {
    const auto owner = GetPlayerbyBattle(mine);
    if (!owner || (mine != isme && !isTotalWar())) continue;
    for (const auto& die : owner->dice()) {
      if (const auto area = die->node().get<TouchArea>())
        area->size = on ? Vec2{heldSize, heldSize} : Vec2{freeSize, freeSize};
      die->node().show("Cover", on && die.get() != this && !isPossibleCombineCharacter(*die));
    }
  }
}

void Character::OnPress(bool selected) {
  if (!enabled() || BattleManager::instance->battle_type == battletype::punitiveWar) return;
  if (!isme && !isTotalWar()) {  // the opponent's dice only show their info card
    selected ? openCard(0) : closeCard();
    return;
  }
  if (selected) return pickUp();
  if (!isOnDrag) return;
  if (CCState.isControl && !CombineTargetDice) refuseDrop();
  release();
}

void Character::pickUp() {
  isOnDrag = true;
  start(SmartCombineCheck());
  node().find("FxGrid").hide();
  node().setLayer(Layer::effects);
  openCard(0.5f);
  shadeOthers(true);
  if (!CCState.isControl) showRefusal();
}

void Character::release() {
  isOnDrag = false;
  node().show("FxGrid", CCState.isAttack);
  node().show("ColBox", bool(CombineTargetDice));
  CombineTargetDice.findOptional("ColBox").hide();
  closeCard();
  for (const char* marker : {"Smartfield", "Smartfield2"}) BattleManager::instance->battleObj.findOptional(marker).hide();
  shadeOthers(false);
  if (CombineTargetDice) start(MoveToTargetCombine());
  else if (isfield) start(ComeBackZeroPosition(0.015f));
}

void Character::cancelDrag() {
  clearMergeTarget();
  if (!isOnDrag) return OnPress(false);  // closes its info card, if that is open
  release();
  Touch::cancelAll();
}

// Shakes the die under the held one, if the two can't merge.
void Character::refuseDrop() {
  const auto owner = side();
  for (const auto& die : owner ? owner->dice() : std::vector<Ref<Character>>())
    if (die.get() != this && distance(die->node().world(), node().world()) * unitsPerWorld < freeSize / 2)
      return die->showRefusal();
}

void Character::showRefusal() {
  SoundManager::Play(SoundType::Buttion03);
  if (const auto shake = node().find("Character").get<TweenShake>()) shake->restart();
}

// In each tick, looks for the nearest die that the held one can merge with.
Routine Character::SmartCombineCheck() {
  const Vec2 origin = node().position();
  const Node screen = BattleManager::instance->battleObj;
  const Node marker = screen.findOptional(isTotalWar() && !isme ? "Smartfield2" : "Smartfield");
  while (isOnDrag) {
    const Node border = screen.findOptional(BattleMode::current->isOtherBoardRotated() ? "BossSelectFX" : "Enemmy/life");
    const auto below = [&](Node object) { return !border || object.world().y < border.world().y; };
    const bool inZone =
        distance(node().position(), origin) > 50 && below(node()) == below(node().parent());  // still over its own board
    const Node found = inZone ? FindNearCharacter(-1, true, false) : Node();
    if (found != CombineTargetDice) {
      CombineTargetDice.findOptional("ColBox").hide();
      if (found && !isTotalWar()) closeCard();
    }
    CombineTargetDice = found;
    found.findOptional("ColBox").show();
    node().show("ColBox", bool(found));
    marker.show(bool(found));
    co_await NextTick();
  }
  marker.hide();
}

Node Character::FindNearCharacter(int wanted, bool isContains, bool isSwitch) {
  const auto owner = side();
  Node nearest;
  float minDistance = 999;
  if (!owner) return nearest;
  for (const auto& die : owner->dice()) {
    if (die.get() == this || die->tileindex == tileindex) continue;
    if (isSwitch && kind() == dicekind::yamamoto && die->kind() != dicekind::yamamoto) continue;
    if (wanted != -1 && (die->id == wanted) != isContains) continue;
    const float gap = distance(node().world(), die->node().world());
    if (gap >= minDistance || !isPossibleCombineCharacter(*die)) continue;
    minDistance = gap;
    nearest = die->node();
  }
  return nearest;
}

Routine Character::MoveToTargetCombine() {
  const Node target = CombineTargetDice;
  const auto die = target.get<Character>();
  if (!die) co_return;
  const Vec2 from = node().world();
  const int stars = die->stargrade;
  while (target) {
    const Vec2 to = target.world(), at = node().world();
    const Vec2 next = at + (to - from).direction() * Clock::delta() * 3.5f;
    if (Vec3DistanceOverCheck(from, next, to)) break;
    node().placeWorld(next);
    co_await NextTick();
  }
  node().show("ColBox", false);
  CombineTargetDice = {};
  const bool merges = die && die->stargrade == stars && isPossibleCombineCharacter(*die);
  returnToTile();  // back on its tile, even if a merge removes it next
  if (!merges) co_return;
  target.show("ColBox", false);
  die->OnDropbyPressUp(node());
}

Routine Character::ComeBackZeroPosition(float speed) {
  for (float left = node().position().length(); left > 1;) {
    const Vec2 at = node().position();
    const Vec2 next = at - at.direction() * Clock::tickSeconds * left * speed * unitsPerWorld;
    if (next.length() >= left || at.x * next.x + at.y * next.y <= 0) break;  // it would pass its place
    node().place(next);
    left = next.length();
    co_await NextTick();
  }
  returnToTile();
}

void Character::returnToTile() {
  node().place({});
  node().setLayer(Layer::parent);
}

void Character::OnDropbyPressUp(Node drag) {
  const auto dragged = drag.get<Character>();
  if (!dragged) return;
  const auto battle = BattleManager::instance;
  const auto pool = ObjectPoolManager::instance;
  if (isTotalWar()) {
    const bool isMaxed = dragged->stargrade > 6 && !isJoker(dragged->kind());
    if (!isMaxed && dragged->stargrade == stargrade && CCState.isControl) BattleMode::current->combineMonster(drag, node());
    return;
  }
  if (!CCState.isControl || !isfield || !dragged->isfield || !dragged->isPossibleCombineCharacter(*this)) return;
  if (dragged->kind() == dicekind::yamamoto && kind() != dicekind::yamamoto) {
    SoundManager::Play(SoundType::SE_Dice_DarkCrimyChange);
    if (battle->isLive()) return requestMerge(dragged->tileindex, id, dragged->stargrade, alone);
    dragged->CharacterChange(id, dragged->stargrade);
    pool->GetPrefab("Pub_Transformer_lv01", node(), 1);
  } else if (isJoker(dragged->kind()) && !isJoker(kind())) {
    if (battle->isLive()) return requestMerge(dragged->tileindex, tileindex, 0, swaps);
    dragged->SwitchCharacter(*this);
  } else if (isChabaky(dragged->kind())) {
    if (battle->isLive()) return requestMerge(tileindex, id, stargrade + 1, dragged->tileindex);
    SpecialSkillManager::instance->SpecialSkillStackCountUpCoroutine(isme, dragged->id, node().displayPosition(),
                                                                     dragged->stargrade);
    AddStargrade(1, -1);
    reportStars();
    dragged->DieCharacter(true);
    battle->addfx_notgrid(node(), "Nourish_Fusion_lv01", 0);
  } else {
    performMerge(*dragged);
  }
}

void Character::requestMerge(int tile, int kind, int stars, int from) {
  ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::combinemonster, 0, tile, kind, stars, from);
}

void Character::performMerge(Character& dragged) {
  if (dragged.stargrade > 6) return;
  const auto battle = BattleManager::instance;
  int next = drawKind();
  SoundManager::PlaySoundStartPoint(SoundType::Battle_Dice_Combine, 0.6f);
  playDiceVoice(next);
  if (battle->isLive()) {
    requestMerge(tileindex, next, stargrade + 1, dragged.tileindex);
    return Mastery_CombineAddSPCheck();
  }
  if (!BattleMode::current->lessonChoosesKind(*this, next))
    SpecialSkillManager::instance->SpecialSkillStackCountUpCoroutine(isme, id, node().displayPosition(), dragged.stargrade);
  mergeInto(next, dragged);
  Mastery_CombineAddSPCheck();
}

int Character::drawKind() const {
  return side()->deck_character[GameManager::IsLogDebuggingMode ? 0 : size_t(ruleRandom.range(0, 5))]->id;
}

void Character::mergeWith(Character& dragged) { mergeInto(drawKind(), dragged); }

void Character::mergeInto(int next, Character& dragged) {
  ++side()->CombineCount;
  completeMerge(next, stargrade + 1, dragged, seedtileindex);
}

void Character::completeMerge(int next, int stars, Character& dragged, int stream, std::optional<int> seed) {
  const Merged merged{kind(), dragged.kind(), dragged.tileindex, stars - 1, stream, seed};
  unverified = std::max(unverified, dragged.unverified);
  CharacterChange(next, stars);
  reportStars();
  dragged.DieCharacter(true);
  mergeAbility(merged);
  if (unverified == Unverified::kind) unverified = Unverified::nothing;  // this machine has seen the merge itself
}

// Triggers the ability of kinds that do something when merged.
void Character::mergeAbility(const Merged& merged) {
  const auto battle = BattleManager::instance;
  const auto either = [&](auto family) { return family(merged.target) || family(merged.dragged); };
  const bool strikes = battle->isDuel() && (either(isSpreader) || either(isAssassin));
  // Otherwise a cheating player could claim such dice in a snapshot and empty the other board with them.
  if (strikes && unverified != Unverified::nothing) return;
  if (isChabaky(merged.dragged)) {
    battle->addfx_notgrid(node(), "Nourish_Fusion_lv01", 0);
  } else if (either(isDragon)) {
    const bool awakened = merged.target != dicekind::dragon && merged.dragged != dicekind::dragon;
    missilemanager::instance->start(FireDragonSkill(isme, merged.stars, awakened));
  } else if (either(isSpreader)) {
    monstergenerate::instance->SpawnSpreader(isme, merged.stars);
  } else if (either(isKenji)) {
    side()->Kenji_ComboCountUp(tileindex);
  } else if (either(isSiro)) {
    if (isRune(rune_SpriteName)) side()->Siro_ComboCountUp(merged.freedTile);
  } else if (either(isAssassin)) {
    missilemanager::instance->start(FireAssassinate(side(), tileindex, merged.stream));
  } else if (either(isSummoner)) {
    summonExtra(merged);
  }
}

void Character::summonExtra(const Merged& merged) {
  const auto battle = BattleManager::instance;
  const auto owner = side();
  int tile = owner->get_empty_tileindex(true);
  if (tile < 0) tile = merged.freedTile;
  const int slot = battle->getrandomnumber(merged.stream, 0, 5);
  const bool allowsExtraStar = merged.seed || isTotalWar();  // live battles and total war allow one more star
  const int starLimit = allowsExtraStar ? merged.stars : merged.stars - 1;
  const int grade = battle->getrandomnumber(merged.stream, 1, std::max(starLimit, 2));
  if (merged.seed) battle->reseed(BattleManager::streamOf(isme, tile), *merged.seed);
  battle->addfx_battle(owner->placeFromDeck(tile, slot, grade).node().world(), "Summon_a01");
}

// If the player has the mastery for it, some merges pay SP.
void Character::Mastery_CombineAddSPCheck() {
  const auto& row = side()->MasteryData_Special[size_t(MasterySpecialType_::CombineAddSP)];
  if (row[1] < 1) return;
  const auto battle = BattleManager::instance;
  // In live battles only the player's own machine draws here, so it must not use the shared streams.
  const int roll = battle->isLive() ? ruleRandom.range(0, 10000) : battle->getrandomnumber(seedtileindex, 0, 10000);
  if (roll < row[0]) payOut(row[1], {255, 235, 4});
}
