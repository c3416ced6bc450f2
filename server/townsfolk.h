// Computer players with accounts of their own, so that guilds and rankings have people in them from the first day on.
#pragma once
#include "world.h"

namespace server {

void settle(World& world);  // unless they live here already
bool isTownsfolk(std::string_view player);
std::string townsperson(int number);  // from 0, the strongest
constexpr int townsfolk = 36;
std::string someoneLike(World& world, int64_t trophies);  // one of the dozen who have about as many

int64_t lastHere(std::string_view person, int64_t now);  // now: they are about
int stateOf(std::string_view person, int64_t now);       // as their friends see it: always busy, or away

}  // namespace server
