// Windows that close by themselves when the player goes on to somewhere else:
//
//   inline Window diceMail{Until::page};   // the open post box, or none
#pragma once
#include "engine/node.h"

namespace ProcessButton {

enum class Until { page, screen };  // another page of the lobby; or only the map or a battle

class Window : public Node {
 public:
  explicit Window(Until until);
  Window(const Window&) = delete;
  Window& operator=(Node node) {
    Node::operator=(node);
    return *this;
  }
};

void closeWindows(Until until);

}  // namespace ProcessButton
