// Hidden heroes may fight as often as they have uses left, and without limit until a time that was bought.
#pragma once

namespace ProcessButton {

std::map<int, std::string> GetAvailableTimeHiddenHero();       // by condition: when the free use ends, "yyyyMMddHHmm"
std::string GetHiddenHeroTimeDesc(std::string_view timeData);  // how long that is from now

}  // namespace ProcessButton
