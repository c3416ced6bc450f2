// Hidden heroes may fight as often as they have battles left, and without limit until a time that was bought. Each goes by
// its condition, a row of HiddenHeroCondition.
#pragma once
#include "wire/hidden_heroes.h"

namespace ProcessButton {

bool isWoken(int condition);
int battlesLeft(int condition);
wire::FreeHeroes GetAvailableTimeHiddenHero();
std::string GetHiddenHeroTimeDesc(int64_t end);  // how long that is from now

}  // namespace ProcessButton
