#include "click_binding.h"

#include "core/sound_manager.h"

namespace ProcessButton {

void onClick(Node button, Action action) {
  onSilentClick(button, [action = std::move(action)] {
    OnButtonClickSoundPlay();
    action();
  });
}

void onSilentClick(Node button, Action action) {
  if (const auto touch = button.get<TouchArea>()) touch->clicks.clear();
  AddOnClickEvent(button, std::move(action));
}

void AddOnClickEvent(Node button, Action action, Actions::Identity identity) {
  const auto touch = button.get<TouchArea>();
  if (touch && action) touch->clicks.add(std::move(action), identity);
  if (!touch && button) logs::errorOnce("\"" + button.name() + "\" can't be pressed");
}

void OnButtonClickSoundPlay() { SoundManager::Play(SoundType::SE_ButtonClick); }

}  // namespace ProcessButton
