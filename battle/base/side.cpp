#include "battle/base/side.h"

#include "battle/base/battle_manager.h"

Node Side::root() const { return BattleManager::instance->battleObj.findOptional(isme ? "Player" : "Enemmy"); }
Node Side::monsterZone() const { return root().findOptional("MonsterZone"); }
