#pragma once
#include "request.h"

namespace server {

void askForReview(Request& request);  // asks for a review in the app store, after a success

}  // namespace server
