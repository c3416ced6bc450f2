// How a die changes its kind, its place or its stars, or leaves the board.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "core/sound_manager.h"

namespace {

void hideBuffs(const Character& die) {
  for (const Node effect : die.BuffObj) effect.hide();
}

}  // namespace

void playDiceVoice(int kind) {
  const int voice = BattleManager::GetDiceVoice(kind);
  if ((voice >= 301 && voice <= 350) || (voice >= 373 && voice <= 400)) SoundManager::Play(voice);
}

void Character::payOut(int sp, Color color) {
  const auto owner = side();
  if (!owner) return;
  owner->earnSP(sp);
  BattleManager::instance->addLabelprefabs(node().world(), "+sp " + std::to_string(sp), color);
}

void Character::clearMergeTarget() {
  if (!CombineTargetDice) return;
  CombineTargetDice.show("ColBox", false);
  CombineTargetDice = {};
}

void Character::CharacterChange(int changeid, int stars) {
  const auto battle = BattleManager::instance;
  const auto pool = ObjectPoolManager::instance;
  requireDie(changeid, diceClass, stars == -1 ? stargrade : stars);
  hideBuffs(*this);
  buff_list.clear();
  if (stars == -1) {
    if (isSpaceMatter(kind())) pool->GetPrefab("Pub_Transformer_lv01", node(), 1);
    stars = stargrade;
  }
  if (isJoker(kind()) && stars == stargrade) {
    battle->addfx_notgrid(node().parent(), "Pub_Transformer_lv01", 5);
  } else {
    if (kind() == dicekind::mimic) payOut(GetValue(DiceValueType::skill1));
    battle->addfx_notgrid(node().parent(), "Fusion_a01", 5).findOptional("BorderEffect (2)").scaleTo(-1);
  }
  clearMergeTarget();

  const dicekind before = kind(), after = dicekind(changeid);
  const auto either = [&](auto family) { return family(before) || family(after); };
  id = changeid;
  stargrade = stars;
  CharacterTransCheck(-1);
  SoundManager::Play(SoundType::SE_Character_Spwan);
  playDiceVoice(id);
  CharacterReset();
  if (either(isArchon)) checkarchon();
  if (before == dicekind::tungguri || after == dicekind::tungguri) checkTungguri();
  if (before == dicekind::balrog || after == dicekind::balrog) checkBalrog();
  if (either(isSiro)) siroBuffCheck();
  checkGodsTears();
  if (isSiro(after) && isRune(rune_SpriteName))
    if (const auto owner = side()) owner->Siro_ComboCountUp(-1);
}

void Character::SwitchCharacter(Character& other) {
  const auto owner = side();
  if (!owner) return;
  const auto pool = ObjectPoolManager::instance;
  std::swap(owner->tile_character[size_t(tileindex)], owner->tile_character[size_t(other.tileindex)]);
  std::swap(tileindex, other.tileindex);
  const Node here = node().parent(), there = other.node().parent();
  node().moveTo(there);
  other.node().moveTo(here);
  for (Character* die : {this, &other}) {
    die->node().place({});
    pool->GetPrefab("Pub_Transformer_lv01", die->node(), 1);
  }
  actionbuffcheck4bay(tileindex);
  actionbuffcheck4bay(other.tileindex);
  for (Character* die : {this, &other}) die->fieldRuneCheck();
  for (Character* die : {this, &other}) die->PrivateObjectReposition();
  for (Character* die : {&other, this}) {
    if (other.kind() == dicekind::tungguri) die->checkTungguri();
    if (isGodsTears(other.kind())) die->checkGodsTears();
  }
  if (isSiro(other.kind())) other.siroBuffCheck();
}

void Character::AddStargrade(int add, int checkValue) {
  const int before = stargrade;
  stargrade = std::min(stargrade + add, 7);
  if (stargrade < 1) {
    stargrade = before;  // a mimic that dies pays SP by its stars
    return DieCharacter(true);
  }
  cancelDrag();
  CharacterTransCheck(checkValue);
  CharacterReset();
  if (kind() != dicekind::mimic) return;  // a mimic pays whenever it changes
  const int now = std::exchange(stargrade, std::clamp(stargrade - add, 1, 7));
  const int value = GetValue(DiceValueType::skill1);
  stargrade = now;
  payOut(value);
}

void Character::DieCharacter(bool withSkill) {
  if (!isfield) return;
  const auto owner = side();
  if (owner && tileindex >= 0 && tileindex < board::tiles) owner->TileIndexSendTCP[size_t(tileindex)] = false;
  isfield = false;
  cancelDrag();
  node().show("ColBox", false);
  actionbuffcheck4bay(tileindex);
  if (withSkill && kind() == dicekind::mimic) payOut(GetValue(DiceValueType::skill1));
  if (isArchon(kind())) checkarchon();
  if (kind() == dicekind::tungguri) checkTungguri();
  if (isGodsTears(kind())) checkGodsTears();
  if (kind() == dicekind::balrog) checkBalrog();
  fieldRuneCheck();
  if (isSiro(kind())) siroBuffCheck();
  hideBuffs(*this);
  destroy(node());
}
