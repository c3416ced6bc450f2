// What a player brings to a battle against another one. Both machines go by it, so all but the choice of the dice follows
// from the account, not from what a game says.
#pragma once
#include "account.h"

namespace server {

class Content;

struct SetUp {  // the places in it: first come the five dice, each with its class
  static constexpr size_t critical = 10, runes = 11, name = 20, trophies = 21, room = 22, grade = 23, castle = 24,
                          bigRunes = 25, skins = 26, power = 27, skills = 28, castleLevel = 31, winRate = 32,
                          skinsOwned = 33, masteries = 34, fields = 35;
  static constexpr size_t kind(size_t slot) { return 2 * slot; }
  static constexpr size_t level(size_t slot) { return 2 * slot + 1; }
};

// Throws when it was told of dice that the player doesn't own.
std::vector<std::string> setUpOf(const Account& account, const Content& content, std::span<const std::string_view> told);

}  // namespace server
