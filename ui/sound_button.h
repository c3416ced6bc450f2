// A button that is heard as soon as a finger touches it: for what begins at the touch, not at the click.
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
