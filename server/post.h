// The post: presents that the server sends, also to players who aren't here.
#pragma once
#include "wire/goods.h"
#include "world.h"

namespace server {

struct Letter {
  wire::Goods goods;
  std::string title, text;             // keys
  std::vector<std::string> filling{};  // of the text's places {0}, {1} ...
};
void sendLetter(World& world, const std::string& player, const Letter& letter);

}  // namespace server
