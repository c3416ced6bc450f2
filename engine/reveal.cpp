// Shows a part of its object with a delay, each time the object is shown: <Reveal part="attack" after="0.3"/>
#include "component.h"

namespace {

class Reveal : public Component {
 public:
  void read(const Attributes& attributes) override {
    part_ = attributes.text("part");
    after_ = attributes.number("after");
  }
  void onShow() override {
    node().show(part_, false);
    start(reveal());
  }

 private:
  Routine reveal() {
    co_await Seconds(after_);
    node().show(part_);
  }

  std::string part_;
  float after_ = 0;
};

const Registered<Reveal> registered("Reveal");

}  // namespace
