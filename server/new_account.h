// Creates the account of a new player.
#pragma once

#include "world.h"

namespace server {

Account newAccount(const std::string& id, const Content& content, int64_t now);

}  // namespace server
