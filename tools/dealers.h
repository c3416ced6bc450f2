// True for dice that deal most of a deck's damage. The others help them.
#pragma once
#include "wire/tables.h"

inline bool dealsDamage(const wire::Tables& tables, int diceKind) {
  constexpr int mainDealer = 3;
  return tables.number(wire::columns::diceTemplate_::AiType, diceKind) == mainDealer;
}
