// What a player brings to a battle against another one. Both machines go by it, so all but the choice of the dice follows
// from the account, not from what a game says.
#pragma once
#include "account.h"
#include "wire/set_up.h"

namespace server {

class Content;

wire::SetUp setUpOf(const Account& account, const Content& content);
// With the dice that it was told of. Throws when the player doesn't own them, or when one kind comes twice.
wire::SetUp setUpOf(const Account& account, const Content& content, const wire::SetUp& told);

}  // namespace server
