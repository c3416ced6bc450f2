#include "battle/base/side.h"

#include "battle/base/battle_manager.h"

Node Side::screenPart() const { return BattleManager::instance->battleObj.findOptional(isme ? "Player" : "Enemmy"); }
Node Side::monsterZone() const { return screenPart().findOptional("MonsterZone"); }
