#include "dice_fx.h"

namespace GameManager {
namespace {

// These return which child of the glow a class shows, or -1 for none.
int classGlow(int diceClass) { return diceClass <= 5 ? -1 : std::clamp(diceClass - 9, 0, 6); }
int awakeGlow(int diceClass) { return diceClass <= 8 || diceClass > 15 ? -1 : (diceClass - 9) / 2; }

// Hides the objects with these names and returns the first one that exists.
Node hideAll(Node picture, std::initializer_list<const char*> names) {
  Node first;
  for (const char* name : names) {
    const Node glow = picture.findOptional(name);
    glow.hide();
    if (!first) first = glow;
  }
  return first;
}

}  // namespace

bool isShimmering(int kind) {
  constexpr std::array kinds{32, 37, 54, 59};
  return std::ranges::count(kinds, kind) > 0;
}

void DiceFXOn(Node picture, int grade, int diceClass) {
  const Node classes = hideAll(picture, {"ClassFX", "ClassFX(Clone)", "ClassFX02"});
  const Node awake = hideAll(picture, {"AwakeFX", "AwakeFX(Clone)", "AwakeFX02"});
  if (grade < 1 || grade > 5) return;
  const Node glow = grade == 5 ? awake : classes;
  const int shown = grade == 5 ? awakeGlow(diceClass) : classGlow(diceClass);
  for (int i = 0; i < glow.childCount(); ++i) glow.child(i).show(i == shown);
  glow.show();
}

}  // namespace GameManager
