// Hidden heroes may fight as often as they have battles left, and without limit until a time that was bought. Each goes by
// its condition, a row of HiddenHeroCondition.
#pragma once

namespace ProcessButton {

bool isWoken(int condition);
int battlesLeft(int condition);
std::map<int, std::string> GetAvailableTimeHiddenHero();       // by condition: when the free use ends, "yyyyMMddHHmm"
std::string GetHiddenHeroTimeDesc(std::string_view timeData);  // how long that is from now

}  // namespace ProcessButton
