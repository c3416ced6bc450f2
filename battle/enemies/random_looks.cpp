// Gives each object a random size or rotation, so that frequent effects don't all look alike.
#include "engine/component.h"
#include "engine/random.h"

namespace {

struct RandomScale : Component {
  void awake() override { node().scaleTo({visualRandom.range(0.7f, 1.f), visualRandom.range(0.7f, 1.f)}); }
};
struct RandomZRotation : Component {
  void awake() override { node().rotate(float(visualRandom.range(0, 360))); }
};
const Registered<RandomScale> scale("RandomScale");
const Registered<RandomZRotation> rotation("RandomZRotation");

}  // namespace
