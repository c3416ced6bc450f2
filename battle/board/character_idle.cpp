#include "battle/board/character_idle.h"

#include "battle/base/kinds.h"
#include "battle/board/character.h"
#include "battle/enemies/monster.h"
#include "core/game_data.h"
#include "core/playerinfo.h"
#include "engine/format.h"

using namespace GameDataManager;

namespace {
const Registered<Character_Idle> registered("Character_Idle");
}

void Character_Idle::SetCharacterData(bool mine, int tile, const DieSpec& spec, bool, bool) {
  isme = mine;
  id = spec.kind;
  diceClass = spec.diceClass;
  powUplevel = spec.powUpLevel;
  stargrade = spec.stargrade;
  tileindex = seedtileindex = tile;
  skin = spec.skin;
  crirate = number(systemDataTemplateID_::DefaultCharacterCriticalRate, 1);
}

void Character_Idle::CharacterReset() {
  BattleManager::instance->SetDiceIcon(node(), id, skin.index);
  ResetAttackSpeed();
  actionbuffcheck4bay(tileindex);
  actionbuffCheck(false);
}

void Character_Idle::update() {
  const auto battle = BattleManager::instance;
  if (!battle || battle->isOnHold() || !BattleMode::current || BattleMode::current->areDiceStopped() || id == 0) return;
  if (!MissileAttackCheck()) return;
  ++TotalAttackCount;
  targetObject = findtargetobj(number(diceTemplate_::target, id));
  const int64_t damage = getdamage(targetObject, classValue(DiceValueType::damage), false);
  const auto roll = [&] { return battle->getrandomnumber(seedtileindex, 0, 10000); };
  const bool isCri = roll() < crirate + buff_criticalrate, isDeath = roll() < buff_death;
  if (kind() == dicekind::thorn_fairy || laysMines(kind())) return;  // nothing is laid on the path in the idle battle
  fireMissile(targetObject, {.damage = damage, .isCri = isCri, .isDeath = isDeath});
}

int64_t Character_Idle::getdamage(Node target, int64_t base, bool) {
  const auto monster = target.get<Monster>();
  if (!monster) return 0;
  const float skill = float(classValue(DiceValueType::skill1)) / 10000;
  float factor = 1;
  if (kind() == dicekind::ancient_warrior && monster->isBoss()) factor = skill;
  if (kind() == dicekind::praying_priest || kind() == dicekind::rete)
    factor += float(poweredValue(DiceValueType::skill1)) / 10000;
  if (kind() == dicekind::straight)
    base = BattleManager::instance->getrandomnumber(seedtileindex, saturate<int>(double(base)),
                                                    playerinfo::GetTotalCriticalDamage());
  const bool stacksDamage = kind() == dicekind::photo_cannon || isArchon(kind()) || kind() == dicekind::balrog;
  if (stacksDamage) {  // stronger with each hit on the same monster
    lastattackcount = target == LastAttackObj ? lastattackcount + 1 : 0;
    LastAttackObj = target;
    base += base * lastattackcount;
  }
  const int power = number(diceTemplate_::damage_powerupvalue, id) * (powUplevel - 1);
  return stargrade * saturate<int64_t>(factor * float(base + power));
}

std::vector<Ref<Character>> Character_Idle::neighbours(int tile) const {
  std::vector<Ref<Character>> found;
  const auto owner = side();
  for (const auto& neighbour : board::neighbours(tile, 4, isme))
    if (owner && std::abs(neighbour.tile - tile) == 1 && neighbour.tile < places)
      if (const auto die = owner->tile_character[size_t(neighbour.tile)]; die && die->isfield) found.push_back(die);
  return found;
}

void Character_Idle::actionbuffcheck4bay(int tile) {
  for (const auto& die : neighbours(tile)) die->actionbuffCheck(false);
}

void Character_Idle::actionbuffCheck(bool) {
  if (!isfield || id == 0) return;
  buff_death = buff_criticalrate = buff_attackdamage = buff_attackspeed = 0;
  for (Node& effect : BuffObj) destroy(std::exchange(effect, {}));
  const bool attacks = number(diceTemplate_::attackspeed1 + (diceClass - 1), id) > 0;
  const auto receive = [&](int& buff, BuffObjectType_ type, const Character& giver, int value) {
    buff += value;
    Node& effect = BuffObj[size_t(type)];
    if (!effect) effect = BattleManager::instance->addfx_grid(node(), cell(diceTemplate_::action_fx, giver.id));
  };
  for (const auto& near : neighbours(tileindex)) {
    const int power = number(diceTemplate_::skill1_powerupvalue, near->id) * (powUplevel - 1);
    const int value = number(diceTemplate_::skill1_value1 + (diceClass - 1), near->id);
    const int raised = near->stargrade * (power + value), death = power + near->stargrade * value;
    if (near->kind() == dicekind::elf_commander && attacks)
      receive(buff_attackspeed, BuffObjectType_::speedup, *near, raised);
    if (near->kind() == dicekind::wargoods && attacks) receive(buff_criticalrate, BuffObjectType_::crirate, *near, raised);
    if (isReaper(near->kind()) && (attacks || near->kind() == dicekind::hell_reaper))
      receive(buff_death, BuffObjectType_::death, *near, death);
    if (near->kind() == dicekind::scream_hell) receive(buff_death, BuffObjectType_::higherDeath, *near, death);
  }
}
