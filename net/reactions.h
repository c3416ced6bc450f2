// How the game reacts to what the player has achieved: upgrades, chests, rewards. Each reaction is played by the feature
// that it belongs to:
//
//   void buystore(const std::vector<std::string_view>& values) { openResults(values.at(0)); }
//   const Reactions reactions{{ReactionType::buystore, buystore}};
#pragma once
#include "wire/requests.h"

namespace GameManager {

using wire::ReactionType;

struct Reactions {
  using React = void (*)(const std::vector<std::string_view>& values);  // always at least one, perhaps empty
  Reactions(std::initializer_list<std::pair<ReactionType, React>> reactions);
};

void react(ReactionType reaction, std::string_view data);  // as if the server had said so

}  // namespace GameManager
