// What a player brings to a live battle. Both games rely on it, so everything but the choice of dice comes from the account,
// not from the player's game.
#pragma once
#include "account.h"
#include "wire/set_up.h"

namespace server {

class Content;

wire::SetUp setUpOf(const Account& account, const Content& content);
// Uses the dice that the game has chosen. Throws if the player doesn't own them, or if a kind occurs twice.
wire::SetUp setUpOf(const Account& account, const Content& content, const wire::SetUp& chosen);

}  // namespace server
