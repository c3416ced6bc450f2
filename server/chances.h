// What the shop's boxes and the capsules hold, and how likely each die, rune and skin is.
#pragma once

#include "content.h"

namespace server {

std::string chancesPage(const Content& content, int language);
std::string capsulesPage(const Content& content, int language);

}  // namespace server
