// How dice strengthen each other: auras, linked golems, states that depend on the number of dice, and cats on runes.
#include "battle/base/explain.h"
#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "battle/board/special_skill.h"
#include "core/game_data.h"
#include "core/sound_manager.h"
#include "engine/format.h"
#include "engine/sprite_animation.h"
#include "ui/loaders.h"

using namespace GameDataManager;

namespace {

// The first four names point to side neighbours, the last four to diagonal ones.
const char* const allArrows[] = {"left", "right", "up", "down", "le_up", "ri_up", "le_down", "ri_down"};

// Hides the arrows as well as the group, because showing the group again would otherwise bring
// back arrows from the last check. An empty node is ignored.
void hideArrows(Node group) {
  if (!group) return;
  group.hide();
  for (const char* arrow : allArrows) group.findOptional(arrow).hide();
}

// The attack speed columns follow each other by class: class 1 reads attackspeed1 itself, class 3
// the column two further on. A kind with a value below 1 gets no auras, and no arrow is drawn
// towards it.
bool canAttack(const Character& die) { return number(diceTemplate_::attackspeed1 + (die.diceClass - 1), die.id) >= 1; }

// Returns the arrow effect of a kind that strengthens its neighbours; null for other kinds.
const char* arrowEffect(dicekind kind) {
  if (kind == dicekind::wargoods) return "Cri_buff_lv01";
  if (isReaper(kind)) return "Directkill_buff_lv01";
  if (kind == dicekind::scream_hell) return "Directkill_Higherbuff_lv01";
  return kind == dicekind::elf_commander ? "Speedup_buff_lv01" : nullptr;
}

// The tile must already be within the board, as it is used directly as an index. A die that is
// present but not on the field counts as no die.
Ref<Character> dieOnField(const player& side, int tile) {
  const auto die = side.tile_character[size_t(tile)];
  return die && die->isfield ? die : Ref<Character>();
}

}  // namespace

// Run this after the die on a tile has changed. A die's bonuses change only in its own
// actionbuffCheck, so the neighbours must be checked as well as the tile itself. The number of
// neighbours comes from this die's BuffCheckBayCount.
void Character::actionbuffcheck4bay(int tile) {
  const auto owner = side();
  if (!owner || tile < 0 || tile >= board::tiles) return;
  for (const auto& neighbour : board::neighbours(tile, BuffCheckBayCount, isme))
    if (const auto die = dieOnField(*owner, neighbour.tile)) die->actionbuffCheck(false);
  if (const auto die = owner->tile_character[size_t(tile)]) die->actionbuffCheck(false);
}

// Effects made from a prefab are found by their name with "(Clone)" at the end. The potion effects
// are kept in fields instead, so they are hidden separately.
void Character::hideAuraArrows() {
  const Node grid = node().find("FxGrid");
  for (const char* effect : {"Cri_buff_lv01(Clone)", "Directkill_buff_lv01(Clone)", "Directkill_Higherbuff_lv01(Clone)",
                             "Speedup_buff_lv01(Clone)"})
    hideArrows(grid.findOptional(effect));
  hideArrows(GreenPostionBuffFx);
  hideArrows(PurplePostionBuffFx);
}

// Shows an arrow to a neighbour that this die strengthens.
void Character::showAuraArrow(const char* arrow, bool orthogonal) {
  const Node grid = node().find("FxGrid");
  // Takes the node by reference, so that a newly made potion effect is stored in its field and
  // used again next time.
  const auto show = [&](Node& arrows, const char* effect) {
    if (!arrows) arrows = ProcessButton::GetProjectileEffectBase(effect, grid);
    arrows.show();
    arrows.show(arrow);
  };
  if (const char* effect = arrowEffect(kind()); effect && orthogonal) {
    // This node is only a local copy, so the search by name is what prevents a second effect from
    // being made for the next neighbour.
    Node arrows = grid.findOptional(std::string(effect) + "(Clone)");
    show(arrows, effect);
  }
  // Unlike the auras above, the potion aura also reaches diagonal neighbours.
  if (!isGodsTears(kind())) return;
  if (transformState == 2) show(PurplePostionBuffFx, "Purplepotion_buff_lv01");
  else show(GreenPostionBuffFx, "Greenpotion_buff_lv01");
}

// Adds the bonuses that a neighbour gives.
void Character::addAura(const Character& giver, bool orthogonal, Auras& auras) {
  // Bonuses add up over several givers: two neighbours that give 1000 each make 2000. The flags in
  // auras only record which effects to show.
  const dicekind from = giver.kind();
  const auto gives = [&](DiceValueType skill) { return giver.GetValue(skill); };
  // The comma joins both assignments into one statement, so the flag is set only if the condition
  // holds.
  if (orthogonal && from == dicekind::elf_commander) buff_attackspeed += gives(DiceValueType::skill1), auras.speed = true;
  if (orthogonal && from == dicekind::wargoods) buff_criticalrate += gives(DiceValueType::skill1), auras.critical = true;
  if (orthogonal && (isReaper(from) || from == dicekind::scream_hell)) {
    buff_death += gives(DiceValueType::skill1);
    (isReaper(from) ? auras.death : auras.higherDeath) = true;
    auras.deathEffect = cell(diceTemplate_::action_fx, giver.id);
  }
  if (!isGodsTears(from)) return;
  auras.potion = giver.transformState;
  buff_attackspeed += gives(DiceValueType::skill1);
  // State 1 gives only attack speed. State 2 also gives critical rate, damage and double attacks.
  if (auras.potion != 2) return;
  buff_criticalrate += gives(DiceValueType::skill2);
  buff_attackdamage += gives(DiceValueType::skill3);
  buff_DoubleAttackRate += gives(DiceValueType::skill4);
}

// Makes an effect the first time its aura is needed, and afterwards only shows or hides it. The
// sound therefore plays when a speed or critical effect is first made, not when it is shown again.
void Character::showAuras(const Auras& auras, bool isNewSpawnSound) {
  bool isNew = false;
  const auto mark = [&](BuffObjectType_ type, bool on, std::string_view effect) {
    Node& object = BuffObj[size_t(type)];
    if (on && !object) {
      object = BattleManager::instance->addfx_grid(node(), effect);
      isNew |= type == BuffObjectType_::speedup || type == BuffObjectType_::crirate;
    }
    object.show(on);
  };
  const auto effectOf = [](dicekind kind) { return cell(diceTemplate_::action_fx, int(kind)); };
  mark(BuffObjectType_::postionGreenbuff, auras.potion == 1, "Green_Speed_Up_lv01");
  mark(BuffObjectType_::postionPurplebuff, auras.potion == 2, "Purple_Speed_Up_lv01");
  mark(BuffObjectType_::speedup, auras.speed, effectOf(dicekind::elf_commander));
  mark(BuffObjectType_::crirate, auras.critical, effectOf(dicekind::wargoods));
  mark(BuffObjectType_::death, auras.death, auras.deathEffect);
  mark(BuffObjectType_::higherDeath, auras.higherDeath, effectOf(dicekind::scream_hell));
  if (isNew && isNewSpawnSound) SoundManager::Play(SoundType::Buff_Elfspeed_Up);
}

void Character::actionbuffCheck(bool isNewSpawnSound) {
  // Starting from zero makes repeated checks harmless, since addAura only adds. This comes before
  // the early return, so a die with id 0 loses its old bonuses too.
  buff_DoubleAttackRate = buff_death = buff_criticalrate = buff_attackdamage = buff_attackspeed = 0;
  const auto owner = side();
  if (!owner || id == 0) return;
  hideAuraArrows();
  Auras auras;
  for (const auto& neighbour : board::neighbours(tileindex, BuffCheckBayCount, isme)) {
    const auto near = dieOnField(*owner, neighbour.tile);
    // A neighbour that can't attack at the moment neither gives an aura nor gets an arrow.
    if (!near || !near->CCState.isAttack) continue;
    // Lines on the board are three tiles long. From tile 4, the side neighbours 1, 3, 5 and 7
    // differ by 3 or 1, and the diagonal ones 0, 2, 6 and 8 by 4 or 2.
    const int reach = std::abs(neighbour.tile - tileindex);
    const bool orthogonal = reach == 1 || reach == 3;
    // The two calls go in opposite directions: first what the neighbour gives to this die, then an
    // arrow for what this die gives to the neighbour.
    if (canAttack(*this)) addAura(*near, orthogonal, auras);
    if (canAttack(*near)) showAuraArrow(neighbour.arrow, orthogonal);
  }
  showAuras(auras, isNewSpawnSound);
}

// The test is a plain function pointer, so a lambda passed here can't capture anything. Without a
// side, the result is empty.
std::vector<Ref<Character>> Character::findDice(bool (*belongs)(dicekind)) const {
  std::vector<Ref<Character>> found;
  if (const auto owner = side())
    for (const auto& die : owner->dice())
      if (die->isfield && belongs(die->kind())) found.push_back(die);
  return found;
}

// Golems

// Collects all linked golems, and shows arrows from one to the next.
void Character::collectGolems(std::vector<int>& found) {
  // A depth-first search in which the list is both the result and the record of visited tiles. The
  // count check ends the recursion when golems form a ring.
  if (!isfield || kind() != dicekind::tungguri || !TungguriFx || std::ranges::count(found, tileindex)) return;
  found.push_back(tileindex);
  const Node arrows = TungguriFx.find("Golem_buff_lv01");
  // Old arrows must go first, because this search may start from another golem and run the other
  // way.
  for (const char* arrow : {"left", "right", "up", "down"}) arrows.findOptional(arrow).hide();
  const auto owner = side();
  for (const auto& neighbour : board::neighbours(tileindex, 4, isme)) {
    const auto next = dieOnField(*owner, neighbour.tile);
    if (!next || next->kind() != dicekind::tungguri || std::ranges::count(found, neighbour.tile)) continue;
    arrows.show(neighbour.arrow);
    next->collectGolems(found);
  }
}

void Character::linkGolems(const std::vector<int>& group) {
  // A single golem has no link, so only its own effect is hidden.
  if (group.size() < 2) return TungguriFx.hide();
  for (const int tile : group) {
    const auto golem = side()->tile_character[size_t(tile)];
    golem->tunguriLinklist = group;
    golem->TungguriFx.show();
    for (const char* part : {"Sprite", "Sprite (1)"})
      if (const auto animation = golem->TungguriFx.find(part).get<SpriteAnimation>())
        animation->setFramesPerSecond(float(5 * group.size() + 5));
  }
}

// Also works if this die is no longer a golem: its own list then stays empty, and the neighbours
// form their groups without it. They are searched one by one, because the group may have split
// into several.
void Character::checkTungguri() {
  const auto owner = side();
  if (!owner) return;
  tunguriLinklist.clear();
  collectGolems(tunguriLinklist);
  for (const auto& neighbour : board::neighbours(tileindex, 4, isme)) {
    const auto near = dieOnField(*owner, neighbour.tile);
    if (!near || near->kind() != dicekind::tungguri) continue;
    near->tunguriLinklist.clear();
    near->collectGolems(near->tunguriLinklist);
    // Passes a copy, because linkGolems overwrites the list of every golem in the group, including
    // this one.
    near->linkGolems(std::vector(near->tunguriLinklist));
  }
  linkGolems(std::vector(tunguriLinklist));
  GameManager::explain(node().world(), "[FF0000]linked: {0}", tunguriLinklist.size());
}

// States that depend on the number of dice

void Character::checkGodsTears() {
  const auto all = findDice(isGodsTears);
  // The state depends on the exact number: 3 dice are purple, a fourth turns all of them back to
  // green, and a fifth makes them purple again.
  const bool purple = all.size() == 3 || all.size() == 5 || all.size() == 7;
  for (const auto& die : all) {
    die->PurplePostionBuffFx.show(purple);
    die->GreenPostionBuffFx.show(!purple);
    die->transformState = purple ? 2 : 1;
    die->transformState_Update();
  }
  // Needs its own loop: addAura reads the giver's transformState, so all states must be set before
  // any neighbour adds up its bonuses.
  for (const auto& die : all) die->actionbuffcheck4bay(die->tileindex);
}

void Character::checkarchon() {
  const auto all = findDice(isArchon);
  const bool super = all.size() == 1 || all.size() == 4 || all.size() == 9;
  // FlameMaxRangeCheck reads whether this effect is shown, so its visibility is game state and not
  // just decoration.
  for (const auto& die : all) die->SuperArchonFx.show(super);
}

void Character::checkBalrog() {
  const auto all = findDice([](dicekind kind) { return kind == dicekind::balrog; });
  const auto counts = split(cell(systemDataTemplateID_::BalrogAttackRangeData, 5), '#');
  // Compares whole entries as text, so with "1#4" a count of 4 matches, but 14 doesn't.
  const bool super = std::ranges::find(counts, std::to_string(all.size())) != counts.end();
  for (const auto& die : all) die->SuperBalrogFx.show(super);
}

// Each rune colour that any cat stands on strengthens all cats.
void Character::siroBuffCheck() {
  const auto owner = side();
  if (!owner) return;
  for (const auto& die : owner->dice())
    die->buff_siroAtk = die->buff_siroAtkSpd = die->buff_siroCriRate = 0;  // also resets dice that were cats before
  const auto cats = findDice(isSiro);
  // Must come after the reset above, so that bonuses also vanish when the last cat has gone.
  if (cats.empty()) return;
  const auto on = [&](std::string_view rune) {
    return std::ranges::any_of(cats, [&](const auto& cat) { return cat->rune_SpriteName == rune; });
  };
  const bool red = on(redRune), blue = on(blueRune), yellow = on(yellowRune);
  const auto highest = [&](DiceValueType skill) {  // the highest value among the cats
    int value = 0;
    for (const auto& cat : cats) value = std::max(value, cat->GetValue(skill));
    return value;
  };
  // The cat on the rune needn't be the one with the highest value. With values 300 and 500, either
  // cat on red gives both of them 500.
  const int attack = red ? highest(DiceValueType::skill2) : 0, speed = blue ? highest(DiceValueType::skill3) : 0;
  const int critical = yellow ? highest(DiceValueType::skill4) : 0;
  for (const auto& cat : cats) {
    cat->buff_siroAtk = attack;
    cat->buff_siroAtkSpd = speed;
    cat->buff_siroCriRate = critical;
    if (!cat->SiroRuneBuffFx) continue;
    cat->SiroRuneBuffFx.show();
    cat->SiroRuneBuffFx.show("step01", red);
    cat->SiroRuneBuffFx.show("step02", blue);
    cat->SiroRuneBuffFx.show("step03", yellow);
  }
}

// Sets the state anew, then the reach of the aura checks. A checkValue of -1 means that the roll
// is made here; another value is used as the roll itself.
void Character::CharacterTransCheck(int checkValue) {
  transformState = 1;
  const Node light = node().find("ChaLight");
  light.hide();
  if (isHadver(kind())) {
    if (checkValue == -1) checkValue = BattleManager::instance->getrandomnumber(seedtileindex, 0, 10000);
    // A limit of 1000 would give state 2 in about 10% of rolls. Character::update throws the light
    // swords only in that state.
    if (checkValue < number(systemDataTemplateID_::HadverSpecialLightSword, 1)) {
      transformState = 2;
      light.show();
    }
  }
  const auto skills = SpecialSkillManager::instance;
  const bool eight = skills && (isme ? skills->isMy_AwakeGodsTears8BayBuffOn : skills->isEnemy_AwakeGodsTears8BayBuffOn);
  // Applies to all kinds, and decides how many neighbours actionbuffCheck and actionbuffcheck4bay
  // look at. Golem links keep to four.
  BuffCheckBayCount = eight ? 8 : 4;
}
