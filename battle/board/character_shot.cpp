// Fires projectiles. Each one carries all values that its hit needs.
#include "battle/base/kinds.h"
#include "battle/base/object_pool.h"
#include "battle/board/character.h"
#include "battle/weapons/missile.h"
#include "core/dice_texts.h"
#include "core/game_data.h"
#include "engine/format.h"

using namespace GameDataManager;
using battletype = BattleManager::battletype;

namespace {

// True if this shot uses the special projectile of the die's kind.
bool isSpecial(const Character& die, const Monster& target) {
  if (BattleManager::instance->battle_type == battletype::Idle) return false;
  switch (die.kind()) {
    case dicekind::ancient_warrior: return target.isBoss();
    case dicekind::elf_archer: return die.TotalAttackCount % 3 == 0;
    case dicekind::liz: return die.transformState == 2;
    case dicekind::tungguri: return die.TungguriFx.shown();
    default: return isWindSpirit(die.kind()) && die.transformState == 3;
  }
}

// In live duels, a castle raises the damage and skill values of its own dice once more, except for durations.
float castleBonus(const Character& die) {
  return BattleManager::instance->battle_type == battletype::pvp ? float(die.side()->castleAttackBonus(die.id)) / 10000 : 0;
}

// Copies the values of the die and the shot to the projectile.
void fillMissile(Missile& missile, const Character& die, const Character::Shot& shot, bool special) {
  const auto raised = [bonus = castleBonus(die)](auto value) {
    return value + saturate<decltype(value)>(bonus * float(value));
  };
  missile.hit = {.isme = die.isme,
                 .diceID = die.id,
                 .damage = raised(shot.damage),
                 .isCri = shot.isCri,
                 .DamageColor = parseColor(cell(diceTemplate_::effect_damage_RGB, die.id)),
                 .rune_SpriteName = std::string(shot.rune),
                 .tileindex = die.tileindex};
  missile.isDeath = shot.isDeath;
  const auto skill = [&](int i) {
    const int value = shot.skills[size_t(i)];
    return ProcessButton::isTime(ProcessButton::skillType(die.id, i)) ? value : raised(value);
  };
  missile.skill1Value = skill(0);
  missile.skill2Value = skill(1);
  missile.skill3Value = skill(2);
  missile.skill4Value = skill(3);
  missile.rune_addCriDmg = shot.addCriDmg;
  missile.shootCount = die.TotalAttackCount;
  missile.LastAttackCount = die.lastattackcount;
  missile.windSpiritState = die.transformState;
  missile.missilespeed = number(diceTemplate_::missilespeed, die.id);
  missile.IsGrardianMissile = false;
  missile.MakeHistory = special ? 1 : 2;
}

}  // namespace

void Character::fireMissile(Node aim, const Shot& shot) {
  const auto target = aim.get<Monster>();
  const bool hasNoEffect = shot.damage == 0 && std::ranges::count(shot.skills, 0) == std::ssize(shot.skills);
  if (!target || hasNoEffect) return;
  if (isRune(shot.rune) && number(systemDataTemplateID_::FieldRuneSpawnNextExp, 1) == 2)
    side()->GainTileRuneExp(tileindex, 1);

  const bool special = isSpecial(*this, *target);
  const Node object = missilemanager::instance->GetMissilePrefab(id, special ? 2 : 1);
  const auto missile = object.get<Missile>();
  if (!missile) return;
  showEmblem(object, id);
  ObjectPoolManager::instance->GetPrefab(isWindSpirit(kind()) && transformState == 3 ? "Shoot_lv02" : "Shoot_lv01", node(),
                                         1);
  if (special && kind() == dicekind::elf_archer)
    BattleManager::instance->addfx_notgrid(node().parent(), "SArrow_sign_lv01", 5);

  fillMissile(*missile, *this, shot, special);
  Vec2 from = node().parent().world();
  if (shot.volleyIndex) {  // the start decides when the shot lands: it must be the same on both machines
    const float angle = 2.4f * float(TotalAttackCount + shot.volleyIndex);
    const Vec2 offset = Vec2{std::cos(angle), std::sin(angle)} * 0.05f;
    from += isme ? offset : BattleMode::current->mirrored(offset);
  }
  missile->launch(from, aim);
  if (kind() == dicekind::photo_cannon) {  // a laser hits at once
    object.placeWorld(aim.world());
    for (const char* trail : {"Sprite (1)", "P_sq_electronic_a01 (3)"}) object.findOptional(trail).hide();
  }
}
