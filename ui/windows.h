// Windows on top of a screen. They close by themselves when the player moves to another page or screen:
//
//   inline Window diceMail{Lasts::page};          // the open post box, or none
//   openWindow(diceMail, "DicePopUp/DiceMail");
#pragma once
#include "engine/node.h"

namespace ProcessButton {

using Action = std::function<void()>;

enum class Lasts { page, screen };  // until the player opens another page of the lobby, or leaves the lobby

class Window : public Node {
 public:
  explicit Window(Lasts lasts);
  Window(const Window&) = delete;
  Window& operator=(Node node) {
    Node::operator=(node);
    return *this;
  }
};

// Opens a window from a template, and first destroys the one that is open. The buttons in `closing`, the back key and a tap
// on "Back" or "Background" close it: the opening animation plays in reverse, then `closed` runs. The back key presses the
// first button in `closing`.
void openWindow(Window& window, std::string_view templateName, Action closed = {},
                std::initializer_list<std::string_view> closing = {"BtnClose"});

// Reduces the height of a window that has little content. Its "Frame" shrinks by `by`. The parts in `above` move down, those
// in `below` move up.
void shrinkWindow(Node window, float by, std::initializer_list<std::string_view> above,
                  std::initializer_list<std::string_view> below);

void closeWindows(Lasts ended);
bool windowIsOpen();  // true if any window is open

}  // namespace ProcessButton
