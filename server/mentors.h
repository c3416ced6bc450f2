// Mentors and their pupils, who are rewarded for what they do together.
#pragma once
#include "request.h"

namespace server {

int mentorRewards(Request& request);  // rewards that can be claimed, as mentor and as pupil

// Counts a co-op battle for the player as mentor or pupil. In a battle against the computer, `partner` is empty: it counts
// if the player's mentor is one of the townsfolk.
void countTogether(Request& request, const std::string& partner, int64_t waves);

}  // namespace server
