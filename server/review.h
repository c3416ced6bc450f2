#pragma once
#include "request.h"

namespace server {

void askForReview(Request& request);  // of a player who has every reason to be happy

}  // namespace server
