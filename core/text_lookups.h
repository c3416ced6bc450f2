// Builds and finds texts.
#pragma once
#include "engine/format.h"
#include "text_manager.h"

namespace TextManager {

std::string levelText(const TextValue& level);  // "Lv 7"
std::span<const std::string> inAllLanguages(std::string_view key);
std::string longestText(std::string_view keyPrefix);  // of all texts whose keys start with this; to check that they fit

}  // namespace TextManager
