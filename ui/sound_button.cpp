#include "sound_button.h"

#include "core/sound_manager.h"

namespace {
const Registered<SoundtouchButton> registered("SoundtouchButton");
}

void SoundtouchButton::read(const Attributes& attributes) {
  Button::read(attributes);
  if (attributes.has("sound")) sound = soundNamed(attributes.text("sound"));
}

void SoundtouchButton::Playsound() const { SoundManager::Play(sound); }

void SoundtouchButton::press(bool down) {
  if (down && allowed()) Playsound();
  Button::press(down);
}
