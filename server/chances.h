// What the shop's boxes hold, and how likely each die, rune and skin is.
#pragma once

#include "content.h"

namespace server {

std::string chancesPage(const Content& content, int language);

}  // namespace server
