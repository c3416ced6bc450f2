#include "pointer.h"

#include "engine/touch.h"
#include "lobby/shell/loaders.h"

namespace {

const Registered<Spotlight> registered("Spotlight");

}  // namespace

void Spotlight::turnTo(Node target) {
  constexpr int aboveTheDark = 46;
  target_.setLayer(layer_);
  target_ = target;
  layer_ = target.layer();
  target_.setLayer(aboveTheDark);
}

// Follows its button, which may still be on its way with its page.
class TutorialFinger : public Component {
 public:
  void update() override {
    const auto button = node().get<Spotlight>()->target().get<TouchArea>();
    if (!button || !button.node().visible()) return destroy(node());
    const Rect box = button->box();
    const Transform toScreen = button.node().transform();
    const Node pointer = node().find("BtnTutorialGet");
    pointer.placeWorld(toScreen({box.x + box.w / 2, box.y + box.h / 2}) / unitsPerWorld);
    pointer.get<TouchArea>()->size = {box.w, box.h};
  }
};

namespace {
const Registered<TutorialFinger> finger("TutorialFinger");
}

namespace ProcessButton {

void pointAt(Node button, std::function<void()> tapped) {
  destroy(DiceTutorialObj);
  if (!button.get<TouchArea>() || !button.visible()) return;
  DiceTutorialObj = GetPrefabs("Tutorial/Dice_CollectTutorial");
  DiceTutorialObj.get<Spotlight>()->turnTo(button);
  DiceTutorialObj.find("BtnTutorialGet").get<TouchArea>()->clicks.set([=] {
    destroy(DiceTutorialObj);
    if (tapped) return tapped();
    if (const auto touch = button.get<TouchArea>()) touch->click();
  });
}

}  // namespace ProcessButton
