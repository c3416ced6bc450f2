// A component for scroll views: fades the items that are cut off at the ends, to show that the list continues there.
#include "engine/panel.h"
#include "engine/scroll_view.h"
#include "engine/widget.h"

namespace {

class FadingEnds : public Component {
 public:
  void update() override {
    const auto view = node().get<ScrollView>();
    const auto window = node().get<Panel>();
    const Node list = node().child(0);
    for (const Node item : list.children()) {
      const Vec2 offset = list.position() + item.position() - window->offset(), size = item.get<Widget>()->size();
      const float across = (window->size.x / 2 - std::abs(offset.x)) / (size.x / 2),
                  upright = (window->size.y / 2 - std::abs(offset.y)) / (size.y / 2);
      item.setAlpha(std::clamp(view->across ? across : upright, 0.4f, 1.f));
    }
  }
};
const Registered<FadingEnds> registered("FadingEnds");

}  // namespace
