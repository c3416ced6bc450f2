// A button that closes its window: the window's opening is played backwards first. The back key presses it too.
#pragma once
#include "core/sound_type.h"
#include "engine/button.h"

class UICloseButton : public Button {
 public:
  Node CloseObject;  // none: the window that the button's template makes
  SoundType soundType = SoundType::SE_ButtonClick;
  bool isTweenClose = true;
  Own<std::function<void()>> closeAction;

  void click() override;
  void read(const Attributes& attributes) override;  // tween="no"
  void ready() override;
};
