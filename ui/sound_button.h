// A button that plays its sound as soon as it is touched. Use it for actions that start at the touch, not at the click.
#pragma once
#include "core/sound_type.h"
#include "engine/button.h"

class SoundtouchButton : public Button {
 public:
  SoundType sound = SoundType::SE_ButtonClick;

  void Playsound() const;
  void press(bool down) override;
  void read(const Attributes& attributes) override;  // sound="Button12"
};
