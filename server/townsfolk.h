// Computer players with accounts of their own, so that guilds and rankings have people in them from the first day on.
#pragma once
#include "world.h"

namespace server {

void settle(World& world);  // unless they live here already
bool isTownsfolk(std::string_view player);
std::string townsperson(int number);  // from 0, the strongest
constexpr int townsfolk = 36;

}  // namespace server
