// The game's reactions to a success of the player, such as an upgrade, a chest or a reward. Features register their own:
//
//   void buystore(const std::vector<std::string_view>& values) { openResults(values.at(0)); }
//   const Reactions reactions{{ReactionType::buystore, buystore}};
#pragma once
#include "wire/requests.h"

namespace GameManager {

using wire::ReactionType;

struct Reactions {
  using Handler = void (*)(const std::vector<std::string_view>& values);  // always has one value, which may be empty
  Reactions(std::initializer_list<std::pair<ReactionType, Handler>> reactions);
};

void react(ReactionType reaction, std::string_view data);  // starts a reaction, as a record from the server does

}  // namespace GameManager
