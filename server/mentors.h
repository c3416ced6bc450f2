// Mentors and their pupils, who are rewarded for what they do together.
#pragma once
#include "request.h"

namespace server {

int mentorRewards(Request& request);  // that wait to be taken, on both sides

// A co-op battle; against the computer there is no partner, but a mentor from the town may have stood there.
void countTogether(Request& request, const std::string& partner, int64_t waves);

}  // namespace server
