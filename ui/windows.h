// Windows over the screen. Each closes by itself when the player goes on to somewhere else:
//
//   inline Window diceMail{Lasts::page};          // the open post box, or none
//   openWindow(diceMail, "DicePopUp/DiceMail");
#pragma once
#include "engine/node.h"

namespace ProcessButton {

using Action = std::function<void()>;

enum class Lasts { page, screen };  // another page of the lobby; or only the map or a battle

class Window : public Node {
 public:
  explicit Window(Lasts lasts);
  Window(const Window&) = delete;
  Window& operator=(Node node) {
    Node::operator=(node);
    return *this;
  }
};

// Opens it anew from a template. These buttons, the back key (which presses the first of them) and a tap on "Back" or
// "Background" behind it close it: its opening plays backwards, it is destroyed, and then `closed` runs.
void openWindow(Window& window, std::string_view templateName, Action closed = {},
                std::initializer_list<std::string_view> closing = {"BtnClose"});

// With little in it a window is lower: its "Frame" by so much, and what stands in its upper and its lower part comes closer.
void lower(Node window, float by, std::initializer_list<std::string_view> above,
           std::initializer_list<std::string_view> below);

void closeWindows(Lasts ended);
bool windowIsOpen();  // any

}  // namespace ProcessButton
