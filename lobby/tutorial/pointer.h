// Shows new players where to tap: darkens the screen around one button, and only that button can be tapped.
#pragma once
#include "engine/component.h"
#include "ui/windows.h"

// For an object that darkens the screen: keeps one other node above the dark while the object exists.
class Spotlight : public Component {
 public:
  void highlight(Node target);
  void onDestroy() override { highlight({}); }

 private:
  Node target_;
  int layer_ = 0;
};

namespace ProcessButton {

inline Window DiceTutorialObj{Lasts::page};  // the finger, or none

// `onTap` replaces what the button does. `lit` stays bright instead of only the button.
// `hint` is the text key of a line beside the finger.
void pointAt(Node button, std::function<void()> onTap = {}, Node lit = {}, std::string_view hint = {});
Node pointedAt();  // the button, or none

}  // namespace ProcessButton
