// Leads a new player's finger: the screen goes dark around one button, and only that can be tapped.
#pragma once
#include "engine/component.h"
#include "ui/windows.h"

// On an object that darkens the screen: keeps one thing above the dark as long as it stands.
class Spotlight : public Component {
 public:
  void turnTo(Node target);
  void onDestroy() override { turnTo({}); }

 private:
  Node target_;
  int layer_ = 0;
};

namespace ProcessButton {

inline Window DiceTutorialObj{Lasts::page};  // the finger, or none

// `tapped` takes the place of what the button does by itself. `lit` is what stays bright, if that is more than the button.
// `hint` is the key of a line beside the finger.
void pointAt(Node button, std::function<void()> tapped = {}, Node lit = {}, std::string_view hint = {});
Node pointedAt();  // the button, or none

}  // namespace ProcessButton
