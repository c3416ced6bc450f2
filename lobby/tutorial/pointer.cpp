#include "pointer.h"

#include "core/text_manager.h"
#include "engine/touch.h"
#include "ui/click_binding.h"
#include "ui/layers.h"
#include "ui/loaders.h"

namespace {

const Registered<Spotlight> registered("Spotlight");

}  // namespace

void Spotlight::highlight(Node target) {
  target_.setLayer(layer_);
  target_ = target;
  layer_ = target.layer();
  target_.setLayer(Layer::lit);
}

// Follows its button, which may still be moving with its page, and disappears with it.
class TutorialFinger : public Component {
 public:
  Node button;

  void update() override {
    const auto touch = button.get<TouchArea>();
    if (!touch || !button.visible()) return destroy(node());
    const Rect box = touch->box();
    const Node pointer = node().find("BtnTutorialGet");
    pointer.placeWorld(button.transform()({box.x + box.w / 2, box.y + box.h / 2}) / unitsPerWorld);
    pointer.get<TouchArea>()->size = {box.w, box.h};
    const float hintDistance = box.h / 2 + 150;  // on the side where there is room
    node().find("Hint").place({0, pointer.position().y + (pointer.position().y > 0 ? -hintDistance : hintDistance)});
  }
};

namespace {
const Registered<TutorialFinger> finger("TutorialFinger");
}

namespace ProcessButton {

void pointAt(Node button, std::function<void()> onTap, Node lit, std::string_view hint) {
  destroy(DiceTutorialObj);
  if (!button.get<TouchArea>() || !button.visible()) return;
  DiceTutorialObj = GetPrefabs("Tutorial/Dice_CollectTutorial");
  DiceTutorialObj.get<Spotlight>()->highlight(lit ? lit : button);
  DiceTutorialObj.get<TutorialFinger>()->button = button;
  DiceTutorialObj.show("Hint", !hint.empty());
  if (!hint.empty()) DiceTutorialObj.text("Hint/Label", TextManager::GetString(hint));
  ProcessButton::onClick(DiceTutorialObj.find("BtnTutorialGet"), [=] {
    destroy(DiceTutorialObj);
    if (onTap) return onTap();
    if (const auto touch = button.get<TouchArea>()) touch->click();
  });
}

Node pointedAt() { return DiceTutorialObj ? DiceTutorialObj.get<TutorialFinger>()->button : Node(); }

}  // namespace ProcessButton
