// Web pages that list what boxes and capsules contain, and the chance of each die, rune and skin.
#pragma once

#include "content.h"

namespace server {

std::string chancesPage(const Content& content, int language);
std::string capsulesPage(const Content& content, int language);

}  // namespace server
