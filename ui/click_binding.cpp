#include "click_binding.h"

#include "loaders.h"

namespace ProcessButton {

Ref<TouchArea> click_detail::touchOf(Node button) {
  const auto touch = button.get<TouchArea>();
  if (!touch && button) logs::errorOnce("\"" + button.name() + "\" can't be pressed");
  return touch;
}

void onClick(Node button, std::function<void()> action) {
  const auto touch = click_detail::touchOf(button);
  if (!touch) return;
  touch->clicks.set([action = std::move(action)] {
    OnButtonClickSoundPlay();
    action();
  });
}

void OnButtonClickSoundPlay() { SoundManager::Play(SoundType::SE_ButtonClick); }

}  // namespace ProcessButton
