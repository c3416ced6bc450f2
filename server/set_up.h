// What a player brings to a battle against another one. Both machines go by it, so all but the choice of the dice follows
// from the account, not from what a game says.
#pragma once
#include "account.h"
#include "wire/set_up.h"

namespace server {

class Content;

// Throws when it was told of dice that the player doesn't own, or of one kind twice.
wire::SetUp setUpOf(const Account& account, const Content& content, wire::SetUp told);

}  // namespace server
