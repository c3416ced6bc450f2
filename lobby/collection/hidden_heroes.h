// A hidden hero can fight while it has battles left. Some items let it fight without limit for some time. Heroes are
// identified by their condition, a row of HiddenHeroCondition.
#pragma once
#include "wire/hidden_heroes.h"

namespace ProcessButton {

bool isWoken(int condition);
int battlesLeft(int condition);
wire::FreeHeroes GetAvailableTimeHiddenHero();
std::string GetHiddenHeroTimeDesc(int64_t end);  // the time left until then, as text

}  // namespace ProcessButton
