// The post: presents that the server sends, also to players who are offline.
#pragma once
#include "request.h"
#include "wire/goods.h"

namespace server {

struct Letter {
  wire::Goods goods;
  std::string title, text;                // text keys
  std::vector<std::string> textValues{};  // values for {0}, {1} ... in the text
};
void sendLetter(World& world, const std::string& player, const Letter& letter);
// Sends a letter to the player who makes the request. Their lobby shows at once that post has arrived.
void sendLetter(Request& request, const Letter& letter);

// Sends rewards that a player has earned but not claimed, before they are reset.
void sendUnclaimed(Request& request, const std::vector<wire::Goods>& goods, const std::string& title,
                   const std::string& text);

}  // namespace server
