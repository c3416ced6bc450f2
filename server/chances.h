// A page for the player's browser: what the shop's boxes hold, and how likely each die, rune and skin is.
#pragma once

#include "content.h"

namespace server {

std::string chancesPage(const Content& content, std::string_view language);  // "ko", "en" or "ja"

}  // namespace server
