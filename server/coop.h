// Co-op's tickets: a battle takes one of the day on which it began.
#pragma once
#include "account.h"

namespace server {

constexpr const char* dayOfBattle = "co-op day";  // the note of the day on which one with the computer began

bool mayFightTogether(const Account& account);  // has a ticket, or needs none in the lesson

}  // namespace server
