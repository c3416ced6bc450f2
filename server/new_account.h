// The account of a player who comes for the first time.
#pragma once

#include "world.h"

namespace server {

Account newAccount(const std::string& id, const Content& content, int64_t now);

}  // namespace server
