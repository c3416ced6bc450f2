// A button that closes its window, after playing the window's opening animation in reverse. The back key presses it, too.
#pragma once
#include "core/sound_type.h"
#include "engine/button.h"

class UICloseButton : public Button {
 public:
  Node CloseObject;  // by default, the object made from the template that contains the button
  SoundType soundType = SoundType::SE_ButtonClick;
  bool isTweenClose = true;
  NotCopied<std::function<void()>> closeAction;

  bool responds() const override { return true; }
  void click() override;
  void read(const Attributes& attributes) override;  // tween="no"
  void ready() override;
};
