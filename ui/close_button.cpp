#include "close_button.h"

#include "core/sound_manager.h"
#include "ui/animations.h"
#include "ui/back_key.h"

namespace {

const Registered<UICloseButton> registered("UICloseButton");

Node windowOf(Node node) {
  while (node && !node.name().ends_with("(Clone)")) node = node.parent();
  return node;
}

}  // namespace

void UICloseButton::read(const Attributes& attributes) {
  Button::read(attributes);
  isTweenClose = attributes.flag("tween", isTweenClose);
}

void UICloseButton::ready() {
  if (!CloseObject) CloseObject = windowOf(node());
  BackKeyManager::SetBackKeyAction(node());
}

void UICloseButton::click() {
  Button::click();
  if (isTweenClose) playBackwards(CloseObject, [window = CloseObject] { destroy(window); });
  else destroy(CloseObject);
  SoundManager::Play(soundType);
  if (*closeAction) (*closeAction)();
}
