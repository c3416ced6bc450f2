// Summoning, powering up and special skills, for the player and the computer.
#include "battle/base/explain.h"
#include "battle/base/object_pool.h"
#include "battle/board/special_skill.h"
#include "battle/enemies/monstergenerate.h"
#include "battle/frame/battle_frame.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/random.h"
#include "engine/tween.h"

using namespace GameDataManager;

bool BattleFrame::isButtonEnabled(bool isme, Button button) const {
  return GetPlayerbyBattle(isme) && BattleManager::instance->isRuneSpawnComplete && allows(isme, button);
}

bool BattleFrame::onbutton(bool isme, Button button, int value, bool isDrag, bool isCheckOver) {
  if (button == Button::finish1) {
    if (!resultobj) return false;
    leave();
    return true;
  }
  if (!isButtonEnabled(isme, button)) return false;
  if (button == Button::auto_) {
    toggleAuto();
    return true;
  }
  const auto owner = GetPlayerbyBattle(isme);
  bool done = true;
  if (button == Button::attack) done = summon(*owner);
  if (button == Button::deck_character_levelup) {
    if (value < 0 || value > 4 || !owner->deck_character[size_t(value)]) return false;
    done = isDrag && isCheckOver ? fireSkill(*owner, value) : powerUp(*owner, value);
  }
  if (done) updateDeckDiceinfo();
  return done;
}

void BattleFrame::tap(bool isme, Button button, int value) {
  if (onbutton(isme, button, value, false, false) || !isButtonEnabled(isme, button)) return;
  const auto owner = GetPlayerbyBattle(isme);
  const bool isSummon = button == Button::attack;
  const auto die = !isSummon ? owner->deck_character.at(size_t(value)) : Ref<Character>();
  const int price = isSummon ? owner->sp_button : die ? powerUpCost(die->powUplevel) : 0;
  SoundManager::Play(SoundType::Buttion03);
  if (owner->sp_mysp >= price) return;
  for (const char* name : {"CurrentSp", isme ? "DownCurrentSp" : "UpCurrentSp"}) restartTweens(screen().findOptional(name));
}

int BattleFrame::GetEmptyTileCharacterCount(bool isme) const {
  const auto owner = GetPlayerbyBattle(isme);
  int count = 0;
  for (size_t tile = 0; owner && tile < board::tiles; ++tile)
    count += !owner->tile_character[tile] && !owner->TileIndexSendTCP[tile];
  return count;
}

int BattleFrame::GetEmptyRuneTileIndex(bool isme, bool bReverse) const {
  const auto owner = GetPlayerbyBattle(isme);
  std::vector<int> found;
  for (int tile = 0; owner && tile < board::tiles; ++tile) {
    if (owner->tile_character[size_t(tile)] || owner->TileIndexSendTCP[size_t(tile)]) continue;
    if (owner->showsRune(tile) != bReverse) found.push_back(tile);
  }
  return found.empty() ? -1 : found[size_t(ruleRandom.range(0, int(found.size())))];
}

int BattleFrame::chooseTileByRunes(player& owner) const {
  const int free = GetEmptyTileCharacterCount(owner.isme);
  const float probability = decimal(SpawnOnRuneCorrect_::probability, 16 - free) / 10000;
  const int runeTile = GetEmptyRuneTileIndex(owner.isme, false), plainTile = GetEmptyRuneTileIndex(owner.isme, true);
  const bool onRune = ruleRandom.range(0.f, 1.f) < probability;
  if (onRune && runeTile >= 0)
    GameManager::explain(getcombattileobj(owner.isme, runeTile).world(), "[FF0000]on a rune: {0:N0}%[-]", probability * 100);
  return plainTile < 0 || (onRune && runeTile >= 0) ? runeTile : plainTile;
}

bool BattleFrame::summon(player& owner) {
  const auto battle = BattleManager::instance;
  const bool affordable = owner.sp_mysp >= owner.sp_button || GameManager::IsLogDebuggingMode;
  if (!affordable || GetEmptyTileCharacterCount(owner.isme) == 0) return false;
  int tile = chooseTile(owner);
  if (tile < 0) return false;
  int slot = battle->getrandomnumber_bydeck(int(eRandomSeed::randomTargetObj));
  adjustSummon(owner, tile, slot);
  if (owner.isme) ObjectPoolManager::instance->getPrefabOverConsole("CombatButton_lv01", screen().find("Attack").world(), 1);
  owner.summonOnto(tile, slot);
  const int price = owner.sp_button;
  owner.sp_button += 10;
  owner.GainSP(-price, false);
  return true;
}

bool BattleFrame::powerUp(player& owner, int slot) {
  if (!isPossiblePowerUp(owner.isme, slot)) return false;
  payForPowerUp(owner, slot);
  applyPowerUp(owner, slot, owner.deck_character[size_t(slot)]->powUplevel);
  return true;
}

void BattleFrame::payForPowerUp(player& owner, int slot) {
  Character& model = *owner.deck_character[size_t(slot)];
  const int price = powerUpCost(model.powUplevel++);
  owner.OncePowUp_Auto = true;
  owner.GainSP(-price, false);
  if (owner.isme) ObjectPoolManager::instance->getPrefabOverConsole("Char_Levelup_a01", model.node().world());
  SoundManager::Play(SoundType::Battle_PowerUp);
}

void BattleFrame::applyPowerUp(player& owner, int slot, int level) {
  Character& model = *owner.deck_character.at(size_t(slot));
  model.powUplevel = level;
  ++owner.PowerUpCount;
  for (const auto& board : {my_player_me, my_player_you}) {
    if (!board || board->deck_character[size_t(slot)].get() != &model) continue;  // two boards may share a deck
    for (const auto& die : board->dice()) {
      if (die->id != model.id) continue;
      die->node().show("Lvup");
      restartTweens(die->node().find("Lvup"));
      die->RefreshPowerUpLevel(level);
      die->PlayTweenEffect(0);
    }
  }
}

bool BattleFrame::fireSkill(player& owner, int slot) {
  if (!owner.isSpecialSkill_FireReady[size_t(slot)]) return false;
  SoundManager::Play(SoundType::Battle_SpecialSkill_KeyDown);
  return SpecialSkillManager::instance->FireSpecialSkillCoroutine(owner.isme, slot);
}

void BattleFrame::toggleAuto() {
  isAuto = !isAuto;
  for (const char* mark : {"Auto/OnLight", "Auto/AutoArrow"}) screen().show(mark, isAuto);
}

// A charged skill follows the finger. It fires when it reaches the field.
void BattleFrame::dragSkill(int slot) {
  const auto battle = BattleManager::instance;
  const Node place = getcombatdeckobj(true).at(size_t(slot)), marker = place.find("DragChar");
  if (!place.shown("Sprite/FullGageFX") && !place.shown("Sprite/FreeFullGageFX")) return;
  for (const Node part : {marker, place.find("Cover"), screen().find("Activefield")}) part.show();
  battle->SpecialSkillDragOnChaseObject = marker;
  if (marker.world().y <= screen().find("SkillField").world().y || !monstergenerate::instance->IsMonsterInField(true))
    return;
  endDrag(slot);
  onbutton(true, Button::deck_character_levelup, slot, true, true);
  Touch::cancelAll();
}

void BattleFrame::endDrag(int slot) {
  const Node place = getcombatdeckobj(true).at(size_t(slot));
  for (const Node part : {place.find("DragChar"), place.find("Cover"), screen().find("Activefield")}) part.hide();
  place.find("DragChar").place({});
  BattleManager::instance->SpecialSkillDragOnChaseObject = {};
}
