// The post: presents that the server sends, also to players who aren't here.
#pragma once
#include "request.h"
#include "wire/goods.h"

namespace server {

struct Letter {
  wire::Goods goods;
  std::string title, text;             // keys
  std::vector<std::string> filling{};  // of the text's places {0}, {1} ...
};
void sendLetter(World& world, const std::string& player, const Letter& letter);
void sendLetter(Request& request, const Letter& letter);  // to who asks: the lobby shows at once that post has come

// What a player has reached and not claimed, before it begins anew.
void sendWhatIsLeft(Request& request, const std::vector<wire::Goods>& goods, const std::string& title,
                    const std::string& text);

}  // namespace server
