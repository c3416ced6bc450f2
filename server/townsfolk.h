// Townsfolk: computer players with accounts of their own. They fill guilds and rankings from the first day.
#pragma once
#include "world.h"

namespace server {

void createTownsfolk(World& world);  // creates their accounts, but only once
bool isTownsfolk(std::string_view player);
std::string townsperson(int number);  // from 0, which is the strongest
constexpr int townsfolkCount = 36;
std::string similarTownsperson(World& world, int64_t trophies);  // one of the twelve with the most similar trophies

int64_t lastOnline(std::string_view person, int64_t now);  // `now` if they are online
int stateOf(std::string_view person, int64_t now);         // as friends see it: in a battle, or away

}  // namespace server
