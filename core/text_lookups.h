// Texts that are put together or looked for.
#pragma once
#include "engine/format.h"
#include "text_manager.h"

namespace TextManager {

std::string levelText(const TextValue& level);  // "Lv 7", of whatever has levels
std::span<const std::string> inAllLanguages(std::string_view key);
std::string longestText(std::string_view keysStart);  // of all whose keys begin so: what a place must have room for

}  // namespace TextManager
