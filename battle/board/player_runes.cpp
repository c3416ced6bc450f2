// Field runes: three coloured tiles on each side strengthen the die that stands on them. Runes grow and spread.
#include "battle/board/character.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "core/rune_bonus.h"
#include "core/sound_manager.h"
#include "engine/clock.h"
#include "engine/touch.h"
#include "engine/tween.h"
#include "ui/animations.h"
#include "ui/loaders.h"
#include "ui/requests.h"
#include "wire/battle_messages.h"

using namespace GameDataManager;
using RuneImage = BattleManager::RuneImage;

namespace {

constexpr int maxLevel = 3;

struct RuneEffects {
  Node floor, equip;
};

// Returns the effects of a tile's rune.
RuneEffects findRune(Node tile, const RuneLook& look) {
  return {tile.findOptional(std::string(look.floor) + "(Clone)"), tile.findOptional(std::string(look.equip) + "(Clone)")};
}

bool isColour(int type) { return type >= 1 && type <= 3; }

void createRune(Node tile, const RuneLook& look) {
  const Node floor = ProcessButton::GetProjectileEffectBase(look.floor, tile);
  const Node equip = ProcessButton::GetProjectileEffectBase(look.equip, tile);
  floor.toBack();
  for (const Node part : {floor, equip}) {
    part.keepUpright();
    part.sprite("ability", look.sprite);
  }
  equip.place(RuneLook::badge);
  equip.hide();
}

int requiredExp(int level) { return level < maxLevel ? number(systemDataTemplateID_::FieldRuneSpawnNextExp, level + 1) : 0; }

}  // namespace

player::RuneBonus& player::runeOf(RuneImage colour) {
  return colour == RuneImage::Red ? RedRune : colour == RuneImage::Blue ? BlueRune : YellowRune;
}

Routine SpawnFieldRunes(bool isme) {
  const auto battle = BattleManager::instance;
  const auto side = GetPlayerbyBattle(isme);
  const auto tutorialStep = playerinfo::Data_int[playerinfo::ST_characterdata_int::tutorialindex];
  if (!side || tutorialStep == 1) {
    battle->isRuneSpawnComplete = true;
    co_return;
  }
  const auto tiles =
      battle->GetRandomInt(int(isme ? eRandomSeed::RuneSpawnPosition : eRandomSeed::RuneSpawnPositionEnemy), 3, 0, 15);
  for (int i = 0; i < 3; ++i) side->TileRuneInfoArray[size_t(tiles[size_t(i)])] = {true, i + 1, 1, 0};

  const auto summonButton = battle->battleObj.findOptional("Attack").get<TouchArea>();
  if (summonButton) summonButton->enable(false);
  const OnScopeExit free([summonButton] {
    if (summonButton) summonButton->enable();
  });
  co_await RealSeconds(2.5f);
  for (int i = 0; i < 3 && side; ++i) {
    if (!side->layRune(tiles[size_t(i)])) continue;
    SoundManager::Play(SoundType::Battle_RuneSetting);
    co_await RealSeconds(0.15f + 0.05f * float(i));  // summons wait for this, so it must take equally long on both machines
  }
  if (++battle->SpawnFieldRunesCallCount > 1) battle->isRuneSpawnComplete = true;
}

bool player::layRune(int tile) {
  const int type = TileRuneInfoArray.at(size_t(tile)).type;
  if (!isColour(type)) return false;
  const RuneLook& look = lookOf(RuneImage(type));
  const auto& bonus = runeOf(look.colour);
  if (!bonus.AtkBonus && !bonus.CriDmgBonus && !bonus.AtkSpdBonus) return false;
  const Node place = BattleManager::instance->getcombattileobj(isme, tile);
  if (!findRune(place, look).floor) createRune(place, look);
  return true;
}

bool player::showsRune(int tile) const {
  const Node place = BattleManager::instance->getcombattileobj(isme, tile);
  return std::ranges::any_of(runeLooks, [&](const RuneLook& look) { return bool(findRune(place, look).floor); });
}

void player::GainTileRuneExp(int tile, int exp) {
  if (tile < 0 || tile >= board::tiles) return;
  auto& rune = TileRuneInfoArray[size_t(tile)];
  if (!isColour(rune.type)) return;
  rune.curExp += exp;
  if (const int need = requiredExp(rune.level); need && rune.curExp >= need) {
    rune.curExp -= need;
    ++rune.level;
    const auto battle = BattleManager::instance;
    if (!battle->isLive()) start(CopySpawnRune(tile));
    else if (isme || battle->isSoloPlaying)
      ProcessButton::SendServerTCP(wire::Totalpacket_type_battle::pt_CopySpawnRune,
                                   std::to_string(tile) + (isme ? "" : "|0"));
  }
  if (exp <= 0 || !tile_character[size_t(tile)]) return;
  const Node equip = findRune(BattleManager::instance->getcombattileobj(isme, tile), lookOf(RuneImage(rune.type))).equip;
  const int next = requiredExp(rune.level);
  const Node gauge = equip.findOptional("RuneGage");
  gauge.show(isme && next);
  if (gauge.shown()) gauge.fill("Bar", float(rune.curExp) / float(next));
}

Routine player::CopySpawnRune(int source) {
  const auto battle = BattleManager::instance;
  const auto from = TileRuneInfoArray.at(size_t(source));
  if (!isColour(from.type)) co_return;
  const RuneLook& look = lookOf(RuneImage(from.type));
  const RuneEffects rune = findRune(battle->getcombattileobj(isme, source), look);
  if (!rune.floor || !rune.equip) co_return;
  const auto shuffledTiles =
      battle->GetRandomInt(int(isme ? eRandomSeed::RuneSpawnPosition : eRandomSeed::RuneSpawnPositionEnemy), 15, 0, 15);
  const auto target =
      std::ranges::find_if(shuffledTiles, [&](int tile) { return !TileRuneInfoArray[size_t(tile)].isField; });
  if (target == shuffledTiles.end()) co_return;
  const int tile = *target;
  TileRuneInfoArray[size_t(tile)] = {true, from.type, from.level, 0};

  const Node place = battle->getcombattileobj(isme, tile);
  const Vec2 start = rune.equip.world(), to = place.world();
  const Node orb = battle->addfx_battle(start, "Rune_Energy_a01");
  const Vec2 bend1 = start + Vec2{0, visualRandom.range(0.f, 0.5f) * (isme ? 1.f : -1.f)},
             bend2 = start + Vec2{visualRandom.range(-0.5f, 0.5f), 0};
  for (float t = 0; t < 1 && orb; t += Clock::delta() / 2) {
    orb.placeWorld(ProcessButton::CalculateCubicBezierPoint(t, start, bend1, bend2, to));
    co_await NextTick();
  }
  orb.hide();
  battle->addfx_battle(to, "Rune_Add");
  SoundManager::Play(SoundType::Battle_RuneSetting2);
  createRune(place, look);
  if (const auto die = tile_character[size_t(tile)]) {
    die->fieldRuneCheck();
    if (isSiro(die->kind())) die->siroBuffCheck();
  }
}

void Character::fieldRuneCheck() {
  const Node tile = node().parent();
  const auto owner = side();
  if (!tile || !owner || BattleManager::instance->battle_type == BattleManager::battletype::punitiveWar) return;
  rune_SpriteName = "None";
  rune_attackBonus = rune_criticalBonus = rune_AttackSpeedBonus = 0;
  for (const RuneLook& look : runeLooks) {
    const RuneEffects rune = findRune(tile, look);
    if (!rune.floor) continue;
    rune.floor.show(!isfield);
    rune.equip.show(isfield);
    restartTweens(isfield ? rune.equip : rune.floor);
    if (!isfield) continue;
    SoundManager::Play(SoundType::Battle_RuneEquip);
    const auto& bonus = owner->runeOf(look.colour);
    rune_attackBonus += bonus.AtkBonus;
    rune_criticalBonus += bonus.CriDmgBonus;
    rune_AttackSpeedBonus += bonus.AtkSpdBonus;
    rune_SpriteName = look.sprite;
  }
}

std::string Character::GetfieldRuneStat(float& attack, float& speed, float& critical, int& type) const {
  static constexpr const char* colourTags[] = {"[FFFFFF]", "[FF0000]", "[0000FF]", "[FFD400]"};
  type = 0;
  for (const RuneLook& look : runeLooks)
    if (rune_SpriteName == look.sprite) type = int(look.colour);
  attack += float(rune_attackBonus) / 100;
  speed += float(rune_AttackSpeedBonus) / 100;
  critical += float(rune_criticalBonus) / 100;
  return colourTags[type];
}

void player::CheckBigRuneBuffList(const wire::RuneBuffs& buffs) {
  for (const auto& [row, level] : buffs) {
    const int type = row > 0 ? number(BigRuneBuffTypeTemplate_::BuffType, row) : 0;
    if (type < 1 || type > 9) continue;
    RuneBonus& colour = type <= 3 ? RedRune : type <= 6 ? YellowRune : BlueRune;
    int* const bonuses[] = {&colour.AtkBonus, &colour.CriDmgBonus, &colour.AtkSpdBonus};
    int& bonus = *bonuses[(type - 1) % 3];
    bonus += int(ProcessButton::shareOfBuff(row, level) * float(bonus));
  }
}
